// Spells that hit the one fighter they are aimed at.
#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "core/random.h"
#include "rules/registration.h"
#include "rules/spells/spell_rules.h"
#include "world/combat/BattleAttack.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

// Takes the buff's record from "effectInfoId" and makes the buff in the caster's name, though it
// lands on the target.
void giveBuff(GameSpell& spell, GeneralGameObject& target) {
    apply(newBuff(whole(spell, "effectInfoId"), spell.getOwner()), target);
}

// Announces the cast as a general attack does, but drops the base's answer: a null spell is not
// announced, yet the cast still counts as done.
struct AllCityHotDanceLogic : GeneralAttackLogic {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        GeneralAttackLogic::castTo(target, spell);
        return true;
    }
};

struct BackstabSpellLogic : Cast<Can::always, Tell::self> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override { strike(*spell, *target); }
};

// A combo: the animation counts the steps, each has its own strength.
struct BatterAttackLogic : Cast<Can::inBox, Tell::target> {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        Cast::castTo(target, spell);
        // Starts the combo afresh with this cast, so that a step left over from an earlier one
        // doesn't pick the strength. This rule only reads the step later and doesn't advance it.
        spell->setVariable("step", 1);
        return true;
    }
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        const int step = spell->getVariable("step").getIntValue();
        // The step is part of the parameter's name: at step 2 the strength comes from
        // "spellEffectRatio_2", so the data needs one such parameter for each step that the
        // animation counts.
        strike(*spell, *target, real(*spell, "spellEffectRatio_" + std::to_string(step)));
    }
};

struct BattleForgeRoseAttackLogic : Cast<Can::active, Tell::self> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        // Posts a recovery attack of its own type in place of the usual strike, and does nothing
        // once the spell has no owner.
        if (spell->getOwner()) post(new RecoveryHpBattleAttack(spell, target, 0));
    }
};

struct ClawDartSpellLogic : Cast<Can::always, Tell::self> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        // The buff is optional: without a whole number in "effectInfoId" the dart only strikes.
        // When there is one, it is applied before the strike is made.
        if (isWhole(*spell, "effectInfoId")) giveBuff(*spell, *target);
        strike(*spell, *target);
    }
};

struct ShredThePreySpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        // The buff goes first here too, but "effectInfoId" is read without asking whether it holds
        // a whole number.
        giveBuff(*spell, *target);
        strike(*spell, *target);
    }
};

// Their hits come from what their animation sends out.
struct EarthCuttingLogic : Cast<Can::enemy, Tell::self> {};
struct RandomRegionDotSpellLogic : Cast<Can::enemy, Tell::self> {};
struct SequenceThunders : Cast<Can::inBox, Tell::target> {};

struct GeneralScoffLogic : GeneralAttackLogic {
    // Empties only the spell's own blow. The overload that takes an animation step is inherited
    // from GeneralAttackLogic and still strikes when it is called through the base class.
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

// Sweeps round the caster, and may kill a weakened common enemy outright.
struct EliminateAttackLogic : Cast<Can::inBox, Tell::target> {
    void actOn(GeneralGameObject* caster, GameSpell* spell) const override {
        const GeneralGameObject* owner = spell->getOwner();
        if (!owner) return;
        // The circle lies round the point kept in the spell's variables, not round the owner's
        // present position, so "partnerX" and "partnerZ" must be set before this runs. The owner
        // still decides who counts as an enemy.
        const GamePosition centre{spell->getVariable("partnerX").getFloatValue(), 0,
                                  spell->getVariable("partnerZ").getFloatValue()};
        for (const auto& enemy : enemiesInCircle(*owner, centre, real(*spell, "castRange"))) {
            // The outright kill is an attack whose amount is just what the enemy has left; the
            // others get an ordinary strike.
            if (isExecuted(*enemy, *spell))
                post(new NoCalBattleAttack(caster, enemy, enemy->getHp()));
            else
                strike(*spell, *enemy);
        }
    }

 private:
    static bool isExecuted(const GeneralGameObject& enemy, const GameSpell& spell) {
        const int type = enemy.getMonsterType();
        if (type == MONSTER_ELITE || type == MONSTER_BOSS) return false;
        const float hpMax = enemy.getNumber("hpMax");
        // With "hpRatio" 0.2, an enemy at 150 of 1000 stands at 0.15 and qualifies, while one at
        // 200 does not. The first test keeps a zero maximum out of the division, and the dice are
        // thrown only for an enemy that passed both tests before.
        return hpMax > 0 && enemy.getHp() / hpMax < real(spell, "hpRatio") && dice(real(spell, "triggerRatio"));
    }
};

struct ForkLightningLogic : Cast<Can::always, Tell::self> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        if (!target->isActive()) return;
        strike(*spell, *target);
        // The target is checked again because the strike may have put it out of action. The stun
        // is optional and needs a whole number in "stunEffectId".
        if (!isWhole(*spell, "stunEffectId") || !target->isActive()) return;
        apply(newEffect(whole(*spell, "stunEffectId"), spell->getOwner()), *target);
    }
};

struct GeneralVirulenceAttackLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        strike(*spell, *target);
        const auto poison = newEffect(whole(*spell, "effectTmpId"), spell->getOwner());
        if (!poison) return;
        // The poison gets its action and its ratio before it is applied, so it has both from the
        // start. If the target doesn't take the effect, takeAction undoes what giveAction did.
        giveAction(*poison, *spell);
        poison->setVariable("effectRatio", spell->getParam("effectRatio"));
        if (!apply(poison, *target)) takeAction(*poison);
    }
};

// Passes the check for any target but answers false to the cast and announces nothing. The spell's
// own blow is empty; a blow by animation step is still inherited.
struct GunInstanceAttackLogic : GeneralAttackLogic {
    bool canCastTo(const GeneralGameObject*, const GameSpell*) const override { return true; }
    bool castTo(GeneralGameObject*, GameSpell*) const override { return false; }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

// Loses strength from one fighter to the next.
struct LightningChainLogic : Cast<Can::always, Tell::targetOrSelf> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        // Counts before looking at the target, so a fighter who is already down uses up a link and
        // the next one is hit more weakly.
        const int count = countUp(*spell, "damageCount");
        if (!target->isActive()) return;
        // With a template ratio of 1 and a "declineRatio" of 0.2, count 1 leaves 0.8 and count 3
        // leaves 0.4. At count 6 the result would be -0.2, which the next line raises to 0, so a
        // long chain can't turn negative.
        const double ratio = spell->getTemplate()->spellEffectRatio - real(*spell, "declineRatio") * count;
        strike(*spell, *target, std::max(0., ratio));
    }
};

struct RabbitThreeAttackLogic : Cast<Can::always, Tell::target> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        if (!target->isActive()) return;
        // A "damageCount" that isn't an Int yet marks the first blow. It is then set to 0 instead
        // of counted up, so successive blows read "skillRatio0", "skillRatio1", "skillRatio2". An
        // inactive target returns earlier and uses up no ratio.
        const bool isFirst = spell->getVariable("damageCount").valueType() != value_t::Int;
        if (isFirst) spell->setVariable("damageCount", 0);
        const int count = isFirst ? 0 : countUp(*spell, "damageCount");
        const AnyValue& ratio = spell->getParam("skillRatio" + std::to_string(count));
        // Only a Double makes a strike. A parameter of another type, a whole number included, lets
        // the blow pass without effect, though it has been counted.
        if (ratio.valueType() == value_t::Double) strike(*spell, *target, std::max(0.f, ratio.getFloatValue()));
    }
};

struct SelfExplosionLogic : Cast<Can::always, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        GeneralGameObject* owner = spell->getOwner();
        const auto effect = newEffect(whole(*spell, "selfExplosionEffectID"), owner);
        // Without an effect the cast is refused. Otherwise the caster carries the effect, which
        // knows its spell by "GameSpellId"; that is set before the effect is applied.
        if (!effect) return false;
        effect->setVariable("GameSpellId", spell->getId());
        apply(effect, *owner);
        return true;
    }
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        if (!spell->getOwner()) return;
        auto* attack = new SpellAttack(spell, target);
        // The attack is marked as an explosion before it is posted, since posting hands it on. The
        // overload for animation steps below strikes without this mark.
        attack->setDamagePropertyType(ATTACK_EXPLOSION);
        post(attack);
    }
    void actOn(GeneralGameObject* target, GameAction* step, GameSpell*) const override { strike(*step, *target); }
};

struct SelfExplosionInitiativeLogic : Cast<Can::inBox, Tell::targetOrSelf> {
    using Cast::actOn;
    // Builds the attack by hand instead of calling strike, so that it can be marked as an
    // explosion before it goes out. There may be no attack to mark, and then nothing is posted.
    void actOn(GeneralGameObject* target, GameAction* step, GameSpell*) const override {
        ActionAttack* attack = newAttack(*step, *target);
        if (!attack) return;
        attack->setDamagePropertyType(ATTACK_EXPLOSION);
        post(attack);
    }
};

// A chain that drags whom it struck before its owner.
struct SteelChainSpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        if (!target || !spell || !target->isActive() || !spell->getOwner()) return;
        auto* attack = new SpellAttack(spell, target);
        // Whether the target dodged is known only when the attack completes, so the drag waits in
        // this handler, which must be registered before posting. The cast inside it holds because
        // it is registered on a SpellAttack.
        attack->registerCompleteHandler([](BattleAttack& done) {
            auto* chain = static_cast<SpellAttack&>(done).getSpell();
            if (!done.isDodge() && done.getTarget()->canBeExternalControl())
                drag(*done.getTarget(), *chain, "effectId");
        });
        post(attack);
    }
    void actOn(GeneralGameObject* target, GameAction* step, GameSpell* spell) const override {
        if (!target || !spell || !target->isActive()) return;
        // On an animation step the drag doesn't wait for the blow: it comes first, with an effect
        // of its own, and asks neither about a dodge nor about outside control.
        drag(*target, *spell, "steelEffectId");
        strike(*step, *target);
    }

 private:
    static void drag(GeneralGameObject& target, GameSpell& spell, const char* effectName) {
        const GeneralGameObject* owner = spell.getOwner();
        const auto effect = newEffect(whole(spell, effectName), &target);
        if (!effect || !owner) return;
        const GamePosition& at = owner->getGamePosition();
        // The orientation gives the offset its sign, so the place lies on the side the owner
        // faces. With the owner at x 600 and "rangeDiffX" 150, the target goes to 750 for
        // orientation 1 and to 450 for -1.
        effect->setVariable("posX", at.x + owner->getOrientation() * whole(spell, "rangeDiffX"));
        effect->setVariable("posY", at.y);
        effect->setVariable("posZ", at.z);
        apply(effect, target);
    }
};

// Single blows, then one that sweeps all in front.
struct ThreeAttackSpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        const GeneralGameObject* owner = spell->getOwner();
        if (!owner) return;
        // Each call counts, even when the target is out of range and isn't struck. With "count" 2,
        // the first two calls are single blows and the third is a sweep.
        if (countUp(*spell, "curCount") <= whole(*spell, "count")) {
            // The target may have moved since the cast, so the box with its margin is tested again
            // before the blow.
            if (canCastTo(target, spell)) strike(*spell, *target);
            return;
        }
        const float width = real(*spell, "rangX"), depth = real(*spell, "rangZ");
        const GamePosition& at = owner->getGamePosition();
        // The rectangle reaches forward from the owner and half its depth to either side. At x 500
        // and z 100, facing -1, with a width of 200 and a depth of 80, it covers x 300 to 500 and
        // z 60 to 140.
        const float left = owner->getOrientation() == -1 ? at.x - width : at.x;
        for (const auto& enemy : enemiesInRectangle(*owner, left, at.z - depth / 2, width, depth))
            strike(*spell, *enemy);
    }
};

}  // namespace

// Files the rules under text keys. A key is separate from the name of its struct, so renaming a
// struct leaves its key as it was, and a new rule needs its own line here.
void registerStrikeSpells() {
    auto& spells = Strategies<SpellLogic>::getInstance();
    spells.add<GeneralAttackLogic>("GeneralAttackLogic");
    spells.add<AllCityHotDanceLogic>("AllCityHotDanceLogic");
    spells.add<BackstabSpellLogic>("BackstabSpellLogic");
    spells.add<BatterAttackLogic>("BatterAttackLogic");
    spells.add<BattleForgeRoseAttackLogic>("BattleForgeRoseAttackLogic");
    spells.add<ClawDartSpellLogic>("ClawDartSpellLogic");
    spells.add<EarthCuttingLogic>("EarthCuttingLogic");
    spells.add<EliminateAttackLogic>("EliminateAttackLogic");
    spells.add<ForkLightningLogic>("ForkLightningLogic");
    spells.add<GeneralScoffLogic>("GeneralScoffLogic");
    spells.add<GeneralVirulenceAttackLogic>("GeneralVirulenceAttackLogic");
    spells.add<GunInstanceAttackLogic>("GunInstanceAttackLogic");
    spells.add<LightningChainLogic>("LightningChainLogic");
    spells.add<RabbitThreeAttackLogic>("RabbitThreeAttackLogic");
    spells.add<RandomRegionDotSpellLogic>("RandomRegionDotSpellLogic");
    spells.add<SelfExplosionLogic>("SelfExplosionLogic");
    spells.add<SelfExplosionInitiativeLogic>("SelfExplosionInitiativeLogic");
    spells.add<SequenceThunders>("SequenceThunders");
    spells.add<ShredThePreySpellLogic>("ShredThePreySpellLogic");
    spells.add<SteelChainSpellLogic>("SteelChainSpellLogic");
    spells.add<ThreeAttackSpellLogic>("ThreeAttackSpellLogic");
}

}  // namespace qd
