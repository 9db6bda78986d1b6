#include "Classes/Template/AttributeTemplate.h"

#include <cmath>

#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, AttributeTemplate& attribute) {
    row.FIELDS(attribute.tmplId, attribute.group, attribute.baseWorth, attribute.powerCoefficient, attribute.isPercent,
               attribute.isNeedCoefficient, attribute.effectAttrType, attribute.name, attribute.typeName,
               attribute.showType, attribute.description, attribute.icon, attribute.collectIcon, attribute.mainAttrDesc,
               attribute.noMainAttrDesc);
}

int wholePart(double value) {
    constexpr double hair = 0.001;
    return int(std::floor(value + hair));
}

AttributeChanges writtenChanges(AttributeMap before, AttributeMap after) {
    for (AttributeMap* values : {&before, &after}) {
        for (auto& [id, value] : *values) {
            const auto* attribute = getTemplate<AttributeTemplate>(id);
            if (attribute && attribute->showType == "int") value.first = float(wholePart(value.first));
        }
    }
    return calcAttrChange(before, after);
}

// A bundle without attributes is no bundle; the first value of an attribute counts.
static AttributeMap readAttributes(Row row) {
    AttributeMap attributes;
    row.each("attrs", [&](Row entry) {
        const auto id = entry.id("attrId");
        float low = NAN;
        entry.number("value1", low);
        if (!id || std::isnan(low)) return;
        float high = low;
        entry.number("value2", high);
        attributes.try_emplace(static_cast<uint16_t>(*id), low, high);
    });
    row.refersIn<AttributeTemplate>("attrs", "attrId");
    return attributes;
}

void read(Row row, AttrGroupDictTemplate& dict) {
    unsigned count = 0, largestKey = 0;
    row.each("dict", [&](Row entry) {
        ++count;
        largestKey = std::max(largestKey, static_cast<unsigned>(entry.id("key").value_or(0)));
    });
    dict = AttrGroupDictTemplate(count, largestKey);
    row.integer("tmplId", dict.tmplId);
    row.each("dict", [&](Row entry) {
        const auto key = entry.id("key");
        AttributeMap attributes = readAttributes(entry);
        if (!key || attributes.empty()) return;
        if (dict.addAttrList(static_cast<uint16_t>(*key), std::move(attributes))) return;
        DebugLog("attAttrList() failed: %u, %d", dict.tmplId, *key);
        entry.note("key", std::to_string(*key) + " is out of range or stands there twice");
    });
}

AttrGroupDictTemplate::AttrGroupDictTemplate(unsigned count, unsigned largestKey)
    : lastKey(largestKey), anyKey(largestKey > 128 && static_cast<float>(largestKey) / count > 2) {}

bool AttrGroupDictTemplate::addAttrList(uint16_t key, AttributeMap group) {
    if (!anyKey && (key == 0 || key > lastKey)) return false;
    return groups.try_emplace(key, std::move(group)).second;
}

const AttributeMap& AttrGroupDictTemplate::getAttrList(uint16_t key) const {
    static const AttributeMap none;
    const auto found = groups.find(key);
    if (found != groups.end()) return found->second;
    DebugLog("AttrGroupDictTemplate::getAttrList() failed: tmplId=%u, key = %d", tmplId, key);
    return none;
}

void read(Row row, FightSuppressTemplate& rule) {
    row.FIELDS(rule.tmplId, rule.base, rule.fightBaseOffset, rule.minCorrectRatio, rule.maxCorrectRatio);
    row.each("attributeGroup", [&](Row entry) {
        if (auto id = entry.id("attrId")) rule.attributeGroup.push_back(*id);
    });
    row.refersIn<AttributeTemplate>("attributeGroup", "attrId");
}

}  // namespace qd

void LoadAllAttributeTemplates() { qd::loadTable<qd::AttributeTemplate>("template/tpl_attribute.json"); }
void LoadAllAttrGroupDictTemplates() { qd::loadTable<qd::AttrGroupDictTemplate>("template/tpl_effectattrs.json"); }

void loadAllFightSuppressTemplate() {
    qd::loadTable<qd::FightSuppressTemplate>("template/tpl_fightSuppress.json",
                                             {qd::ErrorLog, "tpl_fightSuppress.json"});
}
