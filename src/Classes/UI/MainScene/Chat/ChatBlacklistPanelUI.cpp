#include "Classes/UI/MainScene/Chat/ChatBlacklistPanelUI.h"

#include "Classes/UI/MainScene/Chat/chatter.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "account/chat/events.h"

void ChatBlacklistInformationUI::initFields() {
    createCircleIcon(portrait);
    vip = addVipLabel(*vipPlace, *row);
    level = addLevelLabel(*levelPlace, *row);
    tap(unblock, [this] { net().chatDeleteBlacklist(player); });
}

void ChatBlacklistInformationUI::refreashData(const qd::BlacklistTmp& entry) {
    player = entry.accountId;
    showPortrait(*portrait, static_cast<int>(entry.iconId));
    showVip(*vip, entry.vip);
    level->setString(std::to_string(entry.level));
    name->setString(entry.name);
}

void ChatBlacklistPanelUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    players.rowPosition = {10, 4};
    players.fill = [](ChatBlacklistInformationUI& row, const qd::BlacklistTmp& entry) { row.refreashData(entry); };
    Node* bar = players.addScrollBar();
    bar->setX(bar->getX() - 10);
    bar->setScaleY(0.95f);
    body.closeBy(closeButton, backdrop);
    refreshOn(qd::ev::ChatDeleteBlacklistFinished);
}

void ChatBlacklistPanelUI::refresh() {
    players.show(account().chat().getBlacklist());
    nobody->setVisible(players.getItems().empty());
}
