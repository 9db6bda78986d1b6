#pragma once

#include "core/GameObject.h"
#include "core/attribute_map.h"

namespace qd {

class GameAccount;
class GamePartner;
struct PartnerWeaponTemplate;

// The weapon that a partner carries. It grows by level, rank and star; each rank brings features with more attributes.
class GamePartnerWeapon : public GameObject {
 public:
    // Null without a partner or the record.
    static Ref<GamePartnerWeapon> create(Id id, uint32_t tmplId, uint32_t rank, uint32_t level, uint32_t star,
                                         GamePartner* partner);

    const PartnerWeaponTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    int getDamageType() const;
    int getLevel() const { return int(level); }
    int getRank() const { return int(rank); }
    int getStar() const { return int(star); }
    int getLevelMax() const;
    int getRankMax() const;
    int getStarMax() const;
    float getMinDamage() const;
    float getMaxDamage() const;
    uint64_t getStarConsumeGold() const;
    int getStarConsumeItemCount() const;

    // An UpgradeCheck.
    int canUpLevel() const;
    int canUpRank() const;
    int canUpStar() const;
    bool canOperation() const;
    // The server has agreed.
    void upLevel();
    void upRank();
    void upStar();

    const AttributeMap& getAttrData() const { return attributes; }

    void onClean() override;
    const char* getObjectTypeString() const override { return "GamePartnerWeapon"; }

    // --- Kept for other callers ---
    void getWeaponAttriList(AttributeMap& out) const { out.insert(attributes.begin(), attributes.end()); }

 private:
    GamePartnerWeapon(Id id, const PartnerWeaponTemplate* tmpl, uint32_t rank, uint32_t level, uint32_t star,
                      GamePartner* partner);
    GameAccount* getAccount() const;
    AttributeMap grow(uint32_t& grade, uint64_t price);  // answers the attributes before
    void announceChange();
    void updateAttrData();

    const PartnerWeaponTemplate* tmpl;
    Weak<GamePartner> partner;
    uint32_t level, rank, star;
    AttributeMap attributes;
};

}  // namespace qd
