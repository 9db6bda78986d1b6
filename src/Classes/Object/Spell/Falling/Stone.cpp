#include "Classes/Object/Spell/Falling/Stone.h"

#include <algorithm>

Stone* Stone::create(int skeletonId, Node* layer, qd::GameSpell* spell) {
    return make<Stone>(skeletonId, layer, spell, "StoneAnimationEvent_onAttack");
}

Stone::Stone(int skeletonId, Node* layer, Cast cast, const char* attackHandler)
    : SpellObject(skeletonId, std::move(cast)), layer(layer) {
    installEventHandler("onShakeV", "AnimationObjectAnimationEvent_onShakeV");
    installEventHandler("onAttack", attackHandler);
}

int Stone::tagOfWarning(int offset) const {
    return static_cast<int>((cast.getSpell() ? cast.getSpell()->getId() : 0) + offset);
}

void Stone::fly() {
    if (getParent()) return;
    addTo(layer);
    startOrEnd(flyAnimation, true);
}

void Stone::onAttack() {
    if (Node* warning = fighterLayer() ? fighterLayer()->getChildByTag(tagOfWarning(warningTagOffset)) : nullptr)
        warning->removeFromParent();
    cast.actAt(getGamePosition3D());
}

void Stone::onFinished(const std::string&, int loopCount) {
    if (loopCount >= falls) destroy();
}

RandomStone* RandomStone::create(int index, int skeletonId, Node* layer, qd::GameSpell* spell, qd::GameAction* step) {
    auto* stone = make<RandomStone>(skeletonId, layer, Cast(spell, step), "RandomStoneAnimationEvent_onAttack");
    stone->index = index;
    return stone;
}

void RandomStone::fly() {
    constexpr int warningSkeleton = 110004;
    const qd::GameAction* step = cast.getStep();
    if (getParent() || !step) return;
    const qd::AnyValue& warns = step->getVariable("isWarning");
    const bool isAnnounced = warns.valueType() != qd::value_t::Bool || warns.getBoolValue();
    const float radius = step->getVariable("randomStoneAttackRadius").getFloatValue();
    falls = std::clamp(step->getVariable("loopCount").getIntValue(), 1, 100);
    setReach(radius);
    if (isAnnounced) {
        SpellObject* warning = takeAlong(addLoopingPiece(cast, layer, warningSkeleton, "effectLoop", getPosition()));
        warning->setScale(0.5f);
        warning->setReach(radius);
        warning->setTag(tagOfWarning(index));
        warning->setLocalZOrder(-9100);
    }
    addTo(layer);
    after(isAnnounced ? 1 : 0, [this] { startOrEnd(flyAnimation, true); });
}

void RandomStone::onAttack() {
    qd::GameSpell* spell = cast.getSpell();
    if (!spell) return;
    spell->setVariable("currId", index);
    cast.actOn(nullptr);
    spell->removeVariable("currId");
}
