// Features of weapons, and the spells that a survival run sells.
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "rules/fighting/combat.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameWeapon.h"
#include "world/events.h"
#include "world/strategies.h"

namespace qd {

namespace {

// A lasting effect on the weapon, whose values also count among the weapon's own.
struct WeaponFeatureAttrLogic : WeaponFeatureLogic {
    void castTo(const WeaponEffectInfo* info, uint16_t level, GameWeapon* weapon) const override {
        if (!info || !weapon) return;
        const auto effect = newEffect(info->effectId, weapon);
        if (!effect) return;
        const auto values = info->params.find(1);
        const int groupId = values == info->params.end() ? 0 : values->second.param1.getIntValue();
        effect->setVariable("attrGroupId", groupId);
        effect->setVariable("attrItemId", static_cast<int>(level));
        AttributeMap attributes = *weapon->getAttributes();  // as they are before the weapon recomputes itself
        if (!apply(effect, *weapon))
            return DebugLog("WeaponFeatureAttrLogic error: can't castTo: weapon_tmpl: %d, effect_id: %d",
                            static_cast<int>(weapon->getTmplId()), info->effectId);
        weapon->addFeatureEffectId(effect->getId());
        if (const auto* group = getTemplate<AttrGroupDictTemplate>(groupId))
            GameWeapon::mergeAttr(group->getAttrList(level), attributes);
        weapon->setAttributes(std::move(attributes));
    }
};

struct BaseAddHpPercentLogic : SurvivalSpellLogic {
    bool canCastTo() const override { return true; }
    void actOn(const SurvivalSpellObj* spell) const override {
        emit(*GameWorld::getInstance(), ev::BaseAddHpPercentEvent, spell->getVariable("addHpPer").getFloatValue());
    }
};

struct PromotionEliteLogic : SurvivalSpellLogic {
    bool canCastTo() const override { return true; }
    void actOn(const SurvivalSpellObj*) const override {
        emit(*GameWorld::getInstance(), ev::PromotionEliteLogicEvent);
    }
};

}  // namespace

void registerFeatureRules() {
    Strategies<WeaponFeatureLogic>::getInstance().add<WeaponFeatureAttrLogic>("WeaponFeatureAttrLogic");
    auto& spells = Strategies<SurvivalSpellLogic>::getInstance();
    spells.add<BaseAddHpPercentLogic>("BaseAddHpPercentLogic");
    spells.add<PromotionEliteLogic>("PromotionEliteLogic");
}

}  // namespace qd
