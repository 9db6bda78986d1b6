#include "Classes/UI/MainScene/Payment/patrons.h"

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

void offerPatronsPage(Str text, int level) {
    PromptUI::showWithCallback(text, getUIString("STR_VIP_LOOK_PRIVILEGE"), getUIString("CANCEL"),
                               [level] { raise(MsgName::enterVipPanelUI, uint16_t(level)); }, {});
}

bool isPatronOrHearsOfIt(int level) {
    const bool isPatron = account().getVipLevel() >= level;
    if (!isPatron) offerPatronsPage(format(getUIString("STR_VIP_UNLOCK_LEVEL"), {level}), level);
    return isPatron;
}

int levelWithMore(Privilege privilege) {
    const qd::VipTemplate* own = account().getVipTemplate();
    for (const auto& [level, patron] : *qd::TemplateManager<qd::VipTemplate>::getInstance())
        if (int(level) > account().getVipLevel() && privilege(*patron) > (own ? privilege(*own) : 0)) return int(level);
    return 0;
}

static void tellAtTheTop(Str textKey, const base::ValueList& arguments) {
    SystemMessageUI::showText(format(getUIString(textKey + "_TOP"), arguments));
}

void tellUsedUp(Str textKey, const base::ValueList& arguments, Privilege privilege) {
    const int level = levelWithMore(privilege);
    level ? offerPatronsPage(format(getUIString(textKey), arguments), level) : tellAtTheTop(textKey, arguments);
}

void tellSoldOut(Str currencyKey, int bought) {
    const std::string textKey = "STR_BUY_ENERGY_LIMIT_TIPS";
    const base::ValueList told{getUIString(currencyKey), bought};
    if (account().getVipLevel() >= qd::GameAccount::getVipLevelMax()) return tellAtTheTop(textKey, told);
    PromptUI::showWithEventName(format(getUIString(textKey), told), getUIString("STR_RECHARGE"),
                                getUIString("STR_CLOSE"), MsgName::enterVipPanelUI.name, "");
}
