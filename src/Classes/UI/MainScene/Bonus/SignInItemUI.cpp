#include "Classes/UI/MainScene/Bonus/SignInItemUI.h"

#include "Classes/UI/ResourceName.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/looks.h"
#include "engine/widgets/key_mark.h"

void SignInItemUI::initFields() {
    reward->getButton()->setTouchListener(nullptr);
    twicePlace = twice->getPosition();
    area->setTouchListener([this](Widget*, TouchType type) {
        if (!isLit) return tellUntilNextPress(*area, type, [this](bool on) { reward->showTips(on); });
        if (type == TouchType::ended && tapped) tapped(*this);
    });
}

void SignInItemUI::setDouble(int vipLevel) {
    ribbon->setVisible(vipLevel != -1);
    if (vipLevel == -1) return;
    if (vipLevel < 0 || vipLevel > 99) return logError("a day pays twice from VIP level %d on", vipLevel);
    const int tens = vipLevel / 10, units = vipLevel % 10;
    digits[1]->setVisible(tens != 0);
    showPicture(digits[0], ResourceName::vipDigitPictures[tens != 0 ? tens : units]);
    showPicture(digits[1], ResourceName::vipDigitPictures[units]);
    twice->setPosition(tens != 0 ? twicePlace : twicePlace - Vec2{5, 3.5f});
}

// --- Its state ---

void SignInItemUI::showState(bool isToday, bool isSigned, bool isHalf) {
    todaysLook->setVisible(isToday);
    plainLook->setVisible(!isToday);
    signedMark->setVisible(isSigned);
    onceMore->setVisible(isHalf);
}

void SignInItemUI::light(bool on) {
    isLit = on;
    KeyMark::putEnter(*area, on);
    constexpr uint32_t rays = 109715;
    on ? reward->showSpineEffect(rays) : reward->hideSpineEffect();
}

void SignInItemUI::setOrtherDay() { showState(false, true, false), light(false); }
void SignInItemUI::setCompleteReward() { showState(true, true, false), light(false); }
void SignInItemUI::setGetVipReward() { showState(true, false, true), light(true); }
void SignInItemUI::setCanSignIn() { showState(true, false, false), light(true); }
void SignInItemUI::setCantSignIn() { showState(false, false, false), light(false); }
