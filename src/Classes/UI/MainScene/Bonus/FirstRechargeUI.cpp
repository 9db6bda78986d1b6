#include "Classes/UI/MainScene/Bonus/FirstRechargeUI.h"

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

void FirstRechargeUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    captions[0] = buttonText->getString();
    captions[1] = getUIString("STR_CLIMB_RECEIVE_REWARD");
    body.closeBy(closeButton, backdrop);
}

void FirstRechargeUI::refreashData() {
    const int status = account().getFirstPayStatus();
    if (status >= qd::GameAccount::firstPayCollected) return body.close();
    buttonText->setString(captions[status]);
    tap(button, [this, status] { act(status); });
    const auto* gift = qd::getTemplate<qd::FirstPayTemplate>(qd::ServerConfigTemplate::getInstance()->firstPayRewardId);
    if (!gift) return logError("no gift for the first payment");
    if (!gift->bgIcon.empty()) showPicture(picture, gift->bgIcon);
    for (size_t i = 0; i < std::size(slots); ++i) {
        const auto& [item, caption] = slots[i];
        const bool isUsed = i < gift->showRewardList.size();
        item->setVisible(isUsed);
        caption->setVisible(isUsed);
        if (!isUsed) continue;
        const qd::FirstPayReward& shown = gift->showRewardList[i];
        shown.tmplId != 0 ? item->setItem(shown.tmplId, shown.count) : item->setMoney(shown.moneyType, shown.count);
        item->setIsShowAmount(false);
        if (!shown.showName.empty()) caption->setString(shown.showName);
    }
}

void FirstRechargeUI::act(int status) {
    status == qd::GameAccount::firstPayWaiting ? net().getFirstPayReward() : raise(MsgName::enterVipPanelUI);
    close();
}
