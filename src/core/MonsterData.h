#pragma once
#include "core/AttributeRecord.h"

namespace qd {

// The attributes of a monster, bosses included.
struct MonsterData : PooledRecord<MonsterData> {
    Flag movable{this, "movable", true};
    Flag attackMovable{this, "attackMovable"};
    Flag turnable{this, "turnable", true};
    Flag actable{this, "actable", true};
    Flag breakable{this, "breakable", true};
    Flag damageImmune{this, "damageImmune"};
    Flag stun{this, "stun"};
    Flag sleep{this, "sleep"};
    Flag fear{this, "fear"};
    Flag invincible{this, "invincible"};
    Flag stunImmune{this, "stunImmune"};
    Flag sleepImmune{this, "sleepImmune"};
    Flag fearImmune{this, "fearImmune"};
    Flag controlImmune{this, "controlImmune"};
    Numeric hatredScale{this, "hatredScale", 1};
    Numeric injuredDamagePercent{this, "injuredDamagePercent"};
    Numeric criticalRatio{this, "criticalRatio"};
    Numeric antiCriticalRatio{this, "antiCriticalRatio"};
    Numeric criticalDamagePercent{this, "criticalDamagePercent", 1.5f};
    Numeric antiCriticalDamagePercent{this, "antiCriticalDamagePercent", 1.5f};
    Numeric speed{this, "speed", 1};
    Rounded hpMax{this, "hpMax", 100};
    Numeric sunderAmor{this, "sunderAmor"};
    Numeric sunderPhysicalResist{this, "sunderPhysicalResist"};
    Numeric sunderFireResist{this, "sunderFireResist"};
    Numeric sunderColdResist{this, "sunderColdResist"};
    Numeric sunderLightingResist{this, "sunderLightingResist"};
    Numeric sunderAcidResist{this, "sunderAcidResist"};
    Numeric effectHpPercent{this, "effectHpPercent"};
    Numeric treatmentEffectPercent{this, "treatmentEffectPercent"};
    Numeric beTreatmentEffectPercent{this, "beTreatmentEffectPercent"};
    Numeric physicalDamageBeAddPercent{this, "physicalDamageBeAddPercent"};
    Numeric fireDamageBeAddPercent{this, "fireDamageBeAddPercent"};
    Numeric coldDamageBeAddPercent{this, "coldDamageBeAddPercent"};
    Numeric lightingDamageBeAddPercent{this, "lightingDamageBeAddPercent"};
    Numeric acidDamageBeAddPercent{this, "acidDamageBeAddPercent"};
    Numeric hpRecoverAuto{this, "hpRecoverAuto"};
    Range damage{this, "damage"};
    Numeric damageAddPercent{this, "damageAddPercent"};
    Numeric armor{this, "armor"};
    Numeric blockRatio{this, "blockRatio"};
    Range block{this, "block"};
    Numeric dodgeRatio{this, "dodgeRatio"};
    Numeric physicalResist{this, "physicalResist"};
    Numeric fireResist{this, "fireResist"};
    Numeric coldResist{this, "coldResist"};
    Numeric lightingResist{this, "lightingResist"};
    Numeric acidResist{this, "acidResist"};
    Numeric speedPercent{this, "speedPercent"};
    Numeric physicalResistPercent{this, "physicalResistPercent"};
    Numeric fireResistPercent{this, "fireResistPercent"};
    Numeric coldResistPercent{this, "coldResistPercent"};
    Numeric lightingResistPercent{this, "lightingResistPercent"};
    Numeric acidResistPercent{this, "acidResistPercent"};
};

inline MonsterData* CreateMonsterData() { return MonsterData::create(); }
inline void DestroyMonsterData(MonsterData* record) { MonsterData::destroy(record); }
inline DataPool<MonsterData>* GetMonsterDataPool() { return DataPool<MonsterData>::getInstance(); }
inline MonsterData* AcquireMonsterData() { return GetMonsterDataPool()->acquire(); }
inline void ReleaseMonsterData(MonsterData* record) { GetMonsterDataPool()->release(record); }
inline AttributeAccessor<MonsterData>* GetMonsterDataAccessor() {
    return AttributeAccessor<MonsterData>::getInstance();
}

}  // namespace qd
