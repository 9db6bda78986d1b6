#include "Classes/UI/MainScene/Payment/patrons.h"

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

void tellUsedUp(Str textKey, const base::ValueList& arguments) {
    if (!isToldAtTheTop(textKey, arguments))
        offerPatronsPage(format(getUIString(textKey), arguments), account().getVipLevel() + 1);
}

bool isToldAtTheTop(Str textKey, const base::ValueList& arguments) {
    if (account().getVipLevel() < qd::GameAccount::getVipLevelMax()) return false;
    SystemMessageUI::showText(format(getUIString(textKey + "_TOP"), arguments));
    return true;
}
