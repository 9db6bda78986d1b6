#include "Classes/UI/MainScene/Notice/SystemNoticeUI.h"

#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"

namespace {

constexpr int aboveWindowStack = 10001;
constexpr float fadeSeconds = 0.1f;

}  // namespace

void SystemNoticeUI::showSystemNoticeUI() { showOnScene<SystemNoticeUI>(aboveWindowStack); }

void SystemNoticeUI::initFields() {
    tap(backdrop, 1, [this] { refreashData(); });
    tap(closeButton, [this] { refreashData(); });
    notAgainToday->setSelected(!OptionManager::getIsShowSystemNotice());
}

void SystemNoticeUI::onEnter() {
    KLWidget::onEnter();
    pictures.clear();
    for (const qd::SystemNoticeTmp& notice : account().getSystemNotices()) pictures.push_back(notice.image);
    refreashData();
}

void SystemNoticeUI::refreashData() {
    if (pictures.empty()) return body.closeWith([this] { finish(); });
    const auto change = [this, picture = pictures.front()] {
        SpriteFactory::getInstance()->loadTexture(poster, picture);
    };
    pictures.pop_front();
    poster->stopAllActions();
    poster->runAction(sequence(fadeTo(fadeSeconds, 0), call(change), fadeTo(fadeSeconds, 255)));
}

void SystemNoticeUI::finish() {
    account().clearSystemNotice();
    OptionManager::setIsShowSystemNotice(!notAgainToday->isSelected());
    close();
}
