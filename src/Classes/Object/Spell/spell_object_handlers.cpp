// The handlers of the spell objects that play groups. Each only tells its object what comes next.
#include "Classes/Object/Handler/HandlerTable.h"
#include "Classes/Object/Handler/register_handlers.h"
#include "Classes/Object/Spell/Control/ChaseBossAction.h"
#include "Classes/Object/Spell/Falling/Stone.h"
#include "Classes/Object/Spell/Flying/IceBlastObject.h"
#include "Classes/Object/Spell/Flying/PoisonToad.h"
#include "Classes/Object/Spell/Ground/LastingObject.h"
#include "Classes/Object/Spell/Ground/LiWa.h"
#include "Classes/Object/Spell/Ground/StealthSting.h"

namespace {

void standOrGo(LastingObject& object) { object.isActive() ? object.playStand() : object.playDeath(); }

void registerLastingObjects() {
    HandlerTable<LastingObject> lasting;
    lasting.group("EarthCuttingAnimationGroup_specialEnter", &LastingObject::playStand);
    lasting.group("EarthCuttingAnimationGroup_stand", standOrGo);
    lasting.group("EarthCuttingAnimationGroup_death", &LastingObject::destroy);
    lasting.event("EarthCuttingAnimationEvent_onAttack", &LastingObject::onAttack);
    lasting.group("RandomRegionDotAnimationGroup_specialEnter", &LastingObject::playStand);
    lasting.group("RandomRegionDotAnimationGroup_stand", standOrGo);
    lasting.group("RandomRegionDotAnimationGroup_death", &LastingObject::destroy);
    lasting.event("RandomRegionDotAnimationEvent_onAttack", &LastingObject::onAttack);
    lasting.group("RoseVineAnimationGroup_specialEnter", &LastingObject::playStand);
    lasting.group("RoseVineAnimationGroup_stand", standOrGo);
    lasting.group("RoseVineAnimationGroup_death", &LastingObject::destroy);
}

void beginSpikes(LiWa& spikes) {
    spikes.getState()->timeScale = spikes.getLoopRatio();
    spikes.showWarning();
}

int repeatSpikes(LiWa& spikes) {
    if (spikes.getCount() > 1) {
        spikes.setCount(spikes.getCount() - 1);
        return ANIMATION_AGAIN;
    }
    spikes.getState()->timeScale = spikes.getOrignalRatio();
    spikes.destroyWarningNode();
    return ANIMATION_NEXT;
}

void growOrSting(StealthSting& sting) {
    if (!sting.isThornStartOver()) return sting.playThornStart();
    sting.attack();
    sting.playThornAttack();
}

void withdrawSting(StealthSting& sting) {
    sting.canclecontrol();
    sting.playDeath();
}

void registerSpikes() {
    HandlerTable<LiWa> spikes;
    spikes.start("LiWaAnimationStart_earthAttackLoop", beginSpikes);
    spikes.animation("LiWaAnimation_earthAttackLoop", repeatSpikes);
    spikes.group("LiWaAnimationGroup_earthAttack", &LiWa::destroy);
    spikes.event("LiWaAnimationEvent_onAttack", &LiWa::onAttack);

    HandlerTable<StealthSting> sting;
    sting.group("StealthStingAnimationGroup_thornStart", growOrSting);
    sting.group("StealthStingAnimationGroup_thornAttack", withdrawSting);
    sting.group("StealthStingAnimationGroup_death", &StealthSting::destroy);
}

void registerBursts() {
    HandlerTable<PoisionToadExplode> toad;
    toad.group("PoisionToadExplode_explosion", &PoisionToadExplode::destroy);
    toad.event("PoisionToadExplodeEvent_onExplosion", &PoisionToadExplode::onExplosion);

    HandlerTable<IceBlastObject> blast;
    blast.group("IceBlastObjectAnimationGroup_move", doNothing);
    blast.group("IceBlastObjectAnimationGroup_explosion", &IceBlastObject::nextAni);
    blast.event("IceBlastObjectAnimationEvent_onAttack", &IceBlastObject::commitAttack);

    HandlerTable<Stone> stone;
    stone.event("StoneAnimationEvent_onAttack", &Stone::onAttack);
    stone.event("RandomStoneAnimationEvent_onAttack", &Stone::onAttack);
    stone.group("StoneAnimationsAnimationGroup_spawn", doNothing);
    stone.group("RandomStoneAnimationsAnimationGroup_spawn", doNothing);
}

void registerPursuer() {
    HandlerTable<ChaseBossAction> pursuer;
    pursuer.start("ChaseAnimationStart_chaseAttack", &ChaseBossAction::pullTarget);
    pursuer.event("ChaseAnimationEvent_onAttack", &ChaseBossAction::throwTarget);
    pursuer.group("ChaseAnimationGroup_chaseAttack", [](ChaseBossAction& boss) { boss.play("stand"); });
    pursuer.group("ChaseAnimationGroup_stand", &ChaseBossAction::standAndReport);
}

}  // namespace

void registerSpellObjectHandlers() {
    registerLastingObjects();
    registerSpikes();
    registerBursts();
    registerPursuer();
}
