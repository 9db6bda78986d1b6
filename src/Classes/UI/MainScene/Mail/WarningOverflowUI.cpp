#include "Classes/UI/MainScene/Mail/WarningOverflowUI.h"

#include <algorithm>

#include "Classes/UI/MainScene/Item/ItemListViewUI.h"
#include "Classes/UI/MainScene/Mail/MailInfoUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/mail/AccountMail.h"

void WarningOverflowUI::initFields() {
    backdrop->setTouchEnabled(true);
    tap(takeButton, [this] { takeAnyway(); });
    tap(leaveButton, [this] { close(); });
}

void WarningOverflowUI::setData(uint64_t id) {
    mailId = id;
    listPlace->removeAllChildren();
    const qd::GameMail* mail = account().mail().getGameMail(id);
    if (!mail) return;
    std::vector<ItemListViewUI::Entry> lost;
    for (const auto& [itemId, count] : mail->surplusFor(account()))
        lost.push_back({itemId, uint16_t(std::min<int64_t>(count, UINT16_MAX))});
    auto* strip = ItemListViewUI::create(4);
    listPlace->addChild(strip);
    strip->reloadData(std::move(lost));
}

void WarningOverflowUI::takeAnyway() {
    net().getAttachment(qd::GameObject::getStringId(mailId));
    close();
    hideOther(uiManager->findNode(className<MailInfoUI>));
}
