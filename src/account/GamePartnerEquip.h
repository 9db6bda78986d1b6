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

    const ClothesTemplate* getTemplate() const { return template_; }
    uint32_t getTmplId() const;
    uint8_t getPosition() const;
    int getLevel() const { return int(level_); }
    int getRank() const { return int(rank_); }
    int getLevelMax() const;

    // An UpgradeCheck.
    int canUpLevel() const;
    int canUpRank() const;
    bool canOperation() const;
    // The server has agreed.
    void upLevel();
    void upRank();

    const AttributeMap& getAttrData() const { return attributes_; }
    void getEquipAttrList(AttributeMap& out) const { out.insert(attributes_.begin(), attributes_.end()); }

    void onClean() override { partner_ = nullptr; }
    const char* getObjectTypeString() const override { return "GamePartnerEquip"; }

    bool isNew = false;

 private:
    GamePartnerEquip(Id id, const ClothesTemplate* tmpl, uint32_t rank, uint32_t level, GamePartner* partner);
    GameAccount* getAccount() const;
    void grow(uint32_t& grade, uint64_t price, bool isRank);
    void updateAttrData();

    const ClothesTemplate* template_;
    Weak<GamePartner> partner_;
    uint32_t level_, rank_;
    AttributeMap attributes_;
};

}  // namespace qd
