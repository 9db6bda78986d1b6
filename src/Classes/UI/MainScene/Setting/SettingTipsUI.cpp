#include "Classes/UI/MainScene/Setting/SettingTipsUI.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Setting/BetakeysUI.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "net/NetHandler.h"
#include "world/GameWorld.h"

void SettingTipsUI::initFields() {
    press(music.button, [this] { switchMusic(); });
    press(sounds.button, [this] { switchSounds(); });
    tap(comments.button, [this] { switchComments(); });
    tap(giftCode, [] { showOnScene<BetakeysUI>(); });
    tap(blacklist, [] { raise(MsgName::enterChatBlacklistPanelUI); });
    tap(messageOptions, [] { SystemMessageUI::showText(getUIString("STR_ADVENTURE_LOCK")); });

    if (std::ranges::count(qd::GameWorld::getInstance()->functionLimits, "cdkey")) leaveOutGiftCodes();
}

void SettingTipsUI::refresh() {
    music.show(OptionManager::isBackgroundMusicEnabled());
    sounds.show(OptionManager::getEffectsVolume() > 0);
    comments.show(account().isOpenBarrage);
}

void SettingTipsUI::Switch::show(bool on) {
    onMark->setVisible(on);
    offMark->setVisible(!on);
    state->setString(getUIString(on ? "STR_OPEN" : "STR_CLOSE"));
}

void SettingTipsUI::onEnter() {
    KLWidget::onEnter();
    raise(ev::showFunctionButton);
}

void SettingTipsUI::switchMusic() {
    if (OptionManager::isBackgroundMusicEnabled()) {
        OptionManager::stopBackgroundMusic(true);
    } else {
        OptionManager::resumeBackgroundMusic(true);
    }
    refresh();
}

void SettingTipsUI::switchSounds() {
    OptionManager::setEffectsVolume(OptionManager::getEffectsVolume() > 0 ? 0 : 1);
    refresh();
}

void SettingTipsUI::switchComments() {
    account().isOpenBarrage = !account().isOpenBarrage;
    net().barrageSwitch(account().isOpenBarrage);
    refresh();
}

// The last button closes the gap.
void SettingTipsUI::leaveOutGiftCodes() {
    giftCode->setVisible(false);
    blacklist->setPosition(giftCode->getPosition());
}
