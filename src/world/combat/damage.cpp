// How an attack becomes a loss, or a gain, of hp.
#include <algorithm>
#include <cmath>

#include "Classes/Template/CommonDictTemplate.h"
#include "core/log.h"
#include "core/random.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/firepower.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

namespace {

using Numeric = AttributeRecord::Numeric;

// The attribute of a family that goes with the damage type of a hit; physical for unknown types.
float ofType(int type, const Numeric& physical, const Numeric& fire, const Numeric& cold, const Numeric& lighting,
             const Numeric& acid) {
    // The order must follow the numbers of the damage types: type - 1 is the index, which counts
    // on fire being 2 and acid 5.
    const Numeric* const family[] = {&physical, &fire, &cold, &lighting, &acid};
    return (*family[type >= DAMAGE_FIRE && type <= DAMAGE_ACID ? type - 1 : 0])->value();
}

// What gets through a protection. Nothing against nothing has no answer (NaN), and such a hit does no damage.
float passing(float protection, float penetration) {
    protection = std::max(protection, 0.f);
    // Protection 300 against penetration 700 lets 0.7 through. Without penetration a positive
    // protection lets nothing through, and without protection a positive penetration lets
    // everything through.
    return 1 - protection / (protection + penetration);
}

float positive(float value) { return value > 0 ? value : 0; }  // also of NaN

float comboOf(const GeneralGameObject* owner) {
    const auto* hero = dynamic_cast<const GameAvatar*>(owner);
    return hero ? hero->comboDamage : 0;
}

// What the target's protections let through.
float letThrough(const BattleAttack& attack) {
    const AttackData& data = *attack.data;
    // The first two reductions are summed before they apply, 0.2 and 0.1 leaving 0.7; the others
    // multiply what is left.
    return (1 - data.injuredDamagePercent->value() - data.attrDamageAttriResistPercent->value()) *
           attack.getTargetAttirbuteResistPercent() * (1 - data.eliteResistPercent->value());
}

}  // namespace

float BattleAttack::getOwnerAttrAddPercent() const {
    return ofType(getDamageType(), data->physicalDamageAddPercent, data->fireDamageAddPercent,
                  data->coldDamageAddPercent, data->lightingDamageAddPercent, data->acidDamageAddPercent);
}

float BattleAttack::getTargetAttrAssist() const {
    return ofType(getDamageType(), data->physicalResist, data->fireResist, data->coldResist, data->lightingResist,
                  data->acidResist);
}

float BattleAttack::getSunderResist() const {
    return ofType(getDamageType(), data->sunderPhysicalResist, data->sunderFireResist, data->sunderColdResist,
                  data->sunderLightingResist, data->sunderAcidResist);
}

float BattleAttack::getTargetAttirbuteResistPercent() const {
    return passing(getTargetAttrAssist(), getSunderResist()) * passing(data->armor->value(), data->sunderAmor->value());
}

float BattleAttack::calculateDamageFactor() {
    float strength = data->damageAddPercent->value() + 1 + getOwnerAttrAddPercent() + comboOf(owner);
    // Unlike its neighbours this one is a whole factor, without an added 1: 1.5 gives half as much
    // again, and 0 wipes out the damage.
    strength *= data->spellAddPercent->value();
    strength *= data->mainAttrDamageAddPercent->value() + 1;
    strength *= data->eliteDamageAddPercent->value() + 1;

    float factor = strength * letThrough(*this);
    if (critical) {
        // A critical hit gives at least half as much again: 2.0 against 0.3 gives 1.7, but 1.8
        // against 0.6 gives 1.5 and not 1.2.
        factor *= std::max(1.5f, data->criticalDamagePercent->value() - data->antiCriticalDamagePercent->value());
        tell(target, ev::CriticalAttack);
    }
    return factor;
}

float BattleAttack::calculateDamageBeAddPercent(float value) const {
    // Also a whole factor, and one that can only raise the damage: 1.3 adds 30 percent, while 0 or
    // 0.8 counts as 1.
    return value * std::max(1.f, ofType(getDamageType(), data->physicalDamageBeAddPercent, data->fireDamageBeAddPercent,
                                        data->coldDamageBeAddPercent, data->lightingDamageBeAddPercent,
                                        data->acidDamageBeAddPercent));
}

float BattleAttack::calculateDamageResist(float value) {
    const float share = ofType(getDamageType(), data->physicalResistPercent, data->fireResistPercent,
                               data->coldResistPercent, data->lightingResistPercent, data->acidResistPercent);
    if (share >= 1) tell(target, ev::DamageResist);
    // A negative share does not raise the damage. Even a full share leaves the random part, which
    // damageTarget adds afterwards.
    return value * (1 - std::clamp(share, 0.f, 1.f));
}

bool BattleAttack::canBeHurt() const { return target && target->isActive() && !data->damageImmune->value(); }

void BattleAttack::complete() {
    // A dodge gets here as well as a hit, but a target that cannot be hurt does not.
    if (completeHandler) completeHandler(*this);
}

void BattleAttack::damageTarget() {
    if (!canBeHurt()) return;
    dodged = dice(data->dodgeRatio->value());
    if (dodged) {
        tell(target, ev::DamageDodge);
        damage = 0;
        return complete();
    }
    const float base = data->damage->value() * data->damageCorrentRatio->value();
    // However strong the defence, a chance of 5 percent remains. The roll must come before
    // calculateDamageFactor, which reads critical.
    critical = dice(std::max(0.05f, data->criticalRatio->value() - data->antiCriticalRatio->value()));
    blocked = dice(data->blockRatio->value());
    damage = base * calculateDamageFactor();
    damage = calculateDamageBeAddPercent(damage);
    damage = calculateDamageResist(damage);
    // The random part and the block are flat amounts, so they follow the percentages. With 90 left
    // after resistance, 4.3 added and 20 blocked, 74.3 is rounded up to 75. A NaN from the factor
    // survives these steps and becomes 0 in positive.
    damage = static_cast<float>(damage + frandom_between(1, 10));
    if (blocked) damage -= data->block->value();
    damage = positive(std::ceil(damage));
    calculatedDamage = damage;
    tell(owner, ev::AttackDamageFixed);
    tell(target, ev::DefendDamageFixed);
    applyDamage();
    complete();
}

void BattleAttack::applyDamage() {
    const float hp = target->getHp();
    const float rest = hp - damage;
    // Exactly 0 hp counts as killed. With 50 hp and a damage of 75, realDamage is 50 while damage
    // stays 75. Callers pass no negative damage, which would raise the hp here.
    killed = !(rest > 0);
    realDamage = killed ? hp : damage;
    target->setHp(killed ? 0 : rest, true);
    if (killed) {
        tell(target, ev::AttackKilled);
        tell(owner, ev::AttackKill);
    }
    hatred = calculateHatred();
    target->onDamageCommited(*this);
    tell(target, ev::AttackDamageCommited);
    tell(owner, ev::AttackDamageCommit);
}

float BattleAttack::calculateHatred() {
    const int dict = data->hatredDictId->value();
    const float byLevel = dict ? getCommonDictValue(dict, data->ownerLevel->value()) : 0;
    // Hatred grows with the whole damage, even beyond the hp that was left: a base of 50, a damage
    // of 75 and a scale of 2 give 250.
    return (byLevel + damage) * data->hatredScale->value();
}

void NoCalBattleAttack::damageTarget() {
    if (!canBeHurt()) return;
    dodged = dice(data->dodgeRatio->value());
    if (dodged) {
        damage = 0;
        return complete();
    }
    blocked = dice(data->blockRatio->value());
    // The damage was set beforehand and gets no factor, critical hit or random part. A block of 40
    // against 30 leaves 0, and the hit is still applied and announced.
    if (blocked) damage -= data->block->value();
    damage = positive(damage);
    applyDamage();
    complete();
}

void ReboundAttack::damageTarget() {
    if (!canBeHurt()) return;
    // Only the target's protections weaken a rebound: it cannot be dodged, blocked or critical,
    // and it does not call complete.
    damage = positive(std::ceil(data->damage->value() * letThrough(*this)));
    applyDamage();
}

void RecoveryHpBattleAttack::calcTreatmentValue() {
    const float strength = data->damage->value();
    const float spellStrength = spell->getSpellEffect();
    const float mainAttribute = data->mainAttrDamageAddPercent->value();
    // A treatment ratio of its own takes the place of the effect ratio; 0 means that there is
    // none.
    const float ratio = treatmentRatio != 0 ? treatmentRatio : getEffectRatio();
    damage = ratio * healingOf(strength, spellStrength, mainAttribute);
    DebugLog("damage:%f", strength);
    DebugLog("spellDamage:%f", spellStrength);
    DebugLog("mainAttrDamageAddPercent:%f", mainAttribute);
    DebugLog("_finalDamage:%f", damage);
    DebugLog("spellRatio:%f", ratio);
}

void RecoveryHpBattleAttack::damageTarget() {
    if (!target) return;
    calcTreatmentValue();
    // Each factor is floored by itself, or two negative ones would multiply into a healing.
    // Immunity to damage is not asked about here.
    damage *= positive(data->treatmentEffectPercent->value()) * positive(data->beTreatmentEffectPercent->value());
    tell(target, ev::RecoveryHpFixed);
    const float before = target->getHp();
    const float healed = std::min(before + positive(damage), target->getNumber("hpMax"));
    target->setHp(healed, true);
    // Hatred counts the hp really gained, while the event below reports the full amount: at 900 of
    // 1000 hp, a healing of 250 gives 100 hatred and reports 250.
    hatred = healed - before;
    emit(*target, ev::EventHpSupplyLogic, IdAmount{target->getId(), positive(damage)});
    tell(owner, ev::RecoveryHpOver);
}

}  // namespace qd
