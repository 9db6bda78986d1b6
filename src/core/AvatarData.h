/*
 * Defines the hero's attribute record, 20 cells on top of the 86 it inherits through TeamData,
 * with shorthands for creating, pooling and looking up. Acquire and Release borrow a record from
 * the calling thread's pool and give it back, while Create and Destroy bypass the pool. The
 * accessor turns a name into a position in the record, and defaults are copied position by
 * position.
 */
#pragma once
#include "core/FighterData.h"

namespace qd {

// The attributes of the player's hero.
struct AvatarData : PooledRecord<AvatarData, TeamData> {
    Flag controlImmune{this, "controlImmune"};
    Numeric bodyEffect{this, "bodyEffect"};
    Numeric physicalDamageBeAddPercent{this, "physicalDamageBeAddPercent"};
    Numeric fireDamageBeAddPercent{this, "fireDamageBeAddPercent"};
    Numeric coldDamageBeAddPercent{this, "coldDamageBeAddPercent"};
    Numeric lightingDamageBeAddPercent{this, "lightingDamageBeAddPercent"};
    Numeric acidDamageBeAddPercent{this, "acidDamageBeAddPercent"};
    Numeric reloadTimePercent{this, "reloadTimePercent", 1};
    Flag needBullet{this, "needBullet", true};
    Numeric ammunitionCapAddPercent{this, "ammunitionCapAddPercent"};
    Numeric pistolAmmunitionCapAdd{this, "pistolAmmunitionCapAdd"};
    Numeric miniSmgAmmunitionCapAdd{this, "miniSmgAmmunitionCapAdd"};
    Numeric shotGunAmmunitionCapAdd{this, "shotGunAmmunitionCapAdd"};
    Numeric assaultAmmunitionCapAdd{this, "assaultAmmunitionCapAdd"};
    Numeric sniperAmmunitionCapAdd{this, "sniperAmmunitionCapAdd"};
    Numeric twoGunsAmmunitionCapAdd{this, "twoGunsAmmunitionCapAdd"};
    Numeric arrowAmmunitionCapAdd{this, "arrowAmmunitionCapAdd"};
    Numeric machineGunAmmunitionCapAdd{this, "machineGunAmmunitionCapAdd"};
    Numeric shootSection{this, "shootSection"};
    Numeric rocketAmmunitionCapAdd{this, "rocketAmmunitionCapAdd"};
};

inline AvatarData* CreateAvatarData() { return AvatarData::create(); }
inline void DestroyAvatarData(AvatarData* record) { AvatarData::destroy(record); }
inline DataPool<AvatarData>* GetAvatarDataPool() { return DataPool<AvatarData>::getInstance(); }
// A reused record gets its defaults back through copyDefaults; a new one has them from its
// members' constructors.
inline AvatarData* AcquireAvatarData() { return GetAvatarDataPool()->acquire(); }
// Null is ignored; with 1024 records already free, this one is destroyed.
inline void ReleaseAvatarData(AvatarData* record) { GetAvatarDataPool()->release(record); }
inline AttributeAccessor<AvatarData>* GetAvatarDataAccessor() { return AttributeAccessor<AvatarData>::getInstance(); }

}  // namespace qd
