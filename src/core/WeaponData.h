/*
 * Builds a weapon's record on TeamData from integer, rounded and plain numeric attributes, with
 * functions to create, pool and access it.
 */
#pragma once
#include "core/FighterData.h"

namespace qd {

// The attributes of a weapon.
struct WeaponData : PooledRecord<WeaponData, TeamData> {
    // The members are built after the base record and in the order written, each with the record
    // and its own name.
    Int ballNumber{this, "ballNumber"};
    Int bulletRecover{this, "bulletRecover"};
    Rounded reloadTime{this, "reloadTime"};
    Int magazineCap{this, "magazineCap"};
    Rounded ammunitionCap{this, "ammunitionCap"};
    Numeric bulletSpeed{this, "bulletSpeed"};
    Numeric bulletRange{this, "bulletRange"};
    Numeric criticalMultiply{this, "criticalMultiply"};
    Int hatredDictId{this, "hatredDictId"};
};

inline WeaponData* CreateWeaponData() { return WeaponData::create(); }
inline void DestroyWeaponData(WeaponData* record) { WeaponData::destroy(record); }
inline DataPool<WeaponData>* GetWeaponDataPool() { return DataPool<WeaponData>::getInstance(); }
// Return the record through ReleaseWeaponData(); DestroyWeaponData() is the counterpart of
// CreateWeaponData().
inline WeaponData* AcquireWeaponData() { return GetWeaponDataPool()->acquire(); }
inline void ReleaseWeaponData(WeaponData* record) { GetWeaponDataPool()->release(record); }
inline AttributeAccessor<WeaponData>* GetWeaponDataAccessor() { return AttributeAccessor<WeaponData>::getInstance(); }

}  // namespace qd
