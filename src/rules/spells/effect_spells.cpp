// Spells that do their work through effects: they make one, hand it their parameters, and put it on the caster,
// its friends or its enemies.
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "rules/spells/spell_rules.h"
#include "world/GameWorld.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

// Whether there was one to give. It counts as cast even if it only renews an older one.
bool giveToCaster(GameEffect* effect, GameSpell& spell) {
    applyToCaster(effect, spell);
    return effect;
}

// An effect that will strike with its spell, or cast it, knows it by a variable.
Ref<GameEffect> knowing(const GameSpell& spell, Ref<GameEffect> effect, const char* variable = "spellId") {
    if (effect) effect->setVariable(variable, spell.getId());
    return effect;
}

Ref<GameEffect> buffOf(const GameSpell& spell, const char* parameter) {
    const Ref<GameEffect> buff = newBuff(whole(spell, parameter), spell.getOwner());
    const AnyValue perLevel = buff ? buff->getVariable("perLevel") : AnyValue::Null;
    if (!perLevel.isNull())
        buff->setVariable("levelStrength", strengthAtLevel(perLevel.getDoubleValue(), spell.getSpellLevel()));
    return buff;
}

Fighters enemiesOfCaster(const GameSpell& spell) {
    return spell.getOwner() ? enemiesOf(*spell.getOwner()) : Fighters{};
}

bool isInScene(const GameSpell& spell) { return spell.getOwner() && spell.getOwner()->getScene(); }

// On the caster, at once and without an animation.

struct CastBuffToSelfLogic : Cast<Can::always, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        const auto buff = buffOf(*spell, "effectInfoTmplId");
        if (applyToCaster(buff, *spell)) buff->setVariable("spellId", spell->getId());
        return true;
    }
};

struct CastEffectLogic : Cast<Can::always, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        return isWhole(*spell, "effectInfoTmplId") && giveToCaster(buffOf(*spell, "effectInfoTmplId"), *spell);
    }
};

struct DamageImmuneSpellLogic : GeneralAttackLogic {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        return giveToCaster(effectOf(*spell, "effectTmplId"), *spell);
    }
};

struct InvincibleSpellLogic : DamageImmuneSpellLogic {};

struct DeathCastPoisonSpellLogic : GeneralAttackLogic {
    bool canCastTo(const GeneralGameObject*, const GameSpell*) const override { return true; }
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        return giveToCaster(knowing(*spell, effectOf(*spell, "deathCastPoisonEffectTmplId"), "GameSpellId"), *spell);
    }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

struct ViolentSpellLogic : Cast<Can::always, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        return isWhole(*spell, "effectTmplId") &&
               giveToCaster(effectOf(*spell, "effectTmplId", {"damageRatio"}), *spell);
    }
};

struct TriggerSpellLogic : Cast<Can::always, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        if (!isWhole(*spell, "effectTmplId") || !isWhole(*spell, "castSpellTmplId")) return false;
        const auto trigger = knowing(*spell, effectOf(*spell, "effectTmplId", {"castSpellTmplId"}), "GameSpellId");
        if (trigger && isWhole(*spell, "triggerSpellTmplId")) copyParams(*spell, *trigger, {"triggerSpellTmplId"});
        return giveToCaster(trigger, *spell);
    }
};

struct ControlTemporarySpellLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        applyToCaster(effectOf(*spell, "effectTmpId", {"spellTmpId"}), *spell);
        return true;
    }
};

struct PurpleGourdSpellLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        const Names values = {"monsterTmpId", "emergeMode", "hp", "maxHp", "minHp", "hpRatio"};
        applyToCaster(effectOf(*spell, "effectTmpId", values), *spell);
        return true;
    }
};

struct SunmonEssenceMonsterLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        applyToCaster(effectOf(*spell, "effectTmplId", {"sunmonMonsterTmplId", "cancelEffectTmplId"}), *spell);
        return true;
    }
};

struct BossKing1HpAdjustSpellLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        const auto thresholds = effectOf(*spell, "effectTmplId", {"hpRatioCount", "spellTmpId"});
        if (!thresholds) return true;
        for (int i = 1; i <= whole(*spell, "hpRatioCount"); ++i) {
            const std::string name = "hpRatio" + std::to_string(i);
            thresholds->setVariable(name, spell->getParam(name));
        }
        thresholds->setVariable("curHpRatioIndx", 1);
        applyToCaster(thresholds, *spell);
        return true;
    }
};

// An aura. It is in the world before it is cast, since those it spreads to look it up.
struct HoloSpellLogic : Cast<Can::active, Tell::nobody> {
    bool castTo(GeneralGameObject*, GameSpell* spell) const override {
        const auto aura = effectOf(*spell, "auraWatchEffectTmplId", {"isCastSameCamp"});
        if (!aura) return false;
        aura->setVariable("holoEffectInfoTmplId", spell->getParam("auraEffectInfoTmplId"));
        aura->setVariable("holoInfluenceEffectTmplId", spell->getParam("auraInfluenceEffectTmplId"));
        auto* world = GameWorld::getInstance();
        world->addGameObject(aura);
        if (!aura->castTo(spell->getOwner())) world->removeGameObject(aura->getId());
        return true;
    }
};

// On the caster, with an animation.

struct GeneralSelfSpellLogic : Cast<Can::active, Tell::self> {};

struct CramponWaveSpellLogic : GeneralAttackLogic {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        const auto wave = knowing(*spell, buffOf(*spell, "effectInfoId"));
        if (wave) spell->setVariable("effectId", wave->getId());
        applyToCaster(wave, *spell);
        return GeneralAttackLogic::castTo(target, spell);
    }
};

// A dash: its effect carries the monster to the target and begins the next spell there.
struct FlungAttack : GeneralAttackLogic {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!GeneralAttackLogic::castTo(target, spell)) return false;
        const auto dash = effectOf(*spell, "effectTmplId");
        if (!dash) return true;
        if (auto* monster = dynamic_cast<GameMonster*>(spell->getOwner())) monster->followLockSpell();
        dash->setVariable("ratio", real(*spell, "ratio"));
        dash->setVariable("attackRadius", float(real(*spell, "attackRadius")));
        dash->setVariable("nextSpellTmplId", whole(*spell, "nextSpellTmplId"));
        applyToCaster(dash, *spell);
        return true;
    }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

// One effect strikes, the other carries the caster to the place that its animation has chosen.
struct NightFrenzyLogic : Cast<Can::always, Tell::self> {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        if (!isWhole(*spell, "attackEffectId") || !isWhole(*spell, "controlEffectId")) return;
        const auto attack = knowing(*spell, effectOf(*spell, "attackEffectId"));
        if (applyToCaster(attack, *spell)) spell->setVariable("effectIdOne", attack->getId());
        const auto control = knowing(*spell, effectOf(*spell, "controlEffectId", {"controlSpeed"}));
        if (control) copyVariables(*spell, *control, {"posX", "posY", "posZ"});
        if (applyToCaster(control, *spell)) spell->setVariable("effectIdTwo", control->getId());
    }
};

// Summoning is the effect's business.
struct GeneralSunmonMonsterLogic : GeneralAttackLogic {
    bool canCastTo(const GeneralGameObject* target, const GameSpell* spell) const override {
        return canCast(Can::active, target, *spell) && isWhole(*spell, "sunmonMonsterTmplId") &&
               getTemplate<SummonMonsterTemplate>(whole(*spell, "sunmonMonsterTmplId"));
    }
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        const auto call = effectOf(*spell, "effectTmplId");
        if (!call) return false;
        call->setVariable("sunmonMonsterTmplId", whole(*spell, "sunmonMonsterTmplId"));
        call->setVariable("showDefence", spell->getParam("showDefence").getBoolValue());
        if (applyToCaster(call, *spell)) spell->setVariable("effectId", call->getId());
        if (spell->getVariable("isCastingSpell").getBoolValue()) tell(Tell::self, target, *spell);
        return true;
    }
};

struct CastingSpellSunmonMonsterLogic : GeneralSunmonMonsterLogic {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        spell->setVariable("isCastingSpell", true);
        return GeneralSunmonMonsterLogic::castTo(target, spell);
    }
};

// On the caster and its friends. New shields take the place of those of the last cast.
struct ElectricBallShieldLogic : Cast<Can::active, Tell::self> {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!isWhole(*spell, "shieldEffectId") || !isInScene(*spell)) return false;
        finishShields(*spell);
        const GeneralGameObject* owner = spell->getOwner();
        AnyArray shields;
        AnyArray shielded;
        for (const auto& ally : owner->getScene()->getBattleObjectListWithType(owner, TARGET_SELF | TARGET_ALLY)) {
            const auto shield = effectOf(*spell, "shieldEffectId");
            if (!apply(shield, *ally)) continue;
            shield->setVariable("castSpell", spell->getId());
            shield->setVariable("absorbRatio", real(*spell, "absorbRatio"));
            shield->setVariable("absorbCount", whole(*spell, "absorbCount"));
            shield->setVariable("castTarget", ally->getId());
            shields.pushBack(shield->getId());
            shielded.pushBack(ally->getId());
        }
        spell->setVariable("castTargetList", shielded);
        spell->setVariable("shieldEffectList", shields);
        return Cast::castTo(target, spell);
    }

 private:
    static void finishShields(const GameSpell& spell) {
        for (const Id id : idsOf(spell.getVariable("shieldEffectList")))
            if (const auto shield = findObject<GameEffect>(id)) finish(*shield);
    }
};

// On enemies.

struct ElectricShockLogic : GeneralAttackLogic {
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!GeneralAttackLogic::castTo(target, spell)) return false;
        if (!isInScene(*spell))
            DebugLog("ElectricShockLogic::castTo spell's owner is nil");
        else if (target)
            apply(buffOf(*spell, "effectInfoTmpId"), *target);
        return true;
    }
};

// With its level it lasts longer.
struct TauntLogic : GeneralAttackLogic {
    bool canCastTo(const GeneralGameObject*, const GameSpell*) const override { return true; }
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!GeneralAttackLogic::castTo(target, spell)) return false;
        if (!isInScene(*spell)) {
            DebugLog("TauntLogic::castTo spell's owner is nil");
            return true;
        }
        const GeneralGameObject& owner = *spell->getOwner();
        for (const auto& enemy : enemiesInCircle(owner, owner.getGamePosition(), spell->getCastRangeX()))
            taunt(*enemy, *spell);
        return true;
    }
    void actOn(GeneralGameObject*, GameSpell*) const override {}

 private:
    static void taunt(GeneralGameObject& enemy, const GameSpell& spell) {
        const auto* record = getTemplate<EffectTemplate>(whole(spell, "effectTmplId"));
        if (!record) return;
        const double longer = strengthAtLevel(real(spell, "perLevel"), spell.getSpellLevel());
        apply(GameEffect::create(GameWorld::getInstance()->newId(ObjectKind::Effect), record->tmplId, spell.getOwner(),
                                 static_cast<int>(record->duration * longer)),
              enemy);
    }
};

// The first enemy of the scene, whoever was aimed at.
struct CharmSpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        const Fighters enemies = enemiesOfCaster(*spell);
        if (!enemies.empty()) apply(knowing(*spell, buffOf(*spell, "effectInfoId")), *enemies.front());
    }
};

struct GlacierSpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        int frozen = 0;
        for (const auto& enemy : enemiesOfCaster(*spell)) {
            if (!enemy->isActive() || !freezes(*enemy)) continue;
            apply(knowing(*spell, buffOf(*spell, "effectInfoId")), *enemy);
            if (++frozen >= whole(*spell, "count")) return;
        }
    }

 private:
    static bool freezes(const GeneralGameObject& enemy) {
        const auto* monster = dynamic_cast<const GameMonster*>(&enemy);
        return !monster || monster->getTemplate()->race != RACE_SCENERY;
    }
};

struct ToxicLepidopterSpellLogic : GeneralAttackLogic {
    void actOn(GeneralGameObject*, GameSpell* spell) const override {
        for (const auto& enemy : enemiesOfCaster(*spell))
            if (enemy->isActive()) apply(knowing(*spell, effectOf(*spell, "effectId")), *enemy);
    }
};

}  // namespace

void registerEffectSpells() {
    auto& spells = Strategies<SpellLogic>::getInstance();
    spells.add<BossKing1HpAdjustSpellLogic>("BossKing1HpAdjustSpellLogic");
    spells.add<CastBuffToSelfLogic>("CastBuffToSelfLogic");
    spells.add<CastEffectLogic>("CastEffectLogic");
    spells.add<CastingSpellSunmonMonsterLogic>("CastingSpellSunmonMonsterLogic");
    spells.add<CharmSpellLogic>("CharmSpellLogic");
    spells.add<ControlTemporarySpellLogic>("ControlTemporarySpellLogic");
    spells.add<CramponWaveSpellLogic>("CramponWaveSpellLogic");
    spells.add<DamageImmuneSpellLogic>("DamageImmuneSpellLogic");
    spells.add<DeathCastPoisonSpellLogic>("DeathCastPoisonSpellLogic");
    spells.add<ElectricBallShieldLogic>("ElectricBallShieldLogic");
    spells.add<ElectricShockLogic>("ElectricShockLogic");
    spells.add<FlungAttack>("FlungAttack");
    spells.add<GeneralSelfSpellLogic>("GeneralSelfSpellLogic");
    spells.add<GeneralSunmonMonsterLogic>("GeneralSunmonMonsterLogic");
    spells.add<GlacierSpellLogic>("GlacierSpellLogic");
    spells.add<HoloSpellLogic>("HoloSpellLogic");
    spells.add<InvincibleSpellLogic>("InvincibleSpellLogic");
    spells.add<NightFrenzyLogic>("NightFrenzyLogic");
    spells.add<PurpleGourdSpellLogic>("PurpleGourdSpellLogic");
    spells.add<SunmonEssenceMonsterLogic>("SunmonEssenceMonsterLogic");
    spells.add<TauntLogic>("TauntLogic");
    spells.add<ToxicLepidopterSpellLogic>("ToxicLepidopterSpellLogic");
    spells.add<TriggerSpellLogic>("TriggerSpellLogic");
    spells.add<ViolentSpellLogic>("ViolentSpellLogic");
}

}  // namespace qd
