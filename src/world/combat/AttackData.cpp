/*
 * Fills the record of one hit with the attributes of its owner, its target or a step of a spell,
 * and weighs attributes for display. Each copy function picks sets of names, and SharedAttributes
 * matches them to positions once for each kind of source, then copies by position. The sets are
 * static, so these plans last between calls and are shared by the functions that use the same set.
 * Levels are set separately, from getLevel.
 */
#include "world/combat/AttackData.h"

#include <cstring>
#include <initializer_list>
#include <unordered_map>
#include <utility>
#include <vector>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

namespace {

// A set of attributes that fighters and attacks both have. Where they stand is looked up once
// for each kind of fighter.
class SharedAttributes {
 public:
    // Only the pointers are kept, so the names must outlive the set, as string literals do.
    SharedAttributes(std::initializer_list<const char*> names) : names(names) {}

    void copy(const GeneralGameObject& from, AttackData& to) {
        // A fighter without a record leaves the target as it was.
        if (const auto* record = from.getRecord()) copy(*record, GameObject::extractType(from.getId()), to);
    }
    // Attack records have no id to take a kind from, so their plan is stored under Action.
    void copy(const AttackData& from, AttackData& to) { copy(from, ObjectKind::Action, to); }

 private:
    using Plan = std::vector<std::pair<int, int>>;

    // The first record of a kind makes the plan for all later ones, so records of one kind must
    // keep their attributes in the same order.
    void copy(const AttributeRecord& from, uint8_t kind, AttackData& to) {
        auto [plan, isNew] = plans.try_emplace(kind);
        if (isNew) plan->second = makePlan(from, to);
        for (const auto& [source, destination] : plan->second)
            copyAttribute(to.attributes()[destination].cell, from.attributes()[source].cell);
    }

    // Each name must exist in AttackData, as its index is used directly. An attribute the source
    // lacks, or holds in another kind of cell, is left out of the plan.
    Plan makePlan(const AttributeRecord& from, const AttackData& to) const {
        Plan plan;
        for (const char* name : names) {
            const int destination = GetAttackDataAccessor()->indexOf(name);
            for (int source = 0; source < static_cast<int>(from.attributes().size()); ++source) {
                const auto& entry = from.attributes()[source];
                if (std::strcmp(entry.name, name) == 0 && entry.cell->kind == to.attributes()[destination].cell->kind)
                    plan.emplace_back(source, destination);
            }
        }
        return plan;
    }

    std::vector<const char*> names;
    std::unordered_map<uint8_t, Plan> plans;
};

SharedAttributes& offence() {
    static SharedAttributes one{"damage",
                                "damageAddPercent",
                                "physicalDamageAddPercent",
                                "fireDamageAddPercent",
                                "coldDamageAddPercent",
                                "lightingDamageAddPercent",
                                "acidDamageAddPercent",
                                "mainAttrDamageAddPercent",
                                "criticalRatio",
                                "criticalDamagePercent",
                                "sunderAmor",
                                "sunderPhysicalResist",
                                "sunderFireResist",
                                "sunderColdResist",
                                "sunderLightingResist",
                                "sunderAcidResist"};
    return one;
}

SharedAttributes& defence() {
    static SharedAttributes one{"antiCriticalRatio",
                                "antiCriticalDamagePercent",
                                "physicalResist",
                                "fireResist",
                                "coldResist",
                                "lightingResist",
                                "acidResist",
                                "armor",
                                "injuredDamagePercent",
                                "dodgeRatio",
                                "blockRatio",
                                "block",
                                "damageImmune",
                                "physicalResistPercent",
                                "fireResistPercent",
                                "coldResistPercent",
                                "lightingResistPercent",
                                "acidResistPercent",
                                "physicalDamageBeAddPercent",
                                "fireDamageBeAddPercent",
                                "coldDamageBeAddPercent",
                                "lightingDamageBeAddPercent",
                                "acidDamageBeAddPercent"};
    return one;
}

// A range counts by its mean and a single number by its first value; other types are worth 0.
// Percentages are stored as fractions, so 0.05 at a baseWorth of 20 gives 0.05 * 20 * 100 = 100.
float worthOf(const AttributeTemplate& attribute, float first, float second) {
    float amount = 0;
    if (attribute.effectAttrType == "RandomRangeAttrValue") {
        amount = (first + second) * 0.5f;
    } else if (attribute.effectAttrType == "IntAttrValue" || attribute.effectAttrType == "NumericAttrValue" ||
               attribute.effectAttrType == "RoundAttrValue") {
        amount = first;
    }
    const float worth = amount * attribute.baseWorth;
    return attribute.isPercent ? worth * 100 : worth;
}

}  // namespace

void copyOwnerAttributes(const GeneralGameObject& owner, AttackData& to) {
    // Threat is a set of its own because steps of a spell take the same offence without it.
    static SharedAttributes threat{"hatredScale"};
    offence().copy(owner, to);
    threat.copy(owner, to);
    to.ownerLevel->setValue(owner.getLevel());
}

void copyTargetAttributes(const GeneralGameObject& target, AttackData& to) {
    defence().copy(target, to);
    to.targetLevel->setValue(target.getLevel());
}

void copyActionAttributes(const GeneralGameObject& owner, AttackData& to) {
    // These two also stand in the defence set, but here they come from the owner and not from a
    // target.
    static SharedAttributes critical{"antiCriticalDamagePercent", "antiCriticalRatio"};
    offence().copy(owner, to);
    critical.copy(owner, to);
    to.ownerLevel->setValue(owner.getLevel());
}

// The owner's level and threat are not carried over; the receiving record keeps its own.
void copyAttackStrength(const AttackData& from, AttackData& to) { offence().copy(from, to); }

uint32_t getFightingCapacity(const AttributeMap& attributes) {
    float sum = 0;
    // Ids without a template add nothing.
    for (const auto& [id, value] : attributes)
        if (const auto* attribute = getTemplate<AttributeTemplate>(id))
            sum += worthOf(*attribute, value.first, value.second);
    const float capacity = sum / 50;
    // The fraction is dropped and the result is at least 1: a sum of 1240 gives 24, and an empty
    // or negative one gives 1.
    return capacity > 1 ? static_cast<uint32_t>(capacity) : 1;
}

// Goes through the templates one by one, so the cost grows with their number. The result belongs
// to the manager and is null for an unknown name.
const AttributeTemplate* getAttrTmplIdByTypeName(const std::string& typeName) {
    for (const auto& [id, attribute] : *TemplateManager<AttributeTemplate>::getInstance())
        if (attribute->typeName == typeName) return attribute.get();
    return nullptr;
}

}  // namespace qd
