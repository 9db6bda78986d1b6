/*
 * Builds a partner's record on TeamData with three flags and five numbers of its own, and plain
 * functions to create, pool and access it.
 */
#pragma once
#include "core/FighterData.h"

namespace qd {

// The attributes of a partner.
struct PartnerData : PooledRecord<PartnerData, TeamData> {
    // The one flag here that is given a starting value, true; the others take the default of Flag.
    Flag assistable{this, "assistable", true};
    Flag frozen{this, "frozen"};
    // This flag and the five numbers below bear the same names in MonsterData but are declared
    // separately, so a change here doesn't reach monsters.
    Flag controlImmune{this, "controlImmune"};
    Numeric physicalDamageBeAddPercent{this, "physicalDamageBeAddPercent"};
    Numeric fireDamageBeAddPercent{this, "fireDamageBeAddPercent"};
    Numeric coldDamageBeAddPercent{this, "coldDamageBeAddPercent"};
    Numeric lightingDamageBeAddPercent{this, "lightingDamageBeAddPercent"};
    Numeric acidDamageBeAddPercent{this, "acidDamageBeAddPercent"};
};

inline PartnerData* CreatePartnerData() { return PartnerData::create(); }
inline void DestroyPartnerData(PartnerData* record) { PartnerData::destroy(record); }
inline DataPool<PartnerData>* GetPartnerDataPool() { return DataPool<PartnerData>::getInstance(); }
// Pairs with ReleasePartnerData(), as CreatePartnerData() does with DestroyPartnerData().
inline PartnerData* AcquirePartnerData() { return GetPartnerDataPool()->acquire(); }
inline void ReleasePartnerData(PartnerData* record) { GetPartnerDataPool()->release(record); }
inline AttributeAccessor<PartnerData>* GetPartnerDataAccessor() {
    return AttributeAccessor<PartnerData>::getInstance();
}

}  // namespace qd
