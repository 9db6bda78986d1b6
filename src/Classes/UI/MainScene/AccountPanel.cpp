#include "Classes/UI/MainScene/AccountPanel.h"

#include "Classes/UI/MainScene/Menu/ActivityButtonPanel.h"
#include "Classes/UI/MsgName.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"

void AccountPanel::initFields() {
    activityButtons = make<ActivityButtonPanel>();
    activityPlace->addChild(activityButtons);
    createCircleIcon(portrait);
    portrait->setTouchListener([this](Widget*, TouchType type) { onTouchAccountIcon(type); });
    addLevelNumber();
    addVipNumber();
    refreshOn(qd::ev::ChangeNameSuccess, qd::ev::AccountIconHasChanged, qd::ev::AccountExpChanged,
              qd::ev::EventAccountLvlupUI, qd::ev::AccountVipLevelChanged);
}

// Caption and number meet in the middle of the bar.
void AccountPanel::addLevelNumber() {
    levelCaption->setAnchorPoint({1, 0.5f});
    levelCaption->setPosition(experience->getPosition());
    level = make<NumericLabel>(Align::left, &digits::levelChars, "", -3);
    level->setAnchorPoint({0, 0.5f});
    level->setPosition(experience->getPosition());
    addChild(level);
}

void AccountPanel::addVipNumber() {
    auto* letters = make<NumericLabel>(Align::left, &digits::vipFont, "vip", -5);
    letters->setAnchorPoint({0, 0});
    vipPlace->addChild(letters);
    vipLevel = make<NumericLabel>(Align::left, &digits::vipFont, "", -2);
    vipLevel->setAnchorPoint({0, 0});
    vipLevel->setX(letters->getContentSize().width - 3);  // the P has room on its right
    vipPlace->addChild(vipLevel);
}

void AccountPanel::refresh() {
    const auto needed = static_cast<double>(account().getUpgradeExp());  // 0 at the highest level
    const double share = needed > 0 ? static_cast<double>(account().getExp()) / needed : 1;
    experience->setPercent(static_cast<float>(100 * share));
    level->setString(std::to_string(account().getLevel()));
    vipLevel->setString(std::to_string(account().getVipLevel()));
    accountName->setString(account().name);
    SpriteFactory::getInstance()->loadTexture(portrait, account().getIcon());
}

void AccountPanel::onTouchAccountIcon(TouchType type) {
    if (type == TouchType::moved) return;
    portraitFrame->setScale(type == TouchType::began ? 0.9f : 1);
    if (type == TouchType::ended) raise(MsgName::showSettingInfoUI);
}
