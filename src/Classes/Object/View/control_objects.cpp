#include "Classes/Object/View/control_objects.h"

#include "Classes/Scene/Battle/BattleField.h"

namespace {

void joinBattle(Node* node) {
    if (BattleField::running) BattleField::running->standstill().addControlObject(node);
}

void leaveBattle(Node* node) {
    if (BattleField::running) BattleField::running->standstill().removeControlObject(node);
}

}  // namespace

ControlAnimationObject::ControlAnimationObject(SkeletonData* data) : AnimationObject(data) { joinBattle(this); }
ControlAnimationObject::~ControlAnimationObject() { leaveBattle(this); }

ControlAnimationObject* ControlAnimationObject::createWithData(SkeletonData* data) {
    return data ? make<ControlAnimationObject>(data) : nullptr;
}

ControlNode::ControlNode() { joinBattle(this); }
ControlNode::~ControlNode() { leaveBattle(this); }

ControlSprite::ControlSprite() { joinBattle(this); }
ControlSprite::~ControlSprite() { leaveBattle(this); }

ControlSprite* ControlSprite::create(Str picture) {
    Texture* texture = Textures::get().load(picture);
    if (!texture) return nullptr;
    auto* sprite = make<ControlSprite>();
    sprite->setTexture(texture);
    return sprite;
}
