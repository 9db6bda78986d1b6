#pragma once

#include "core/GameObject.h"
#include "core/attribute_map.h"

namespace qd {

class GameAccount;
class GamePartner;
struct ClothesTemplate;

// A piece of a partner's equipment.
class GamePartnerEquip : public GameObject {
 public:
    // Null without a partner or the record.
    static Ref<GamePartnerEquip> create(Id id, uint32_t tmplId, uint32_t rank, uint32_t level, GamePartner* partner);

    const ClothesTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    uint8_t getPosition() const;
    int getLevel() const { return int(level); }
    int getRank() const { return int(rank); }
    int getLevelMax() const;

    // An UpgradeCheck.
    int canUpLevel() const;
    int canUpRank() const;
    bool canOperation() const;
    // The server has agreed.
    void upLevel();
    void upRank();

    const AttributeMap& getAttrData() const { return attributes; }
    void getEquipAttrList(AttributeMap& out) const { out.insert(attributes.begin(), attributes.end()); }

    void onClean() override { partner = nullptr; }
    const char* getObjectTypeString() const override { return "GamePartnerEquip"; }

    bool isNew = false;

 private:
    GamePartnerEquip(Id id, const ClothesTemplate* tmpl, uint32_t rank, uint32_t level, GamePartner* partner);
    GameAccount* getAccount() const;
    void grow(uint32_t& grade, uint64_t price, bool isRank);
    void updateAttrData();

    const ClothesTemplate* tmpl;
    Weak<GamePartner> partner;
    uint32_t level, rank;
    AttributeMap attributes;
};

}  // namespace qd
