#include "Classes/Object/Spell/Flying/AcidFog.h"

#include "Classes/Utils/SkeletonResourceManager.h"
#include "world/avatar/GameAvatar.h"

AcidFog* AcidFog::create(qd::GameAction* step, const qd::GamePosition& place) {
    const auto skeletonId = Cast(step).findWhole("acidFogResourceId");
    if (!skeletonId || !fighterLayer() || !SkeletonResourceManager::getInstance()->getSkeletonResource(*skeletonId))
        return nullptr;
    auto* fog = make<AcidFog>(*skeletonId, step);
    fog->addTo(fighterLayer());
    fog->setGamePosition(place);
    return fog;
}

AcidFog::AcidFog(int skeletonId, qd::GameAction* step)
    : SpellObject(skeletonId, step),
      avatarId(heroOnField() ? heroOnField()->getId() : 0),
      lifetime(cast.findWhole("acidFogDuration").value_or(15000) / 1000.f),
      retargetInterval(cast.findWhole("acidFogInterval").value_or(3000) / 1000.f),
      speed(cast.findWhole("acidFogSpeed").value_or(200)),
      touchRange(cast.findReal("acidFogAttackRange").value_or(20)) {}

void AcidFog::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    scaleForDepth();
}

void AcidFog::fly() {
    const std::string& animation = cast.param("acidFogActName").getStringValue();
    age = sinceRetarget = 0;
    startOrEnd(animation.empty() ? "stand" : animation, true);
}

void AcidFog::advance(float dt) {
    sinceRetarget += dt;
    if (age > lifetime) return destroy();
    qd::GeneralGameObject* hero = activeFighter(avatarId);
    if (!hero) return;
    if (sinceRetarget > retargetInterval) {
        sinceRetarget = 0;
        direction = directionTo(getGamePosition3D(), hero->getGamePosition(), getOrientation());
        setOrientation(direction.x > 0 ? 1 : -1);
    }
    setGamePosition(movedBy(getGamePosition3D(), direction * (dt * speed)));
    if (qd::groundDistance(getGamePosition3D(), hero->getGamePosition()) >= touchRange) return;
    poison(*hero);
    destroy();
}

void AcidFog::poison(qd::GeneralGameObject& hero) {
    if (const auto slow = cast.findWhole("acidFogSpeedeffectTmplId"))
        putOn(hero, qd::newEffect(*slow, &hero), {{"ratio", double(cast.number("acidFogEffectSpeedRatio"))}});
    const auto tmplId = cast.findWhole("acidFogeHpffectTmplId");
    const auto bite = tmplId && cast.caster() ? qd::newEffect(*tmplId, &hero) : nullptr;
    if (!bite) return;
    qd::giveAction(*bite, *cast.getSpell());  // it bites long after the fog's own step is gone
    if (!putOn(hero, bite)) qd::takeAction(*bite);
}
