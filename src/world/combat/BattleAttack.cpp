/*
 * Fills an attack's record from the fighters, the spell or the weapon, then carries out the hit.
 * The base constructor copies both fighters' attributes, subclass constructors put their own
 * values on top, and run() later wraps damageTarget() in announcements to both sides. The queue
 * may hold an attack back, so the record shows the fighters as they were at construction, while
 * run() checks their state when its turn comes. The base constructor doesn't reach overrides, so a
 * subclass fills in its own part afterwards.
 */
#include "world/combat/BattleAttack.h"

#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "world/avatar/GameWeapon.h"
#include "world/avatar/firepower.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameBullet.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

namespace {

float shareOfOneBall(const GameWeapon* weapon) {
    return shareOfOneBall(*weapon->getTemplate(), weapon->getNumber("ballNumber"));
}

// Spells of heroes and partners add their effect value to the owner's damage.
void addSpellEffect(const GameSpell& spell, AttackData& data) {
    const int owner = spell.getTemplate()->ownerType;
    if (owner == 1 || owner == 4) data.damage->add(AttributePart::Base, spell.getSpellEffect());
}

}  // namespace

BattleAction::BattleAction(GeneralGameObject* owner, GeneralGameObject* target) : owner(owner), target(target) {}
BattleAction::~BattleAction() = default;
// Swaps only the fighter: an attack's record keeps the former target's numbers until initTarget()
// is called.
void BattleAction::setTarget(GeneralGameObject* fighter) { target = fighter; }

BattleAttack::BattleAttack(GeneralGameObject* owner, GeneralGameObject* target) : BattleAction(owner, target) {
    BattleAttack::initOwner();
    initTarget();
}

BattleAttack::~BattleAttack() = default;

BaseValue* BattleAttack::get(const char* name) const { return data.get(name); }
void BattleAttack::reset() { data.resetValues(); }

void BattleAttack::initOwner() {
    if (owner) copyOwnerAttributes(*owner, *data);
}

void BattleAttack::initTarget() {
    if (target) copyTargetAttributes(*target, *data);
}

void BattleAttack::tell(GeneralGameObject* fighter, Ev<BattleAttack> event) { emit(*fighter, event, *this); }

void BattleAttack::run() {
    // Nothing is announced when a check fails, so listeners don't see an end without a begin.
    if (!owner || !target || !target->isActive()) return;
    if (target->getFlag("invincible") || !owner->getFlag("actable")) return;
    owner->onAttackBegin(*this);
    tell(owner, ev::AttackBegin);
    target->onDefendBegin(*this);
    tell(target, ev::DefendBegin);
    // Read after both begin events, so that a handler on either side can still cancel; the end
    // events follow even then.
    if (!data->cancelled->value()) damageTarget();
    tell(target, ev::DefendEnd);
    tell(owner, ev::AttackEnd);
}

GameOrientation BattleAttack::getOrientation() const { return owner ? owner->getOrientation() : 1; }
void BattleAttack::setDamageAttrType(int type) { data->damageAttriType->setValue(type); }
int BattleAttack::getDamageType() const { return data->damageAttriType->value(); }
void BattleAttack::setBreakTarget(bool on) { data->breakTarget->setValue(on); }
bool BattleAttack::isBreakTarget() const { return data->breakTarget->value(); }
void BattleAttack::setEffectRatio(float ratio) { data->spellAddPercent->setBaseValue(ratio); }
float BattleAttack::getEffectRatio() const { return data->spellAddPercent->value(); }
void BattleAttack::cancel() { data->cancelled->setValue(true); }

void BattleAttack::setHitEffect(int resId, const std::string& action) {
    hitResId = resId;
    hitActionName = action;
}

void BattleAttack::takeFrom(const SpellTemplate& record) {
    setEffectRatio(record.spellEffectRatio);
    setDamageAttrType(record.damageAttrType);
    setBreakTarget(record.breakTarget);
    data->hatredDictId->setValue(record.hatredDictId);
}

SpellAttack::SpellAttack(GameSpell* spell, GeneralGameObject* target)
    : BattleAttack(spell->getOwner(), target), spell(spell) {
    takeFrom(*spell->getTemplate());
    hitResId = spell->getParam("hitResourceId").getIntValue();
    hitActionName = spell->getParam("actionHit").getStringValue();
    playEffect = spell->getTemplate()->playEffect;
    addSpellEffect(*spell, *data);
}

SpellAttack::~SpellAttack() = default;

ActionAttack::ActionAttack(GameAction* action) : SpellAttack(action->getSpell(), nullptr), action(action) {
    // The base constructor has taken the owner's present attributes; the step's strength is copied
    // later so that it counts instead.
    initOwnerByAction(action);
}

ActionAttack::~ActionAttack() = default;

// Refreshes the level alone, so that a later call doesn't replace the step's strength with the
// owner's present attributes.
void ActionAttack::initOwner() {
    if (owner) data->ownerLevel->setValue(owner->getLevel());
}

void ActionAttack::initOwnerByAction(GameAction* step) {
    if (!step) return;
    copyAttackStrength(step->getStrength(), *data);
    addSpellEffect(*step->getSpell(), *data);
}

GunAttack::GunAttack(GeneralGameObject* owner, GeneralGameObject* target, const GameWeapon* weapon)
    : BattleAttack(owner, target) {
    damagePropertyType = ATTACK_GUN;
    data->damageCorrentRatio->setBaseValue(shareOfOneBall(weapon));
    setDamageAttrType(weapon->getTemplate()->damageType);
}

// Needs a bullet that still has its weapon, which onClean() drops. With a null shooter the attack
// can be built, but run() stops at its first check.
BulletAttack::BulletAttack(GameBullet* bullet, GeneralGameObject* target)
    : BattleAttack(bullet->getShooter(), target), bullet(bullet) {
    damagePropertyType = ATTACK_GUN;
    data->damageCorrentRatio->setBaseValue(shareOfOneBall(bullet->getWeapon()));
    setEffectRatio(1);
    setDamageAttrType(bullet->getWeapon()->getTemplate()->damageType);
}

BulletAttack::~BulletAttack() = default;

// Adds both momenta with the orientation as sign: a bullet of mass 2 at speed 10 facing 1 gives
// 20, a target of mass 50 at speed 1 facing -1 gives -50, together -30. A value given to
// setMomentum() is not used.
float BulletAttack::getMomentum() const {
    if (!target) return 0;
    return bullet->mass * bullet->getSpeed() * bullet->getOrientation() +
           target->mass * target->getSpeed() * target->getOrientation();
}

// The shot's own direction counts, as the shooter may have turned since.
GameOrientation BulletAttack::getOrientation() const { return bullet->getOrientation(); }

NoTargetAttack::NoTargetAttack(GameSpell* spell) : BattleAttack(spell->getOwner(), nullptr), spell(spell) {
    takeFrom(*spell->getTemplate());
}

NoTargetAttack::~NoTargetAttack() = default;

NoCalBattleAttack::NoCalBattleAttack(GeneralGameObject* owner, GeneralGameObject* target, float value)
    : BattleAttack(owner, target) {
    damage = value;
}

ReboundAttack::ReboundAttack(GeneralGameObject* owner, GeneralGameObject* target, float value, int damageType)
    : BattleAttack(owner, target) {
    setDamageAttrType(damageType);
    // Drops the owner's damage taken over by the base constructor, so that the given value stands
    // alone.
    data->damage->reset();
    data->damage->setBaseValue({value, value});
    // Marks the hit for reactions to skip; otherwise two reflecting fighters could throw damage
    // back and forth.
    damagePropertyType = ATTACK_REFLECTED;
}

// The base constructor ran only its own init versions. Clearing the record and filling it again
// through the versions here brings in the treatment percentages; the ratio comes last because the
// reset would wipe it.
RecoveryHpBattleAttack::RecoveryHpBattleAttack(GameSpell* spell, GeneralGameObject* target, float ratio)
    : BattleAttack(spell->getOwner(), target), spell(spell), treatmentRatio(ratio) {
    reset();
    RecoveryHpBattleAttack::initOwner();
    RecoveryHpBattleAttack::initTarget();
    setEffectRatio(spell->getTemplate()->spellEffectRatio);
}

RecoveryHpBattleAttack::~RecoveryHpBattleAttack() = default;

void RecoveryHpBattleAttack::initOwner() {
    BattleAttack::initOwner();
    if (auto* effect = owner ? owner->get("treatmentEffectPercent") : nullptr)
        copyAttribute(data->treatmentEffectPercent, effect);
}

// Hides the base method, which is not virtual: a call through a BattleAttack pointer copies the
// target's attributes without this percentage.
void RecoveryHpBattleAttack::initTarget() {
    BattleAttack::initTarget();
    if (auto* effect = target ? target->get("beTreatmentEffectPercent") : nullptr)
        copyAttribute(data->beTreatmentEffectPercent, effect);
}

}  // namespace qd
