#include "Classes/UI/MainScene/Chat/ChatPlayerInformationUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Chat/chatter.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "account/chat/events.h"

void ChatPlayerInformationUI::initFields() {
    createCircleIcon(portrait);
    vip = addVipLabel(*vipPlace, *card);
    level = addLevelLabel(*levelPlace, *card);
    body.closeBy(closeButton, backdrop);
    tap(block, [this] { net().chatAddBlacklist(player.accountId); });
    tap(unblock, [this] { net().chatDeleteBlacklist(player.accountId); });
    tap(talk, [this] {
        body.closeWith([this] {
            raise(ev::SwitchPrivateNode, player);
            close();
        });
    });
    on(qd::ev::ChatAddBlacklistFinished, [this] {
        SystemMessageUI::showText(format(getUIString("UI_CHAT_BLOCKED"), {player.name}));
        body.close();
    });
    on(qd::ev::ChatDeleteBlacklistFinished, [this] { body.close(); });
}

void ChatPlayerInformationUI::refreashData(const qd::ChatAccountInfo& shown) {
    player = shown;
    showPortrait(*portrait, player.icon);
    showVip(*vip, player.vip);
    level->setString(std::to_string(player.level));
    name->setString(player.name);
    guildName->setString(player.guildName);
    const bool isBlocked = account().chat().isInBlacklist(player.accountId);
    unblock->setVisible(isBlocked);
    block->setVisible(!isBlocked);
}
