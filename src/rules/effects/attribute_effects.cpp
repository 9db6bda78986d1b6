// Effects that change attributes for as long as they last.
#include "Classes/Template/AttributeTemplate.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/attribute_bonuses.h"
#include "rules/registration.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

const AttributeMap& groupOf(const GameEffect& effect) {
    // Static, because a reference to it is returned. An unknown group thus adds nothing and needs
    // no test by the callers.
    static const AttributeMap nothing;
    const auto* group = getTemplate<AttrGroupDictTemplate>(strictWhole(effect, "attrGroupId"));
    return group ? group->getAttrList(strictWhole(effect, "attrItemId", 1)) : nothing;
}

}  // namespace

// An effect without a levelStrength counts as 1, which leaves the values of its group as they are.
float levelStrength(const GameEffect& effect) {
    const AnyValue& strength = effect.getVariable("levelStrength");
    return strength.isNull() ? 1 : strength.getFloatValue();
}

void addAttributeGroup(const GameEffect& effect, const GeneralGameObject& host, int times) {
    // Three times at a strength of 1.5 add the group 4.5 times over.
    setAttributeAndGetEffectPower(groupOf(effect), host, float(times) * levelStrength(effect));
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
        // Only the stacks multiply the share; levelStrength plays no part here.
        setAttributePercentAndGetEffectPower(groupOf(*effect), *host, effect->getStackNum());
    }
};

// Grows by one step on each beat.
struct ContinueAttrEffectLogic : EffectLogic {
    // Adds the new step straight away and counts it, so that updateTarget can later put on all the
    // steps together. With one stack, three beats have added three steps, and a count of 3 gives
    // the same again.
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, effect->getStackNum());
        effect->setVariable("effectCount", strictWhole(*effect, "effectCount") + 1);
    }
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, strictWhole(*effect, "effectCount"));
    }
    // Without this a later start of the same effect would go on from the old count.
    void onFinished(GeneralGameObject*, GameEffect* effect) const override { effect->removeVariable("effectCount"); }
};

// Grows while a partner fights, and falls back after its critical hit.
struct ContinueConditionAttrEffectLogic : ContinueAttrEffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* partner = dynamic_cast<GamePartner*>(host);
        // Hosts that are not partners, and partners without anyone on their hatred list, neither
        // grow nor fall back.
        if (!partner || partner->isEmptyHatredList()) return;
        if (!partner->criticalHit) return ContinueAttrEffectLogic::heartbeat(host, effect);
        // The count must go before the attributes are calculated again, or the old steps would be
        // put back on. Clearing criticalHit last lets growth resume with the next beat.
        effect->removeVariable("effectCount");
        partner->calcEffectAttributes();
        partner->criticalHit = false;
    }
};

// Values that equipment hands over with the effect.
struct AttrGroupEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        // The pointer may be null, before the values are handed over or after unloading; then
        // nothing is added.
        if (effect->attributes) setAttributeAndGetEffectPower(*effect->attributes, *host, effect->getStackNum());
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { effect->attributes = nullptr; }
};

// Behaves exactly like its base and exists to be registered under a name of its own, as do the two
// empty types further down.
struct ChipEffectLogic : AttrGroupEffectLogic {};

// Numbers and ranges only, and once however it is stacked.
struct CollectEffectLogic : AttrGroupEffectLogic {
    // The stack number is never read, so three stacks give the same as one.
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->attributes) addToNumbersAndRanges(*effect->attributes, *host);
    }
};

struct EquipEffectLogic : CollectEffectLogic {};
struct PartnerEffectLogic : CollectEffectLogic {};

}  // namespace

// Binds each name to its logic. An effect type added above has no entry in Strategies until it
// gets a line here.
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
