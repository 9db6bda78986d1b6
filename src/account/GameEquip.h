#pragma once

#include "account/GameItem.h"
#include "core/attribute_map.h"
#include "proto/records.h"

namespace qd {

struct ChipGroupEffectTemplate;
struct EquipTemplate;

// A chip: an item with rolled attributes that counts in the groups it is put into.
class GameEquip : public GameItem {
 public:
    // Null without both records, or for 0 pieces.
    static Ref<GameEquip> create(Id id, GameAccount* account, uint32_t tmplId, int stack, bool isNew);

    uint8_t getEquipPosition() const;
    uint32_t getBaseAttrId() const;
    uint32_t getGroupEffectTmplId() const;
    std::string getName() const override;
    bool isSalable(int count) const override;

    // The chip groups it is in.
    void euqip(uint8_t group) { groups.push_back(group); }
    void discharge(uint8_t group);
    bool getIsEquip(uint8_t group) const;
    bool isInAnyGroup() const { return !groups.empty(); }

    // Attributes: one of its kind, the main ones and the extra ones.
    void setAttributes(const ItemTmp& record);
    void setBaseAttr(const AttributeLists& lists);
    void setMainAttr(const AttributeLists& lists);  // keeps those it has
    void setExtraAttr(const AttributeLists& lists);
    std::pair<float, float> getBaseAttrValue() const { return base; }
    std::pair<float, float> getAttrValue(uint16_t attrId) const;
    std::pair<float, float> getAttrValue(const std::string& typeName) const;
    const AttributeMap& getMainAttrs() const { return main; }
    const AttributeMap& getExtraAttrs() const { return extra; }
    void getEquipAttrList(AttributeMap& out) const;  // leaves what is there

    // Writing it anew, and what taking it apart gives.
    uint32_t getRecastGold() const;
    uint32_t getRecastCode() const;
    uint32_t getResolveCode() const;

    // What a chip of a template may turn out to be.
    static const ChipGroupEffectTemplate* getChipGroupEffectTemplate(uint32_t tmplId);
    static AttributeMap getBaseAttrTemplate(uint32_t tmplId);
    static AttributeMap getMainAttrTemplate(uint32_t tmplId);
    static std::pair<int, int> getRandomAttrCount(uint32_t tmplId);

    uint32_t mainAttrsRandTplId = 0;

    // --- Kept for other callers ---
    int isCanRecast() const;  // 0 yes; 1 gold, 10 code short; 11 too plain

 private:
    GameEquip(Id id, GameAccount* account, const ItemTemplate* item, const EquipTemplate* equip, const ItemLogic* logic,
              int stack, bool isNew);

    const EquipTemplate* equip;
    std::pair<float, float> base;
    AttributeMap main, extra;
    std::vector<uint8_t> groups;
};

}  // namespace qd
