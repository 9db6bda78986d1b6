/*
 * Defines the 19 attributes of a bullet, built directly on AttributeRecord and not on FighterData,
 * with shorthands for its pool and accessor.
 */
#pragma once
#include "core/AttributeRecord.h"

namespace qd {

// The attributes of a bullet.
struct BulletData : PooledRecord<BulletData> {
    Flag movable{this, "movable", true};
    Flag turnable{this, "turnable", true};
    Flag actable{this, "actable", true};
    // Here the defaults turn against a fighter's: breakable is off, while damageImmune, invincible
    // and the three control immunities are on.
    Flag breakable{this, "breakable"};
    Flag damageImmune{this, "damageImmune", true};
    Flag stun{this, "stun"};
    Flag sleep{this, "sleep"};
    Flag fear{this, "fear"};
    Flag invincible{this, "invincible", true};
    Flag stunImmune{this, "stunImmune", true};
    Flag sleepImmune{this, "sleepImmune", true};
    Flag fearImmune{this, "fearImmune", true};
    Numeric injuredDamagePercent{this, "injuredDamagePercent"};
    Numeric criticalRatio{this, "criticalRatio"};
    Numeric antiCriticalRatio{this, "antiCriticalRatio"};
    Numeric criticalDamagePercent{this, "criticalDamagePercent", 1.5f};
    Numeric antiCriticalDamagePercent{this, "antiCriticalDamagePercent", 1.5f};
    // Index 17 here but 45 in FighterData, so an index resolved for one record type must not be
    // used with another.
    Numeric speed{this, "speed", 1};
    Rounded hpMax{this, "hpMax", 100};
};

inline BulletData* CreateBulletData() { return BulletData::create(); }
inline void DestroyBulletData(BulletData* record) { BulletData::destroy(record); }
inline DataPool<BulletData>* GetBulletDataPool() { return DataPool<BulletData>::getInstance(); }
inline BulletData* AcquireBulletData() { return GetBulletDataPool()->acquire(); }
// Each thread has its own pool, so a record released on another thread is reused there.
inline void ReleaseBulletData(BulletData* record) { GetBulletDataPool()->release(record); }
inline AttributeAccessor<BulletData>* GetBulletDataAccessor() { return AttributeAccessor<BulletData>::getInstance(); }

}  // namespace qd
