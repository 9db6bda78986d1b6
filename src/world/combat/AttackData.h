// The numbers that decide one hit, brought along by the owner and the target, or frozen in a
// step of a spell. They bear the names of the fighters' own attributes.
#pragma once

#include <cstdint>
#include <string>

#include "core/AttributeRecord.h"
#include "core/attribute_map.h"

namespace qd {

class GeneralGameObject;
struct AttributeTemplate;

struct AttackData : PooledRecord<AttackData> {
    Range damage{this, "damage"};
    Numeric damageCorrentRatio{this, "damageCorrentRatio", 1};
    Int damageAttriType{this, "damageAttriType", 1};  // DamageType
    Int ownerLevel{this, "ownerLevel", 1};
    Numeric sunderAmor{this, "sunderAmor"};
    Numeric sunderPhysicalResist{this, "sunderPhysicalResist"};
    Numeric sunderFireResist{this, "sunderFireResist"};
    Numeric sunderColdResist{this, "sunderColdResist"};
    Numeric sunderLightingResist{this, "sunderLightingResist"};
    Numeric sunderAcidResist{this, "sunderAcidResist"};
    Numeric damageAddPercent{this, "damageAddPercent"};
    Numeric physicalDamageAddPercent{this, "physicalDamageAddPercent"};
    Numeric fireDamageAddPercent{this, "fireDamageAddPercent"};
    Numeric coldDamageAddPercent{this, "coldDamageAddPercent"};
    Numeric lightingDamageAddPercent{this, "lightingDamageAddPercent"};
    Numeric acidDamageAddPercent{this, "acidDamageAddPercent"};
    Numeric spellAddPercent{this, "spellAddPercent", 1};
    Numeric eliteDamageAddPercent{this, "eliteDamageAddPercent"};
    Numeric mainAttrDamageAddPercent{this, "mainAttrDamageAddPercent"};
    Numeric criticalRatio{this, "criticalRatio"};
    Numeric antiCriticalRatio{this, "antiCriticalRatio"};
    Numeric criticalDamagePercent{this, "criticalDamagePercent", 1.5f};
    Numeric antiCriticalDamagePercent{this, "antiCriticalDamagePercent", 1.5f};
    Numeric physicalResist{this, "physicalResist"};
    Numeric fireResist{this, "fireResist"};
    Numeric coldResist{this, "coldResist"};
    Numeric lightingResist{this, "lightingResist"};
    Numeric acidResist{this, "acidResist"};
    Numeric physicalResistPercent{this, "physicalResistPercent"};
    Numeric fireResistPercent{this, "fireResistPercent"};
    Numeric coldResistPercent{this, "coldResistPercent"};
    Numeric lightingResistPercent{this, "lightingResistPercent"};
    Numeric acidResistPercent{this, "acidResistPercent"};
    Numeric treatmentEffectPercent{this, "treatmentEffectPercent"};
    Numeric beTreatmentEffectPercent{this, "beTreatmentEffectPercent"};
    Numeric physicalDamageBeAddPercent{this, "physicalDamageBeAddPercent"};
    Numeric fireDamageBeAddPercent{this, "fireDamageBeAddPercent"};
    Numeric coldDamageBeAddPercent{this, "coldDamageBeAddPercent"};
    Numeric lightingDamageBeAddPercent{this, "lightingDamageBeAddPercent"};
    Numeric acidDamageBeAddPercent{this, "acidDamageBeAddPercent"};
    Numeric armor{this, "armor"};
    Int targetLevel{this, "targetLevel", 1};
    Numeric injuredDamagePercent{this, "injuredDamagePercent"};
    Numeric attrDamageAttriResistPercent{this, "attrDamageAttriResistPercent"};
    Numeric eliteResistPercent{this, "eliteResistPercent"};
    Numeric dodgeRatio{this, "dodgeRatio"};
    Numeric blockRatio{this, "blockRatio"};
    Range block{this, "block"};
    Flag damageImmune{this, "damageImmune"};
    Flag breakTarget{this, "breakTarget"};  // the target's view interrupts what it is doing
    Flag cancelled{this, "cancelled"};      // set by a listener: no damage
    Numeric hatredScale{this, "hatredScale", 1};
    Int hatredDictId{this, "hatredDictId"};
    Numeric str{this, "str"};
    Numeric agi{this, "agi"};
    Numeric inte{this, "inte"};
};

using AttackRecord = RecordOf<AttackData>;

inline AttackData* AcquireAttackData() { return DataPool<AttackData>::getInstance()->acquire(); }
inline void ReleaseAttackData(AttackData* record) { DataPool<AttackData>::getInstance()->release(record); }
inline DataPool<AttackData>* GetAttackDataPool() { return DataPool<AttackData>::getInstance(); }
inline AttributeAccessor<AttackData>* GetAttackDataAccessor() { return AttributeAccessor<AttackData>::getInstance(); }

// What a fighter brings into a hit: its strength as the owner, its protection as the target.
// Whole attributes are copied; those the fighter lacks keep their defaults.
void copyOwnerAttributes(const GeneralGameObject& owner, AttackData& to);
void copyTargetAttributes(const GeneralGameObject& target, AttackData& to);
// The same as the owner's with its critical defences and without its threat: for a step of a spell.
void copyActionAttributes(const GeneralGameObject& owner, AttackData& to);
void copyAttackStrength(const AttackData& from, AttackData& to);  // what an owner brings, from a step of a spell

// The worth of a set of attributes, as the screens show it.
uint32_t getFightingCapacity(const AttributeMap& attributes);
const AttributeTemplate* getAttrTmplIdByTypeName(const std::string& typeName);

}  // namespace qd
