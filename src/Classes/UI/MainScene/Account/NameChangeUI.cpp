#include "Classes/UI/MainScene/Account/NameChangeUI.h"

#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "core/clock.h"
#include "net/NetHandler.h"

namespace {

bool isFirstName() { return account().getUpNameStatus() == qd::GameAccount::notNamedYet; }

int price() {
    const auto* goods = qd::getTemplate<qd::GoodsTemplate>(qd::ServerConfigTemplate::getInstance()->upNameCostGoodsId);
    return goods ? goods->moneyValue : 0;
}

// "2 hours 0 minutes 5 seconds": from the largest unit that there is one of.
std::string inWords(int64_t seconds) {
    constexpr std::pair<int, const char*> units[] = {
        {86400, "STR_TIME_DAY"}, {3600, "STR_TIME_HOUR"}, {60, "STR_TIME_MINUTE"}};
    std::string words;
    for (const auto& [length, nameKey] : units) {
        if (seconds >= length || !words.empty()) words += std::to_string(seconds / length) + getUIString(nameKey);
        seconds %= length;
    }
    return words + std::to_string(seconds) + getUIString("STR_TIME_SECOND");
}

// What another name costs; while it has to wait, until when.
std::string terms() {
    if (!account().isInUpNameCd())
        return format(getUIString("UI_NAME_WAITS"),
                      {qd::getTimeString(qd::serverSeconds() + account().getUpNameCdLeft(), "%m/%d %H:%M")});
    return format(getUIString("UI_NAME_TERMS"), {price(), int(qd::ServerConfigTemplate::getInstance()->upNameCDTime)});
}

void offerGems() {
    PromptUI::showWithCallback(getUIString("STR_SUPERMONEY_NO_ENOUGH_TIPS"), getUIString("STR_RECHARGE"),
                               getUIString("STR_CLOSE"), [] { raise(MsgName::enterVipPanelUI); }, {});
}

}  // namespace

void NameChangeUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tapStepwise(dice, [this] {
        input->setString("");
        net().getRandomAccountName();
    });
    tap(cancel, [this] { body.close(); });
    tap(ok, [this] { onOk(); });
    on(qd::ev::GetRandomAccountName, [this](Str name) {
        if (input->getString().empty()) input->setString(name);  // the player may have been faster
    });
    on(qd::ev::ChangeNameSuccess, [this] { body.close(); });
}

void NameChangeUI::refresh() {
    firstNameTitle->setVisible(isFirstName());
    newNameTitle->setVisible(!isFirstName());
    advice->setString(isFirstName() ? getUIString("UI_NAME_ADVICE") : terms());
}

void NameChangeUI::onEnter() {
    KLWidget::onEnter();
    input->setTyping(true);  // also over the name that is proposed
    raise(ev::showFunctionButton);
    net().getRandomAccountName();
}

void NameChangeUI::onExit() {
    KLWidget::onExit();
    input->setString("");
}

void NameChangeUI::onOk() {
    if (input->getString().empty()) return;
    if (isFirstName()) {
        net().updateAccountName(input->getString(), qd::GameAccount::notNamedYet);
    } else if (account().isInUpNameCd()) {
        askToPay();
    } else {
        SystemMessageUI::showText(getUIString("STR_UP_NAME_CD_LEFT") + inWords(account().getUpNameCdLeft()));
    }
}

void NameChangeUI::askToPay() {
    const std::string question = format(getUIString("COST_SUPERMONEY_TIPS"), {getUIString("STR_CHANGE_NAME"), price()});
    PromptUI::showWithCallback(question, getUIString("OK"), getUIString("CANCEL"), whileAlive([this] { pay(); }), {});
}

void NameChangeUI::pay() {
    if (account().getSuperMoney() < static_cast<uint64_t>(price())) return offerGems();
    net().updateAccountName(input->getString(), 0);
}
