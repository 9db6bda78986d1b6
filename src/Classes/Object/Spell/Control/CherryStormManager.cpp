#include "Classes/Object/Spell/Control/CherryStormManager.h"

void CherryStormManager::setGamePosition(const qd::GamePosition& place) {
    eye = place;
    setPosition(ConvertFromGameSpaceToWorldSpace(place));
    setLocalZOrder(0);
}

void CherryStormManager::initData(qd::GeneralGameObject&) {
    const float range = cast.number("stormRange");
    setKeepCasting(true);
    stormNode = addLoopingPiece(cast, this, cast.whole("stormResId"), cast.text("breezeAniName"));
    stormNode->setReach(range);
    SpellObject* calm =
        takeAlong(addLoopingPiece(cast, groundLayer(), cast.whole("resId"), "effectLoop", getPosition()));
    calm->setScale(ratio(cast.number("resWidth"), range));
    calm->setReach(range);
    calm->endAfter(totalTime());
}

void CherryStormManager::drive(qd::GeneralGameObject& caster, float) {
    breezeHandler();
    if (age >= totalTime()) return destroy();
    if (age < cast.seconds("breezeTime") || std::exchange(isStrong, true)) return;
    stormNode->start(cast.text("strongAniName"), true);
    strongHandler(caster);
}

void CherryStormManager::breezeHandler() {
    for (const auto& enemy : cast.enemies())
        if (enemy->isActive() && qd::groundDistance(enemy->getGamePosition(), eye) > cast.number("stormRange"))
            cast.putBuffOnce(cast.whole("speedEffectInfoId"), *enemy);
}

void CherryStormManager::strongHandler(qd::GeneralGameObject& caster) {
    damageEffect = cast.putBuff(cast.whole("damageEffectInfoId"), caster,
                                {{"spellId", cast.getSpell()->getId()},
                                 {"stormRange", double(cast.number("stormRange"))},
                                 {"posX", double(eye.x)},
                                 {"posZ", double(eye.z)}});
}

// A storm that nobody sees any more must not go on hurting.
void CherryStormManager::tidy() {
    ObjectControlManager::tidy();
    cancelEffect(damageEffect);
}
