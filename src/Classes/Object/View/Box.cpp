#include "Classes/Object/View/Box.h"

#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"

AnimationSprite::AnimationSprite(SkeletonData* data) : AnimationObject(data) { AnimationSprite::setTouchEnabled(true); }

void AnimationSprite::setTouchEnabled(bool on) {
    if (on == isTouchEnabled()) return;
    if (!on) {
        Input::get().remove(touchListener);
        touchListener = nullptr;
        return;
    }
    touchListener = make<TouchListener>();
    touchListener->setSwallowTouches(true);
    touchListener->onTouchBegan = [this](Touch& touch) { return onTouchBegan(touch); };
    touchListener->onTouchEnded = [this](Touch& touch) { onTouchEnded(touch); };
    Input::get().add(touchListener, this);
}

bool AnimationSprite::onTouchBegan(Touch& touch) {
    const Rect box = getSkeletonBox();
    return Rect{-box.width / 2, 0, box.width, box.height}.contains(toLocal(touch.now));
}

void AnimationSprite::onTouchEnded(Touch&) {
    if (const auto call = onClick) call(this);
}

Box* Box::create(int skeletonId, Node* layer) {
    SkeletonData* data = SkeletonResourceManager::getInstance()->getSkeletonResource(skeletonId);
    if (!data) return nullptr;
    auto* box = make<Box>(data);
    box->initBox(layer);
    return box;
}

void Box::initBox(Node* layer) {
    setVisible(false);
    layer->addChild(this);
    addClickEventListener([this](AnimationSprite*) { open(); });
}

void Box::show() {
    setVisible(true);
    setAnimation(0, "specialEnter", false);
}

void Box::beckon() {
    constexpr int inFrontOfFighters = 1000;
    constexpr float height = 210;
    constexpr float sway = 24;
    if (!getParent() || !isTouchEnabled() || arrow) return;
    Node* sign = SpriteFactory::getInstance()->createImageView("ui/hud/open-here.png");
    sign->setScale(2);
    sign->setPosition(getPosition() + Vec2(0, height));
    sign->runAction(repeatForever(sequence(moveBy(0.4f, {0, sway}), moveBy(0.4f, {0, -sway}))));
    getParent()->addChild(sign, inFrontOfFighters);
    arrow = sign;
}

void Box::open() {
    if (!isTouchEnabled()) return;
    if (arrow) arrow->removeFromParent();
    setAnimation(0, "death", false);
    setTouchEnabled(false);
}

void Box::onAnimationComplete(int track, int) {
    const TrackEntry* entry = getState()->getCurrent(track);
    const std::string ended = entry ? entry->animation->name : "";
    if (ended == "specialEnter") setAnimation(0, "stand", true);
    if (ended != "death") return;
    if (const auto call = openCallback) call(this);
    setAnimation(0, "loop", true);
}

void Box::setGamePosition(const qd::GamePosition& position) {
    setGamePosition3D(position);
    setPosition(ConvertFromGameSpaceToWorldSpace(position));
    setLocalZOrder(-static_cast<int>(position.z));
}

void Box::setOrientation(qd::GameOrientation facing) {
    orientation = facing;
    faceAsOriented();
}

void Box::destroy() {
    unscheduleUpdate();
    retain();
    autorelease();
    removeFromParent();
}
