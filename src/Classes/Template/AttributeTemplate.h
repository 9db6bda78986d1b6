#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "core/attribute_map.h"

namespace qd {

// What one attribute of a fighter is called, how it is shown and what it is worth.
struct AttributeTemplate {
    unsigned tmplId = 0;
    float baseWorth = 0;  // fighting power of one unit
    uint8_t group = 0;
    bool isPercent = false;
    bool isNeedCoefficient = false;  // without effect
    float powerCoefficient = 1;
    // IntAttrValue, NumericAttrValue, RoundAttrValue, RandomRangeAttrValue or BoolAttrValue
    std::string effectAttrType;
    std::string name;
    std::string typeName;  // its name in the fighters' attribute records
    std::string showType;
    std::string description;
    std::string icon;
    std::string collectIcon;
    std::string mainAttrDesc;
    std::string noMainAttrDesc;
};

// What pages write of a whole number: a sum of fractions may lie a hair below it.
int wholePart(double value);
// By how much the written numbers change, so that a gain is as large as the page has promised.
AttributeChanges writtenChanges(AttributeMap before, AttributeMap after);

// Bundles of attributes by a small key, such as a level.
struct AttrGroupDictTemplate {
    unsigned tmplId = 0;

    AttrGroupDictTemplate() = default;
    AttrGroupDictTemplate(unsigned count, unsigned largestKey);

    bool addAttrList(uint16_t key, AttributeMap group);   // false when the key is taken or out of range
    const AttributeMap& getAttrList(uint16_t key) const;  // empty when there is none

 private:
    // Dictionaries without large gaps hold the keys from 1 to the largest; the others any key.
    unsigned lastKey = 0;
    bool anyKey = false;
    std::map<uint16_t, AttributeMap> groups;
};

// How creatures change for a hero who has less power than a stage expects.
struct FightSuppressTemplate {
    unsigned tmplId = 0;
    float base = 100;           // of the power whose exponent counts the steps
    float fightBaseOffset = 0;  // fighting power of one step
    float minCorrectRatio = 0;
    float maxCorrectRatio = 0;
    std::vector<unsigned> attributeGroup;  // of the creatures
};

}  // namespace qd

void LoadAllAttributeTemplates();
void LoadAllAttrGroupDictTemplates();
void loadAllFightSuppressTemplate();
