// Effects that change attributes for as long as they last.
#include "Classes/Template/AttributeTemplate.h"
#include "rules/effect_rules.h"
#include "rules/registration.h"
#include "world/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

enum class Reach { numbers, everything };  // numbers leaves out counters and flags

void addToFighter(const AttributeMap& values, const GeneralGameObject& fighter, float times, Reach reach) {
    for (const auto& [id, value] : values) {
        const auto* attribute = getTemplate<AttributeTemplate>(id);
        BaseValue* cell = attribute ? fighter.get(attribute->typeName.c_str()) : nullptr;
        const auto [first, second] = value;
        if (auto* range = attributeAs<RandomRangeAttrValue>(cell)) {
            range->addBaseValue({first * times, second * times});
        } else if (auto* counter = attributeAs<IntAttrValue>(cell)) {
            if (reach == Reach::everything) counter->setValue(static_cast<int>(counter->value() + first * times));
        } else if (attributeAs<BoolAttrValue>(cell)) {
            if (reach == Reach::everything) setAttributeFlag(cell, first != 0);
        } else {
            addToAttribute(cell, AttributePart::BaseDelta, first * times);
        }
    }
}

const AttributeMap& groupOf(const GameEffect& effect) {
    static const AttributeMap nothing;
    const auto* group = getTemplate<AttrGroupDictTemplate>(whole(effect, "attrGroupId"));
    return group ? group->getAttrList(whole(effect, "attrItemId", 1)) : nothing;
}

}  // namespace

void addAttributeGroup(const GameEffect& effect, const GeneralGameObject& host, int times) {
    addToFighter(groupOf(effect), host, times, Reach::everything);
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
        for (const auto& [id, value] : groupOf(*effect)) {
            const auto* attribute = getTemplate<AttributeTemplate>(id);
            BaseValue* cell = attribute ? host->get(attribute->typeName.c_str()) : nullptr;
            if (attributeAs<NumericAttrValue>(cell) || attributeAs<RoundAttrValue>(cell))
                addToAttribute(cell, AttributePart::BasePer, value.first * effect->getStackNum());
        }
    }
};

// Grows by one step on each beat.
struct ContinueAttrEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, effect->getStackNum());
        effect->setVariable("effectCount", whole(*effect, "effectCount") + 1);
    }
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, whole(*effect, "effectCount"));
    }
    void onFinished(GeneralGameObject*, GameEffect* effect) const override { effect->removeVariable("effectCount"); }
};

// Grows while a partner fights, and falls back after its critical hit.
struct ContinueConditionAttrEffectLogic : ContinueAttrEffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* partner = dynamic_cast<GamePartner*>(host);
        if (!partner || partner->isEmptyHatredList()) return;
        if (!partner->criticalHit) return ContinueAttrEffectLogic::heartbeat(host, effect);
        effect->removeVariable("effectCount");
        partner->calcEffectAttributes();
        partner->criticalHit = false;
    }
};

// Values that equipment hands over with the effect.
struct AttrGroupEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->attributes) addToFighter(*effect->attributes, *host, effect->getStackNum(), Reach::everything);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { effect->attributes = nullptr; }
};

struct CollectEffectLogic : AttrGroupEffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->attributes) addToFighter(*effect->attributes, *host, 1, Reach::numbers);
    }
};

}  // namespace

void registerAttributeEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<AttrEffectLogic>("AttrEffectLogic");
    effects.add<AttrPercentEffectLogic>("AttrPercentEffectLogic");
    effects.add<ContinueAttrEffectLogic>("ContinueAttrEffectLogic");
    effects.add<ContinueConditionAttrEffectLogic>("ContinueConditionAttrEffectLogic");
    effects.add<AttrGroupEffectLogic>("AttrGroupEffectLogic");
    effects.add<AttrGroupEffectLogic>("ChipEffectLogic");
    effects.add<CollectEffectLogic>("CollectEffectLogic");
    effects.add<CollectEffectLogic>("EquipEffectLogic");
    effects.add<CollectEffectLogic>("PartnerEffectLogic");
}

}  // namespace qd
