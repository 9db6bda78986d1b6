// Effects that change attributes for as long as they last.
#include "Classes/Template/AttributeTemplate.h"
#include "rules/effect_rules.h"
#include "rules/registration.h"
#include "world/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

// Every entry that names an attribute the fighter has.
template <class Each>
void forEachAttribute(const AttributeMap& values, const GeneralGameObject& fighter, float times, Each each) {
    // Each id leads to a template, whose typeName finds the fighter's own value. An id without a
    // template, or an attribute the fighter lacks, is passed over silently. Both numbers are
    // scaled before the callback sees them: a pair of 3 and 5 with times 2 arrives as 6 and 10.
    for (const auto& [id, value] : values) {
        const auto* attribute = getTemplate<AttributeTemplate>(id);
        if (BaseValue* cell = attribute ? fighter.get(attribute->typeName.c_str()) : nullptr)
            each(*attribute, cell, value.first * times, value.second * times);
    }
}

// Only these two kinds have the base parts that addToAttribute changes here; ranges, counters and
// flags are handled apart.
bool isNumber(BaseValue* cell) { return attributeAs<NumericAttrValue>(cell) || attributeAs<RoundAttrValue>(cell); }

// Both answer how much fighting power they have added.
float setAttributeAndGetEffectPower(const AttributeMap& values, const GeneralGameObject& fighter, float times) {
    float power = 0;
    forEachAttribute(values, fighter, times, [&](const auto& attribute, BaseValue* cell, float first, float second) {
        auto* range = attributeAs<RandomRangeAttrValue>(cell);
        // Only a range uses both numbers; the other kinds take the first.
        if (range) range->addBaseValue({first, second});
        if (isNumber(cell)) addToAttribute(cell, AttributePart::BaseDelta, first);
        // A counter is overwritten with the new sum, cut to a whole number: 4 plus 2.7 gives 6.
        if (auto* counter = attributeAs<IntAttrValue>(cell)) counter->setValue(int(counter->value() + first));
        if (attributeAs<BoolAttrValue>(cell)) return setAttributeFlag(cell, first != 0);  // worth nothing
        // A range counts with its middle: 10 to 20 at a coefficient of 2 adds 30. The other kinds
        // count with the first number.
        power += attribute.powerCoefficient * (range ? (first + second) / 2 : first);
    });
    return power;
}

float setAttributePercentAndGetEffectPower(const AttributeMap& values, const GeneralGameObject& fighter, float times) {
    float power = 0;
    forEachAttribute(values, fighter, times, [&](const auto& attribute, BaseValue* cell, float share, float) {
        // A share makes sense for plain numbers only, so the other kinds are neither changed nor
        // counted as power.
        if (!isNumber(cell)) return;
        addToAttribute(cell, AttributePart::BasePer, share);
        // The power comes from the share itself, not from the amount it yields on this fighter: a
        // share of 0.1 at three stacks counts as 0.3 times the coefficient.
        power += attribute.powerCoefficient * share;
    });
    return power;
}

const AttributeMap& groupOf(const GameEffect& effect) {
    // Stands in for a group that the tables don't know, so callers change nothing. It is static
    // because the function returns a reference.
    static const AttributeMap nothing;
    const auto* group = getTemplate<AttrGroupDictTemplate>(whole(effect, "attrGroupId"));
    return group ? group->getAttrList(whole(effect, "attrItemId", 1)) : nothing;
}

}  // namespace

void addAttributeGroup(const GameEffect& effect, const GeneralGameObject& host, int times) {
    // The power gained is not used here. The caller decides what times means: stacks in one logic,
    // counted beats in another.
    setAttributeAndGetEffectPower(groupOf(effect), host, times);
}

namespace {

// A group of attributes from the data, once for each stack.
struct AttrEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, effect->getStackNum());
    }
};

// The same as a share of what the fighter has.
struct AttrPercentEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        setAttributePercentAndGetEffectPower(groupOf(*effect), *host, effect->getStackNum());
    }
};

// Grows by one step on each beat.
struct ContinueAttrEffectLogic : EffectLogic {
    // Adds the new step at once and counts it in effectCount, so that updateTarget can later put
    // all steps back in one go. With one stack and a group value of 5, three beats add 15, and
    // updateTarget then also gives 3 times 5.
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, effect->getStackNum());
        effect->setVariable("effectCount", whole(*effect, "effectCount") + 1);
    }
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, whole(*effect, "effectCount"));
    }
    // Without this the next run of the same effect object would begin with the old count.
    void onFinished(GeneralGameObject*, GameEffect* effect) const override { effect->removeVariable("effectCount"); }
};

// Grows while a partner fights, and falls back after its critical hit.
struct ContinueConditionAttrEffectLogic : ContinueAttrEffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* partner = dynamic_cast<GamePartner*>(host);
        // Hosts that are not partners never grow, and a partner with nobody on its hatred list
        // neither gains nor loses steps. A critical hit noted meanwhile stays noted, as the flag
        // is cleared only further down.
        if (!partner || partner->isEmptyHatredList()) return;
        if (!partner->criticalHit) return ContinueAttrEffectLogic::heartbeat(host, effect);
        // The count has to go before the attributes are calculated, or updateTarget would find the
        // old steps and add them again. The flag is cleared last, so one critical hit causes one
        // fall, and this beat adds no step.
        effect->removeVariable("effectCount");
        partner->calcEffectAttributes();
        partner->criticalHit = false;
    }
};

// Values that equipment hands over with the effect.
struct AttrGroupEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->attributes) setAttributeAndGetEffectPower(*effect->attributes, *host, effect->getStackNum());
    }
    // Lets go of the equipment's values; from then on updateTarget does nothing until new ones are
    // set.
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { effect->attributes = nullptr; }
};

struct ChipEffectLogic : AttrGroupEffectLogic {};

// Numbers and ranges only, and once however it is stacked.
struct CollectEffectLogic : AttrGroupEffectLogic {
    // Passes 1 instead of the stack number: a value of 5 at three stacks adds 5 here, but 15 in
    // AttrGroupEffectLogic. Counters and flags are left untouched.
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (!effect->attributes) return;
        forEachAttribute(*effect->attributes, *host, 1, [](const auto&, BaseValue* cell, float first, float second) {
            if (auto* range = attributeAs<RandomRangeAttrValue>(cell)) range->addBaseValue({first, second});
            if (isNumber(cell)) addToAttribute(cell, AttributePart::BaseDelta, first);
        });
    }
};

// Like PartnerEffectLogic below, it behaves just as its base does, but is registered under a name
// of its own.
struct EquipEffectLogic : CollectEffectLogic {};
struct PartnerEffectLogic : CollectEffectLogic {};

}  // namespace

// The logics sit in an unnamed namespace, so other code can reach them only through the names
// given here. A new one in this file needs its own line.
void registerAttributeEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<AttrEffectLogic>("AttrEffectLogic");
    effects.add<AttrPercentEffectLogic>("AttrPercentEffectLogic");
    effects.add<ContinueAttrEffectLogic>("ContinueAttrEffectLogic");
    effects.add<ContinueConditionAttrEffectLogic>("ContinueConditionAttrEffectLogic");
    effects.add<AttrGroupEffectLogic>("AttrGroupEffectLogic");
    effects.add<ChipEffectLogic>("ChipEffectLogic");
    effects.add<CollectEffectLogic>("CollectEffectLogic");
    effects.add<EquipEffectLogic>("EquipEffectLogic");
    effects.add<PartnerEffectLogic>("PartnerEffectLogic");
}

}  // namespace qd
