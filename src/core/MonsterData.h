/*
 * Adds two flags and five numbers to the attributes of FighterData, with plain functions to
 * create, pool and access such records.
 */
#pragma once
#include "core/FighterData.h"

namespace qd {

// The attributes of a monster, bosses included.
struct MonsterData : PooledRecord<MonsterData, FighterData> {
    // Each member is built with the record and its own name, in the order written and after the
    // base record, so the base is complete when this is passed on.
    Flag attackMovable{this, "attackMovable"};
    Flag controlImmune{this, "controlImmune"};
    Numeric physicalDamageBeAddPercent{this, "physicalDamageBeAddPercent"};
    Numeric fireDamageBeAddPercent{this, "fireDamageBeAddPercent"};
    Numeric coldDamageBeAddPercent{this, "coldDamageBeAddPercent"};
    Numeric lightingDamageBeAddPercent{this, "lightingDamageBeAddPercent"};
    Numeric acidDamageBeAddPercent{this, "acidDamageBeAddPercent"};
};

inline MonsterData* CreateMonsterData() { return MonsterData::create(); }
inline void DestroyMonsterData(MonsterData* record) { MonsterData::destroy(record); }
inline DataPool<MonsterData>* GetMonsterDataPool() { return DataPool<MonsterData>::getInstance(); }
// A record taken here goes back through ReleaseMonsterData(), one from CreateMonsterData() through
// DestroyMonsterData().
inline MonsterData* AcquireMonsterData() { return GetMonsterDataPool()->acquire(); }
inline void ReleaseMonsterData(MonsterData* record) { GetMonsterDataPool()->release(record); }
inline AttributeAccessor<MonsterData>* GetMonsterDataAccessor() {
    return AttributeAccessor<MonsterData>::getInstance();
}

}  // namespace qd
