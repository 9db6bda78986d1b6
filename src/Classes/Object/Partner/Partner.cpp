#include "Classes/Object/Partner/Partner.h"

#include "Classes/Object/Shot/combat_text.h"
#include "Classes/Object/Spell/Ground/LastingObject.h"
#include "Classes/Object/Spell/field.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "core/GameObjectManager.h"
#include "rules/fighting/partner_life.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"

constexpr float longestMove = 20;  // seconds

Partner* Partner::create(qd::Id id) {
    const auto fighter = qd::findObject<qd::GamePartner>(id);
    if (!fighter) return nullptr;
    const qd::PartnerTemplate& record = *fighter->getTemplate();
    SkeletonData* data = SkeletonResourceManager::getInstance()->getSkeletonResource(record.animationResourceId);
    if (!data) return nullptr;
    auto* partner = make<Partner>(id, data);
    partner->initGameObject(record.animationConfig);
    partner->initAnimationHandlers();
    return partner;
}

Partner::Partner(qd::Id id, SkeletonData* data) : AnimationObject(data), partnerId(id), feedback(*this, id) {
    subscribeEvents();
}

void Partner::initGameObject(const std::string& animationFile) {
    static AnimationGroups partnerAnimationGroups;
    loadAnimationGroups(animationFile, partnerAnimationGroups);
    setAnimationCollection(partnerAnimationGroups);
    const qd::GamePartner& fighter = *getGamePartner();
    setGameBoxPosition(Vec2(fighter.getBoxPosition()));
    setGameBoxSize(CollisionBoxSize::of(fighter.getBoxSize()));
    setBlockSize(CollisionBoxSize::of(fighter.getBlockSize()));
    createExtraAnimationState();
    createSpecialAnimationState();
    faceAsOriented();
    feedback.initEffectNode();
    setPartnerState(qd::PARTNERSTATE_NONE);
}

// --- Events ---

void Partner::subscribeEvents() {
    listen(eventListeners, qd::ev::PartnerEnterState, [this](qd::GamePartner& fighter) {
        if (fighter.getId() == partnerId) onEnterState(fighter);
    });
    listen(eventListeners, qd::ev::PartnerExitState, [this](qd::GamePartner& fighter) {
        if (fighter.getId() == partnerId && fighter.getPartnerState() == qd::PARTNERSTATE_STUN) removeStunEffect();
    });
    listen(eventListeners, qd::ev::PartnerHpChanged, [this](qd::HpChanged& change) {
        if (change.gId == partnerId) feedback.hpChanged(change);
    });
    listen(eventListeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        if (feedback.isTargetOf(attack)) onAttackDamageCommited(attack);
    });
    listen(eventListeners, qd::ev::UpdateGeneralGameObjectPosition, [this](qd::IdPosition& at) {
        if (at.id == partnerId) feedback.place({at.x, at.y, at.z});
    });
    listen(eventListeners, qd::ev::UpdateOrientation, [this](qd::IdInt& turn) {
        if (turn.id == partnerId) faceAsOriented();
    });
    listen(eventListeners, qd::ev::CastingSpell, [this](qd::Casting& casting) {
        if (qd::GameSpell* spell = ownSpell(casting.spellId)) onCastingSpell(*spell);
    });
    listen(eventListeners, qd::ev::roseVineHappened, [this](qd::Vine& vine) { onRoseVine(vine); });
    feedback.subscribe(eventListeners);
    subscribeFlights();
}

void Partner::unsubscribeEvents() {
    eventListeners.clear();
    aimedShot.clear();
    interruptCurrentAnimationGroup();  // its spells outlive the battle
}

// Thrown into the air and back. One that is knocked down on the way gets up in its own time, or never.
void Partner::subscribeFlights() {
    listen(eventListeners, ev::getupEvent, [this](qd::Id& whom) {
        if (whom != partnerId || !isActive()) return;
        clearExtraTracks();
        stand();
    });
    listen(eventListeners, ev::toSkyEvent, [this](ToSky& lift) {
        if (lift.id != partnerId) return;
        clearExtraTracks();
        setPartnerState(qd::PARTNERSTATE_FLUNG);
        runAction(lift.action);
    });
    listen(eventListeners, ev::standEvent, [this](qd::Id& whom) {
        if (whom == partnerId && isActive()) stand();
    });
    listen(eventListeners, ev::toGroundEvent, [this](ToGround& drop) {
        if (drop.id != partnerId) return;
        if (isActive()) playWholeBody("fall");
        runAction(sequence(feedback.comeDown(0.4f), call([this] {
                               if (isActive()) playWholeBody("getup");
                           })));
    });
    const auto show = [this](qd::Ev<qd::GeneralGameObject> event, const char* group) {
        listen(eventListeners, event, [this, group](qd::GeneralGameObject& fighter) {
            if (fighter.getId() == partnerId && isActive()) playWholeBody(group);
        });
    };
    show(qd::ev::PlayShootFlyAnimation, "shootFly");
    show(qd::ev::PlayFloatingAnimation, "floating");
    show(qd::ev::PlayFallAnimation, "fall");
    listen(eventListeners, qd::ev::PlayWoundAnimation, [this](qd::GeneralGameObject& fighter) {
        if (fighter.getId() == partnerId && isActive()) play("standWound");
    });
}

void Partner::onEnterState(qd::GamePartner& fighter) {
    switch (fighter.getPartnerState()) {
        case qd::PARTNERSTATE_STAND:
        case qd::PARTNERSTATE_STAY:
            play("stand");
            break;
        case qd::PARTNERSTATE_FOLLOW:
        case qd::PARTNERSTATE_WALK:
        case qd::PARTNERSTATE_HITANDRUN_RUN:
            play("run");
            break;
        case qd::PARTNERSTATE_DEATH:
            play("subvert");
            if (qd::isOutForGood(fighter)) setVisible(false);
            break;
        case qd::PARTNERSTATE_GETUP:
            if (!play("getup")) runAction(call([this] { stand(); }));
            break;
        case qd::PARTNERSTATE_STUN:
            play("stun");
            addStunEffect();
            break;
        case qd::PARTNERSTATE_VICTORY:
            play("victory");
            break;
        case qd::PARTNERSTATE_FLUNG:
            play("deathFly");
            break;
        case qd::PARTNERSTATE_CORRECTNESS:
            setVisible(true);
            runAction(call([this] { standIfIdle(); }));
            break;
        default:
            break;
    }
}

qd::GameSpell* Partner::ownSpell(qd::Id spellId) const {
    qd::GameSpell* spell = qd::findObject<qd::GameSpell>(spellId);
    return spell && spell->getOwner() && spell->getOwner()->getId() == partnerId ? spell : nullptr;
}

// A partner attacks until its animation ends, so a spell without one ends in the next frame, and one whose row lets it
// go on and on is broken off.
void Partner::onCastingSpell(qd::GameSpell& spell) {
    const qd::SpellTemplate& record = *spell.getTemplate();
    qd::beginCast(*getGamePartner(), spell);
    playSpell(&spell, record.animationTimeScale > 0 ? record.animationTimeScale : 1);
    if (!getAnimationGroup(record.castAnimation)) runAction(call([this] { standIfIdle(); }));
    const auto breakOff = [this, serial = getAnimationGroupState(mainTrack)->serial](float) {
        const AnimationGroupState& state = *getAnimationGroupState(mainTrack);
        if (state.serial != serial || !state.isRunning()) return;
        Cast(state.getSpell()).complain("its move doesn't end");
        stand();
    };
    schedule("longestMove", breakOff, {longestMove, 1});
}

void Partner::standIfIdle() {
    const bool attacks =
        getPartnerState() == qd::PARTNERSTATE_ATTACK || getPartnerState() == qd::PARTNERSTATE_CORRECTNESS;
    if (attacks && isVisible() && !getAnimationGroupState(mainTrack)->getSpell()) stand();
}

void Partner::onAttackDamageCommited(qd::BattleAttack& attack) {
    if (attack.getDamage() > 0) feedback.damageNumber(attack, CombatTextConfig::damage, CombatTextConfig::beenCritical);
    feedback.flashRed();
    feedback.thrownObjectHit(attack, getBoneNodePosition("attachFront"));
    feedback.hitEffect(attack);
}

void Partner::onRoseVine(const qd::Vine& vine) {
    const Cast cast(ownSpell(vine.spellId));
    AnimationObject* held = cast.getSpell() ? viewOfFighter(vine.targetId) : nullptr;
    if (!held || !held->getParent()) return;
    auto* rose = RoseVine::create(cast.whole("roseResId"), cast.whole("duration"), cast.text("actionShow"),
                                  cast.text("actionStand"), cast.text("actionDeath"), cast.getSpell());
    rose->addManagedEffectId(vine.effectId);
    rose->addManagedEffectId(vine.secondEffectId);
    held->getParent()->addChild(rose);
    rose->setGamePosition(held->getGamePosition3D());
    rose->playEnter();
}

void Partner::playWholeBody(const std::string& group) {
    clearExtraTracks();
    play(group);
}

// --- Its game partner ---

qd::GamePartner* Partner::getGamePartner() const { return qd::findObject<qd::GamePartner>(partnerId); }

qd::GameSpell* Partner::getCurrentSpell() const {
    const qd::GamePartner* fighter = getGamePartner();
    return fighter ? fighter->lastSpell.get() : nullptr;
}

qd::PartnerState Partner::getPartnerState() const {
    const qd::GamePartner* fighter = getGamePartner();
    return fighter ? fighter->getPartnerState() : qd::PARTNERSTATE_NONE;
}

bool Partner::isActive() const { return getGamePartner() && getGamePartner()->isActive(); }

void Partner::setPartnerState(qd::PartnerState state) {
    if (qd::GamePartner* fighter = getGamePartner()) fighter->setPartnerState(state);
}

// One that stands already has come from a wound or a fall; one that is held only looks like it.
void Partner::stand() {
    const qd::PartnerState state = getPartnerState();
    if (state == qd::PARTNERSTATE_STAND || state == qd::PARTNERSTATE_EXTERNALCONTROL) play("stand");
    if (qd::GamePartner* fighter = getGamePartner()) fighter->stand();
}

void Partner::stun() {
    setVelocity({});
    setPartnerState(qd::PARTNERSTATE_STUN);
}

void Partner::setVelocity(Vec2 velocity) {
    if (qd::GamePartner* fighter = getGamePartner()) fighter->setVelocity({velocity.x, velocity.y});
}

void Partner::commitAttack() {
    if (qd::GamePartner* fighter = getGamePartner()) qd::commitAttack(*fighter);
}

void Partner::changeForAttack() {
    qd::GamePartner* fighter = getGamePartner();
    if (!fighter || qd::isOutForGood(*fighter)) return;
    resume();
    setVisible(true);
    qd::stepIn(*fighter);
}

void Partner::changeForAssist() {
    interruptCurrentAnimationGroup();  // a move that is cut short tidies up
    if (qd::GamePartner* fighter = getGamePartner()) qd::stepOut(*fighter);
    pause();
    clearStatus();
    setVisible(false);
}

// --- Place ---

qd::GameOrientation Partner::getOriginalOrientation() const {
    const qd::GamePartner* fighter = getGamePartner();
    return fighter ? fighter->getOriginalOrientation() : originalOrientation;
}

void Partner::setOriginalOrientation(qd::GameOrientation facing) {
    if (qd::GamePartner* fighter = getGamePartner()) fighter->setOriginalOrientation(facing);
}

qd::GameOrientation Partner::getOrientation() const {
    const qd::GamePartner* fighter = getGamePartner();
    return fighter ? fighter->getOrientation() : orientation;
}

qd::GamePosition Partner::getGamePosition3D() const {
    const qd::GamePartner* fighter = getGamePartner();
    return fighter ? fighter->getGamePosition() : gamePosition3D;
}

void Partner::setGamePosition3D(const qd::GamePosition& place) {
    if (qd::GamePartner* fighter = getGamePartner()) fighter->setGamePosition(place);
    setFloatHeight(place.y);
}

void Partner::setGamePosition(const qd::GamePosition& place) {
    previousGameBoxPosition = getGameBoxWorldPosition();
    setGamePosition3D(place);
    feedback.place(place);
}
