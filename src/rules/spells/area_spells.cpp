// Spells that hit every enemy in an area: round the caster, round whom it struck, or round a point that what it
// threw has left in the spell's variables.
#include <algorithm>
#include <cmath>

#include "Classes/Template/MonsterTemplate.h"
#include "core/random.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/bombs.h"
#include "rules/registration.h"
#include "rules/spells/spell_rules.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

float number(const VariableContainer& holder, const char* name) { return holder.getVariable(name).getFloatValue(); }

GamePosition pointIn(const VariableContainer& holder, const char* x, const char* z) {
    return {number(holder, x), 0, number(holder, z)};
}

// A step may bring its own radius; else it is the spell's range.
float radiusOf(const GameAction& step, const char* name, const GameSpell& spell) {
    return step.getVariable(name).valueType() == value_t::Float ? number(step, name) : spell.getCastRangeX();
}

// Nobody once the caster is gone.
Fighters around(const GameSpell& spell, const GamePosition& centre, float radius) {
    return spell.getOwner() ? enemiesInCircle(*spell.getOwner(), centre, radius) : Fighters{};
}

Fighters aroundCaster(const GameSpell& spell, float radius) {
    return spell.getOwner() ? around(spell, spell.getOwner()->getGamePosition(), radius) : Fighters{};
}

// With a spell or one of its steps. An earlier hit may have been the end of a later fighter.
void strikeAll(auto& source, const Fighters& enemies) {
    for (const auto& enemy : enemies)
        if (enemy->isActive()) strike(source, *enemy);
}

// Round the caster.

struct StormAttackLogic : Cast<Can::active, Tell::targetOrSelf> {
    bool canCastTo(const GeneralGameObject* target, const GameSpell* spell) const override {
        const double chance = real(*spell, "triggerRatio");
        return Cast::canCastTo(target, spell) && (chance >= 1 || dice(chance));  // dice warns of a certainty
    }
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        strikeAll(*spell, aroundCaster(*spell, real(*spell, "castRange")));
    }
};

struct WhirlwindLogic : GeneralAttackLogic {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        const auto whirl = newEffect(whole(*spell, "effectTmplId"), spell->getOwner());
        if (applyToCaster(whirl, *spell)) spell->setVariable("whirlwindEffectId", whirl->getId());
        return GeneralAttackLogic::castTo(target, spell);
    }
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        const float range = real(*spell, "range");
        Fighters enemies = aroundCaster(*spell, range);
        std::erase_if(enemies, [&](const auto& enemy) {  // the rim itself is safe
            return groundDistance(enemy->getGamePosition(), spell->getOwner()->getGamePosition()) >= range;
        });
        strikeAll(*spell, enemies);
    }
};

// Hits as it leaps and again as it lands; only the landing leaves an effect.
struct FrogAttackLogic : Cast<Can::always, Tell::self, false> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        const AnyValue isJump = spell->getVariable("isJump");
        for (const auto& enemy : aroundCaster(*spell, whole(*spell, "radius"))) {
            if (isJump.getBoolValue()) apply(effectOf(*spell, "effectId", {"ratio"}), *enemy);
            strike(*spell, *enemy);
        }
        if (isJump.isNull()) spell->setVariable("isJump", true);
    }
};

struct IcePrisonSpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        if (!spell->getOwner()) return;
        show(pictureAt(whole(*spell, "resId"), text(*spell, "aniName"), spell->getOwner()->getGamePosition()));
        for (const auto& enemy : aroundCaster(*spell, real(*spell, "range"))) {
            apply(newBuff(whole(*spell, "effectInfoId"), spell->getOwner()), *enemy);
            strike(*spell, *enemy);
        }
    }
};

// In front of the caster.

struct BeamAttackLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        if (!spell->getOwner()) return;
        const float x1 = number(*spell, "x1");
        const float x2 = number(*spell, "x2");
        const float aside = spell->getCastRangeY();
        strikeAll(*spell, enemiesInRectangle(*spell->getOwner(), std::min(x1, x2), number(*spell, "z") - aside,
                                             std::abs(x1 - x2), 2 * aside));
    }
};

struct LaserBeamAttackLogic : Cast<Can::always, Tell::target> {
    void actOn(GeneralGameObject* caster, GameSpell* spell) const override {
        if (!spell->getOwner()) return;
        for (const auto& enemy : enemiesInRectangle(*spell->getOwner(), number(*spell, "x"), number(*spell, "y"),
                                                    number(*spell, "width"), number(*spell, "height"))) {
            strike(*spell, *enemy);
            if (enemy->takesEffects()) apply(newBuff(whole(*spell, "effectInfo"), caster), *enemy);
        }
    }
};

struct LongTongueAttackLogic : Cast<Can::always, Tell::self, false> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        GeneralGameObject* owner = spell->getOwner();
        if (!owner) return;
        GamePosition tip = owner->getGamePosition();
        tip.x += (owner->getOrientation() == 1 ? 1 : -1) * whole(*spell, "tongueX");
        for (const auto& enemy : enemiesInBand(*owner, owner->getGamePosition(), tip, whole(*spell, "rangeZ"))) {
            if (has(*spell, "effectInfoId")) apply(newBuff(whole(*spell, "effectInfoId"), owner), *enemy);
            strike(*spell, *enemy);
        }
    }
};

// Over the whole depth of the ground, as far as the player sees.
struct PoisonAttackLogic : Cast<Can::always, Tell::self, false> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        const GeneralGameObject* owner = spell->getOwner();
        const GameScene* scene = owner ? owner->getScene() : nullptr;
        if (!scene) return;
        const auto [left, right] = visibleXOf(*scene);
        GamePosition from = owner->getGamePosition();
        from.z = (scene->getGroudUp() + scene->getGroudDown()) / 2;
        const GamePosition to{owner->getOrientation() == -1 ? left : right, from.y, from.z};
        strikeAll(*spell, enemiesInBand(*owner, from, to, scene->getGroudUp() - scene->getGroudDown()));
    }
};

// Round a point.

struct ElectricBoltLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        strikeAll(*spell, around(*spell, pointIn(*spell, "x", "z"), real(*spell, "attackRadius")));
    }
};

struct RangeAttackByPositionLogic : Cast<Can::always, Tell::targetOrSelf> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        strikeAll(*spell, around(*spell, pointIn(*spell, "x", "z"), spell->getCastRangeX()));
    }
};

struct SumoAttackLogic : Cast<Can::inBox, Tell::target> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        strikeAll(*spell, around(*spell, pointIn(*spell, "avatarX", "avatarZ"), number(*spell, "castRange")));
    }
};

struct GeneralStoneLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        for (const auto& enemy : around(*spell, pointIn(*spell, "x", "z"), spell->getCastRangeX())) {
            if (!enemy->isActive()) continue;
            if (isWhole(*spell, "stunEffectId")) apply(newEffect(whole(*spell, "stunEffectId"), enemy), *enemy);
            strike(*spell, *enemy);
        }
    }
};

struct RandomStoneLogic : GeneralStoneLogic {
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

// A roar that brings stones down. It can't be cast again until its animation has set "roarRandomStoneed" back.
struct RandomRegionalAttackLogic : GeneralAttackLogic {
    bool canCastTo(const GeneralGameObject*, const GameSpell* spell) const override {
        const AnyValue& isReady = spell->getVariable("roarRandomStoneed");
        return isReady.valueType() != value_t::Bool || isReady.getBoolValue();
    }
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!isWhole(*spell, "effectTmplId")) {
            DebugLog("RandomRegionalAttackLogic::castTo effectTmplId not found");
            return false;
        }
        if (const auto stones = effectOf(*spell, "effectTmplId")) loosen(*stones, *spell);
        return GeneralAttackLogic::castTo(target, spell);
    }
    void actOn(GeneralGameObject*, GameAction* stone, GameSpell* spell) const override {
        const float radius = radiusOf(*stone, "randomStoneAttackRadius", *spell);
        for (const auto& enemy : around(*spell, pointIn(*stone, "stoneX", "stoneZ"), radius))
            if (enemy->isActive()) hit(*stone, *enemy);
    }

 private:
    static void loosen(GameEffect& stones, GameSpell& spell) {
        stones.setVariable("spellId", spell.getId());
        if (const AnyValue& warns = spell.getParam("isWarning"); warns.valueType() == value_t::Bool)
            stones.setVariable("isWarning", warns);
        if (isWhole(spell, "loopCount")) copyParams(spell, stones, {"loopCount"});
        if (!applyToCaster(&stones, spell)) return;
        spell.setVariable("roarRandomStoneed", false);
        copyParams(spell, stones, {"randomRegionalAttackTmplId"});
    }

    static void hit(GameAction& stone, GeneralGameObject& enemy) {
        ActionAttack* attack = newAttack(stone, enemy);
        if (!attack) return;
        if (const AnyValue& ratio = stone.getVariable("effectRatio"); ratio.valueType() == value_t::Double)
            attack->setEffectRatio(ratio.getFloatValue());
        if (const AnyValue& breaks = stone.getVariable("breakTarget"); breaks.valueType() == value_t::Bool)
            attack->setBreakTarget(breaks.getBoolValue());
        if (const AnyValue& element = stone.getVariable("damageAttrType"); element.valueType() == value_t::Int)
            attack->setDamageAttrType(uint8_t(element.getIntValue()));
        post(attack);
    }
};

// Bombs.

struct GeneralBombLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        strikeAll(*spell, inBlast(*spell, spell->getCastRangeX()));
    }
    void actOn(GeneralGameObject*, GameAction* step, GameSpell* spell) const override {
        strikeAll(*step, inBlast(*spell, radiusOf(*step, "bombAttackRadius", *spell)));
    }
    void onUnloaded(GameSpell* spell) const override { spell->removeVariable("bombs"); }

 private:
    static Fighters inBlast(const GameSpell& spell, float radius) {
        if (const auto landing = findBomb(spell, spell.getVariable("currId").getIntValue()))
            return around(spell, *landing, radius);
        ErrorLog("GeneralBombLogic::actOn itr not found");
        return {};
    }
};

struct RandomBombsLogic : GeneralBombLogic {};

struct NoteBombLogic : Cast<Can::always, Tell::target> {
    using Cast::actOn;
    void actOn(GeneralGameObject*, GameAction* step, GameSpell* spell) const override {
        strikeAll(*step, around(*spell, pointIn(*step, "bombX", "bombZ"), whole(*spell, "bombRange")));
    }
};

// Two rings, each with its own strength; the inner one stuns.
struct MagneticGrenadeLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override { burst(*spell, *spell); }
    void actOn(GeneralGameObject*, GameAction* step, GameSpell* spell) const override { burst(*step, *spell); }

 private:
    static void burst(auto& source, const GameSpell& spell) {
        const GamePosition centre = pointIn(spell, "posX", "posZ");
        for (const auto& enemy : around(spell, centre, whole(spell, "outterRange"))) {
            if (!enemy->isActive()) continue;
            const bool isInner = groundDistance(enemy->getGamePosition(), centre) <= whole(spell, "innerRange");
            if (isInner && has(spell, "stunEffectId")) apply(newEffect(whole(spell, "stunEffectId"), enemy), *enemy);
            strike(source, *enemy, real(spell, isInner ? "innerEffectRatio" : "outEffectRatio"));
        }
    }
};

// Round the target: they hold whom they reach, and the views are told.

struct ImprisonSpellLogic : Cast<Can::always, Tell::self> {
    bool canCastTo(const GeneralGameObject* target, const GameSpell* spell) const override {
        return target && spell->getOwner() && spell->getOwner()->checkTargetType(target, TARGET_ENEMY);
    }
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        if (!target) return;
        for (const auto& enemy : around(*spell, target->getGamePosition(), spell->getCastRangeX())) {
            const auto prison = enemy->isActive() ? effectOf(*spell, "imprisonEffectId") : nullptr;
            if (!prison) continue;
            apply(prison, *enemy);
            emit(*spell, ev::ImprisonHappened, {spell->getId(), enemy->getId(), prison->getId(), 0});
        }
    }
};

struct RoseVineLogic : Cast<Can::active, Tell::self> {
    using Cast::actOn;
    void actOn(GeneralGameObject* target, GameAction*, GameSpell* spell) const override {
        if (!target) return;
        const Fighters enemies = around(*spell, target->getGamePosition(), spell->getCastRangeX());
        for (const auto& enemy : someOf(enemies, whole(*spell, "monsterNum")))
            if (enemy->isActive()) entwine(*enemy, *spell);
    }

 private:
    static Fighters someOf(const Fighters& all, int count) {
        if (count <= 0 || count >= int(all.size())) return all;
        const auto drawn = RandomIntNWithoutRepeat(1, int(all.size()), count);
        Fighters some;
        for (size_t i = 0; i < all.size(); ++i)
            if (drawn.contains(int(i) + 1)) some.push_back(all[i]);
        return some;
    }

    static void entwine(GeneralGameObject& enemy, GameSpell& spell) {
        const auto prison = isWhole(spell, "imprisonEffectId") ? effectOf(spell, "imprisonEffectId") : nullptr;
        apply(prison, enemy);
        const auto thorns = isWhole(spell, "dotEffectId") ? effectOf(spell, "dotEffectId") : nullptr;
        if (thorns) {
            thorns->setVariable("spellId", spell.getId());
            giveAction(*thorns, spell);  // one each: it goes with the effect
            if (!apply(thorns, enemy)) takeAction(*thorns);
        }
        emit(spell, ev::roseVineHappened,
             {spell.getId(), enemy.getId(), prison ? prison->getId() : 0, thorns ? thorns->getId() : 0});
    }
};

}  // namespace

void registerAreaSpells() {
    auto& spells = Strategies<SpellLogic>::getInstance();
    spells.add<BeamAttackLogic>("BeamAttackLogic");
    spells.add<ElectricBoltLogic>("ElectricBoltLogic");
    spells.add<FrogAttackLogic>("FrogAttackLogic");
    spells.add<GeneralBombLogic>("GeneralBombLogic");
    spells.add<GeneralStoneLogic>("GeneralStoneLogic");
    spells.add<IcePrisonSpellLogic>("IcePrisonSpellLogic");
    spells.add<ImprisonSpellLogic>("ImprisonSpellLogic");
    spells.add<LaserBeamAttackLogic>("LaserBeamAttackLogic");
    spells.add<LongTongueAttackLogic>("LongTongueAttackLogic");
    spells.add<MagneticGrenadeLogic>("MagneticGrenadeLogic");
    spells.add<NoteBombLogic>("NoteBombLogic");
    spells.add<PoisonAttackLogic>("PoisonAttackLogic");
    spells.add<RandomBombsLogic>("RandomBombsLogic");
    spells.add<RandomRegionalAttackLogic>("RandomRegionalAttackLogic");
    spells.add<RandomStoneLogic>("RandomStoneLogic");
    spells.add<RangeAttackByPositionLogic>("RangeAttackByPositionLogic");
    spells.add<RoseVineLogic>("RoseVineLogic");
    spells.add<StormAttackLogic>("StormAttackLogic");
    spells.add<SumoAttackLogic>("SumoAttackLogic");
    spells.add<WhirlwindLogic>("WhirlwindLogic");
}

}  // namespace qd
