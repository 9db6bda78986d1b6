#pragma once

#include <map>
#include <unordered_map>

#include "core/GameObject.h"
#include "core/attribute_map.h"

namespace qd {

class GameAccount;
class GeneralGameObject;
struct GeneEquipData;
struct GeneLineTemplate;
struct GeneTemplate;

// What an avatar or partner grows through: a line of ranks, each with slots to be filled with items. A full rank can
// be left for the next one, whose slots are empty again.
class GameGene : public GameObject {
 public:
    using Slots = std::unordered_map<uint32_t, bool>;  // slot, whether it is filled

    // Null without an owner or the record.
    static Ref<GameGene> create(Id id, uint32_t lineTmplId, uint32_t rank, const Slots& slots,
                                GeneralGameObject* owner);

    const GeneLineTemplate* getTemplate() const { return line; }
    uint32_t getTmplId() const;
    uint32_t getRank() const { return rank; }
    uint32_t getMaxRank() const;
    void setRank(uint32_t rank);
    const GeneTemplate* getGeneTemplate(uint32_t rank = 0) const;  // 0: the present one
    const GeneEquipData* getSlot(uint32_t index) const;            // null beyond the last
    bool isFilled(uint32_t index) const { return filled.contains(index); }

    // An UpgradeCheck.
    int canEquip(uint32_t index) const;
    int canUpRank() const;
    bool canEquipAll() const;  // with what can be composed
    bool canOperation();       // announces a gene that can be completed at once
    uint64_t getUpRankConsumeGold() const;

    // The server has agreed.
    void equip(uint32_t index);
    void upRank();

    const AttributeMap& getAttributes() const { return attributes; }
    void getAttrList(AttributeMap& out) const { out.insert(attributes.begin(), attributes.end()); }
    AttributeMap getEquipAttr(uint32_t index) const;  // what a slot gives once it is filled

    void onClean() override { owner = nullptr; }
    const char* getObjectTypeString() const override { return "GameGene"; }

    // --- Kept for other callers ---
    bool canComposeEquip(uint32_t index) const;

 private:
    GameGene(Id id, const GeneLineTemplate* line, uint32_t rank, GeneralGameObject* owner);
    void addEqup(uint32_t index);
    void initEquip(const Slots& slots);
    void clearEquip() { filled.clear(); }
    void updateAttrData();
    void announceChange();
    GameAccount* getAccount() const;

    const GeneLineTemplate* line;
    Weak<GeneralGameObject> owner;
    uint32_t rank;
    AttributeMap attributes;
    std::map<uint32_t, uint32_t> filled;  // slot, item
};

}  // namespace qd
