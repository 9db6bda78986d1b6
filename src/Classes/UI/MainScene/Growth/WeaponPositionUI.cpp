#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"

#include "Classes/UI/Tabs.h"
#include "Classes/UI/looks.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"

namespace {

void showOrHidePicture(ImageView* view, Str picture) {
    view->setVisible(!picture.empty());
    if (!picture.empty()) showPicture(view, picture);
}

}  // namespace

void TappedSlot::setDispatchEvent(Str name, void* data) {
    dispatchEventName = name;
    dispatchEventData = data;
}

void TappedSlot::onTouchBtn(Widget* sender, TouchType type) {
    if (type != TouchType::ended) return;
    if (const auto clicked = clickCallback) {  // a copy: it may set another
        clicked(sender);
    } else if (!dispatchEventName.empty()) {
        Events::get().dispatch(dispatchEventName, dispatchEventData);
    }
}

Widget::TouchHandler TappedSlot::onLocateTouchCallback(Str name) {
    if (name != "onTouchBtn") return {};
    return [this](Widget* sender, TouchType type) { onTouchBtn(sender, type); };
}

void WeaponPositionUI::initFields() {
    hideLockIcon();
    setIsShowLevel(false);
    setIsShowBackground(false);
    hideHighlite();
    setSwallowTouches(false);
}

void WeaponPositionUI::setWeaponIcon(Str picture) { showPicture(icon, picture); }
void WeaponPositionUI::setWeaponFrame(Str picture) { showPicture(frame, picture); }
void WeaponPositionUI::setLevel(uint16_t level) { levelText->setString(writtenLevel(level)); }

void WeaponPositionUI::setSwallowTouches(bool swallow) {
    initContentSize();
    panel->setSwallowTouches(swallow);
}

void WeaponPositionUI::setOpen(bool on) {
    highlight->setVisible(on);
    panel->setTag(on ? Tabs::tag : -1);
    panel->setTouchListener(on ? nullptr : onLocateTouchCallback("onTouchBtn"));
    panel->setTouchEnabled(true);
}

void WeaponPositionUI::onTouchBtn(Widget* sender, TouchType type) {
    const Ref<Node> stayAlive(this);
    TappedSlot::onTouchBtn(sender, type);
    if (const auto touched = touchCallback) touched(this, type);
}

void WeaponPositionUI::addAni(int skeletonId, Str animation) {
    SkeletonNode* effect = createSkeleton(skeletonId);
    if (!effect) return;
    effect->onComplete = [effect](int, int) { effect->runAction(call([effect] { effect->removeFromParent(); })); };
    effect->setAnimation(0, animation, false);
    effect->setPosition(getContentSize().width / 2, getContentSize().height / 2);
    effect->setScale(0.5f);
    addChild(effect);
}

void SpecialWeaponPositionUI::setWeaponType(bool special) {
    generalLabel->setVisible(!special);
    specialLabel->setVisible(special);
}

void SpecialWeaponPositionUI::setWeaponIcon(Str picture) { showPicture(icon, picture); }
void SpecialWeaponPositionUI::setWeaponFrame(Str picture) { showPicture(frame, picture); }

void WeaponIconUI::setFrame(Str picture) { showOrHidePicture(frame, picture); }
void WeaponIconUI::setIcon(Str picture) { showOrHidePicture(icon, picture); }
void WeaponIconUI::setrank(Str picture) { showOrHidePicture(rank, picture); }
