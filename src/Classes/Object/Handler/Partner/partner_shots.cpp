// What partners shoot, throw, and call down on the field.
#include <algorithm>
#include <cmath>

#include "Classes/Object/Handler/Partner/partner_moves.h"
#include "Classes/Object/Spell/Falling/Meteor.h"
#include "Classes/Object/Spell/Flying/PoisonToad.h"
#include "Classes/Object/Spell/Ground/LiWa.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/listening.h"
#include "core/random.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"

namespace {

const qd::SpellThrowObjectTemplate* thrownRecordOf(const Caster& caster) {
    return qd::getTemplate<qd::SpellThrowObjectTemplate>(caster.whole("throwObjectId"));
}

// --- Guns ---

void fireOne(const Caster& caster) {
    if (caster.throwObject("attachGunpoint")) partnerOf(caster).showBulletEffect(*thrownRecordOf(caster));
}

void startBurst(const Caster& caster) {
    if (const auto* target = caster.defaultTarget())
        caster.self.setOrientation(target->getGamePosition().x > caster.position().x ? 1 : -1);
    caster.remember("fireCount", caster.count("fireCount") - 1);
}

void fireBurst(const Caster& caster) {
    const int bullets = caster.count("bulletCount");
    for (int i = 0; i < bullets; ++i) {
        const auto astray = static_cast<float>(qd::frandom_between(-0.5, 0.5));
        if (!caster.throwObject("attachGunpoint", astray * caster.number("fireAngle"), true)) return;
    }
    if (bullets > 0) partnerOf(caster).showBulletEffect(*thrownRecordOf(caster));
}

int countBursts(const Caster& caster) {
    const int left = caster.recall("fireCount").getIntValue();
    if (left <= 0) return ANIMATION_NEXT;
    caster.remember("fireCount", left - 1);
    return ANIMATION_AGAIN;
}

void endBurst(const Caster& caster) { caster.forget({"fireCount"}); }

void launchAirBomb(const Caster& caster) {
    const auto bomb = caster.newThrowObject();
    if (!bomb) return;
    bomb->initParam(caster.launch("attachGunpoint"), caster.facing(), 0);
    caster.release(*bomb, true);
}

// Blades that spin by themselves don't point along their flight.
void throwIceBlades(const Caster& caster) {
    const auto* blade = thrownRecordOf(caster);
    const bool spins = blade && blade->getParam("autoRotation").valueType() == qd::value_t::Bool;
    for (const int angle : fanAngles(caster))
        if (!caster.throwObject("attachGunpoint", static_cast<float>(angle), !spins)) return;
}

// --- The aimed shot ---

void showCrosshair(const Caster& caster, const qd::GeneralGameObject& target) {
    AnimationObject* view = caster.field.views().getAnimationObjectById(target.getId());
    if (!view || !target.checkTargetType(&caster.self, qd::TARGET_ENEMY)) return;
    const Vec2 at = view->getBoneNodePosition(caster.text("boneName")) +
                    Vec2(caster.number("boneOffsetX"), caster.number("boneOffsetY"));
    if (Node* crosshair = caster.show(*view, caster.whole("aimResourceId"), caster.text("aimAnimation"), at))
        crosshair->runAction(sequence(delay(caster.seconds("aimTime")), removeSelf()));
}

// Its next hit is a critical one, whatever that may be.
void armAimedShot(const Caster& caster) {
    Listeners& armed = partnerOf(caster).aimedShot;
    const float strength = caster.number("damagePer");
    armed.clear();
    listen(armed, qd::ev::AttackBegin,
           [id = caster.self.getId(), strength, momentum = caster.number("momentum")](qd::BattleAttack& attack) {
               if (attack.getOwner()->getId() != id) return;
               qd::setAttributePart(attack.get("fireDamageAddPercent"), qd::AttributePart::Base, strength - 1);
               attack.setMomentum(momentum);
           });
    listen(armed, qd::ev::AttackDamageFixed, [id = caster.self.getId(), strength, &armed](qd::BattleAttack& attack) {
        if (attack.getOwner()->getId() != id) return;
        attack.setDamage(attack.getDamage() * strength);
        attack.setCritical(true);
        armed.clear();
    });
}

void takeAim(const Caster& caster) {
    const qd::GeneralGameObject* target = caster.target();
    if (!target) return;
    showCrosshair(caster, *target);
    armAimedShot(caster);
    const auto shoot = [targetId = target->getId()](const Caster& later) {
        if (activeFighter(targetId) && later.target()) later.spell.actOn(later.target());
    };
    beBusyWith(caster, {delay(caster.seconds("aimTime")), caster.later(shoot)});
}

// --- Areas ---

AnimationObject* warnAt(const Caster& caster, const qd::GamePosition& place) {
    AnimationObject* ring =
        caster.show(caster.under, caster.whole("warningResourceId"), caster.text("warningAnimation"),
                    ConvertFromGameSpaceToWorldSpace(place), static_cast<int>(-place.z));
    if (ring) ring->setScale(base::ratio(caster.number("radius"), caster.number("warningRadius")));
    return ring;
}

void callMeteor(const Caster& caster) {
    auto* meteor = Meteor::create(caster.whole("resourceId"), qd::newStep(caster.spell));
    meteor->initData(&caster.spell);
    meteor->setDestination(caster.position());
    meteor->setWarningNode(warnAt(caster, caster.position()));
    caster.logic.addChild(meteor);
    meteor->run();
}

void sendEarthWave(const Caster& caster) {
    auto* spikes = LiWa::create(caster.whole("LiWaResourceId"), qd::newStep(caster.spell));
    spikes->initData(&caster.spell);
    spikes->setGamePosition(caster.middleOfScreen());
    AnimationObject* ring = warnAt(caster, caster.middleOfScreen());
    if (ring) ring->setVisible(false);
    spikes->setWarningNode(ring);
    caster.logic.addChild(spikes);
    spikes->run();
}

void releaseToad(const Caster& caster) {
    auto* toad = PoisonToad::create(qd::newStep(caster.spell), caster.whole("toadResId"));
    toad->initWithInfo(caster.text("toadAnimation"), caster.seconds("duration"), caster.number("speed"));
    toad->setExplodeInfo(caster.whole("explosionResId"), caster.text("explosionAnimation"), caster.number("radius"));
    toad->setGamePosition({caster.ground("attachGunpoint").x, 0, caster.position().z});
    caster.logic.addChild(toad);
    toad->start();
}

void spreadPoison(const Caster& caster) {
    auto* circle = PoisonCircle::create(qd::newStep(caster.spell), caster.whole("resourceId"));
    circle->initWithInfo(caster.number("radius"), caster.whole("effectInfoId"));
    circle->setScale(base::ratio(caster.number("radius"), caster.number("originalRadius")));
    circle->setGamePosition(caster.position());
    caster.under.addChild(circle);
    circle->startOrEnd(caster.text("animation"));
}

void burnWithBeam(const Caster& caster) {
    const qd::GamePosition from = caster.view.getBoneGamePosition("laserbeamPt1");
    const qd::GamePosition to = caster.view.getBoneGamePosition("laserbeamPt2");
    const float aside = caster.spell.getCastRangeY();
    caster.remember("x", std::min(from.x, to.x));
    caster.remember("y", from.z - aside);
    caster.remember("width", std::abs(from.x - to.x));
    caster.remember("height", 2 * aside);
    caster.spell.actOn(&caster.self);
    caster.forget({"x", "y", "width", "height"});
}

}  // namespace

void registerPartnerShots(PartnerHandlers& partner) {
    partner.event("PartnerAnimationEvent_onFire", withSpell(fireOne));
    partner.animation("PartnerAnimation_fastFireStart", withSpell(startBurst));
    partner.event("PartnerAnimationEvent_onFastFire", withSpell(fireBurst));
    partner.animation("PartnerAnimation_fastFireLoop", withSpell(countBursts));
    partner.group("PartnerAnimationGroup_fastFire", tidyAndStand(endBurst));
    partner.event("PartnerAnimationEvent_onKnifeAttack", withSpell(throwKnife));
    partner.event("PartnerAnimationEvent_onAirBladeSpawnAirBomb", withSpell(launchAirBomb));
    partner.event("PartnerAnimationEvent_electricBallRing", withSpell(throwRing));
    partner.group("PartnerAnimationGroup_electricBallRing", standWhenDone<Partner>);
    partner.event("PartnerAnimationEvent_onIceBlade", withSpell(throwIceBlades));
    partner.event("PartnerAnimationEvent_onKunaiAttack", withSpell(throwFan));
    partner.event("PartnerAnimationEvent_onColdConeAttack", withSpell(throwColdCones));
    partner.event("PartnerAnimationEvent_onThreeFireBall", withSpell(sendThreeFireballs));

    partner.animation("PartnerAnimationGroup_onAimStart", withSpell(takeAim));
    partner.animation("PartnerAnimationGroup_onAimLoop", loopWhileBusy);
    partner.group("PartnerAnimationGroup_onAmazingOneGun", tidyAndStand(stopBeingBusy));
    partner.event("PartnerAnimationEvent_onAirBladeAim", withSpell(showAimingLine));
    partner.event("PartnerAnimationEvent_onAirBladeAirBoltAttack", withSpell(shootAirBolt));
    partner.event("PartnerAnimationEvent_onAirBladeAirRain", withSpell(callAirRain));

    partner.start("PartnerAnimationStart_meteorStart", withSpell(callMeteor));
    partner.event("PartnerAnimationEvent_onEarthAttack", withSpell(sendEarthWave));
    partner.event("PartnerAnimationEvent_onPoisonToadAttack", withSpell(releaseToad));
    partner.event("PartnerAnimationEvent_onPoisonNeutronStar", withSpell(spreadPoison));
    partner.event("PartnerAnimationEvent_onLaserBeamAttack", withSpell(burnWithBeam));
    partner.group("PartnerAnimationGroup_attackLaserBeam", standWhenDone<Partner>);
}
