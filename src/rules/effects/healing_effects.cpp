// Poison, wounds, and effects that watch how much life is left.
#include <algorithm>

#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// A heart over the victim's head; whoever dies of it bursts.
struct PoisonOfKissEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        whenItDies(*effect, *host, [](GeneralGameObject&, GameEffect& effect) { end(effect); });
        const EffectTemplate& record = *effect->getTemplate();
        EffectShow heart;
        heart.resId = record.resourceId;
        heart.start = record.animationStart;
        heart.loop = record.animationLoop;
        heart.end = record.animationEnd;
        heart.on = host->getId();
        heart.name = mark;
        heart.bone = text(*effect, "boneName");
        heart.offset = {float(strictReal(*effect, "boneOffsetX")), float(strictReal(*effect, "boneOffsetY"))};
        show(heart);
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (const auto step = named<GameAction>(*effect, "actionId")) strikeByStack(*step, *effect, *host);
    }
    // The explosion takes the step over.
    void onCancelled(GeneralGameObject* host, GameEffect* effect) const override {
        if (!BattleView::running() || !named<GameAction>(*effect, "actionId")) return;
        SpellObjectShow explosion;
        explosion.what = SpellObjectShow::toadExplosion;
        explosion.resId = strictWhole(*effect, "explosionResId");
        explosion.end = text(*effect, "explodeAnimation");
        explosion.radius = strictReal(*effect, "radius");
        explosion.actionId = effect->getVariable("actionId").getLongValue();
        explosion.at = host->getGamePosition();
        effect->removeVariable("actionId");
        BattleView::running()->throwSpellObject(explosion);
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        takeAction(*effect);
        endShow(host->getId(), mark);
    }

 private:
    static constexpr const char* mark = "heartSpine";
};

// A share of the victim's life.
struct SeriousInjuryEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (!effect->getCaster() || !host->get("hpMax")) return;
        const double damage = host->getNumber("hpMax") * strictReal(*effect, "ratio") * effect->getStackNum();
        post(new NoCalBattleAttack(effect->getCaster(), host, damage));
    }
};

struct ToxicLepidopterEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto spell = spellOf(*effect);
        if (!spell) return end(*effect);
        auto* attack = new SpellAttack(spell, host);
        attack->setEffectRatio(attack->getEffectRatio() * effect->getStackNum());
        post(attack);
    }
};

// Healing helps less; the last stack stuns.
struct TraumaEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        BaseValue* cell = host->get("beTreatmentEffectPercent");
        const float less = strictReal(*effect, "percent") * effect->getStackNum();
        if (cell) setAttributePart(cell, AttributePart::Base, attributeNumber(cell) - less);
    }
    void onReset(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->getStackNum() != effect->getTemplate()->stack) return;
        passOn(*effect, *host, "stunEffectId");
        passOnBuff(*effect, *host, "effectInfoId");
        end(*effect);
    }
};

// A partner's: the first ally who falls below a share of its life gets the next spell.
struct HpDetectionEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        if (!host->getScene()) return;
        effect->setVariable("RecoveryHpOver", true);
        std::vector<Id> allies;
        for (const auto& ally : host->getScene()->getBattleObjectListWithType(host, TARGET_ALLY))
            allies.push_back(ally->getId());
        listen(*effect, *host, ev::AttackDamageCommited,
               [allies](GeneralGameObject& host, GameEffect& effect, BattleAttack&) {
                   for (const Id ally : allies) help(host, effect, ally);
               });
        listen(*effect, *host, ev::RecoveryHpOver, [](GeneralGameObject&, GameEffect& effect, BattleAttack&) {
            effect.setVariable("RecoveryHpOver", true);
        });
    }

 private:
    static void help(GeneralGameObject& host, GameEffect& effect, Id allyId) {
        const auto ally = findObject<GeneralGameObject>(allyId);
        if (!flag(effect, "RecoveryHpOver") || !ally || !ally->isActive()) return;
        const float hpMax = ally->getNumber("hpMax");
        auto* partner = dynamic_cast<GamePartner*>(&host);
        if (!partner || hpMax <= 0 || ally->getHp() / hpMax >= float(strictReal(effect, "hpRatio1"))) return;
        auto* spell = partner->findGameSpell(strictWhole(effect, "spellTmpId"));
        if (!spell || !spell->isCoolDown()) return;
        partner->orderSpell(spell);
        spell->ownerExtraId = allyId;
        effect.setVariable("RecoveryHpOver", false);
    }
};

// A buff in need, at most once a beat.
struct HpDetectionTriggerBuffEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        effect->setVariable("coolDown", true);
        effect->setHeartBeatEnable(false);
        listenToHost(*effect, *host, ev::AttackDamageCommited, [](GeneralGameObject& host, GameEffect& effect) {
            const float life = host.getHpPercent();
            if (life <= 0 || life > strictReal(effect, "hpRatio")) return;
            if (!flag(effect, "coolDown", true) || !apply(newBuff(strictWhole(effect, "effectInfoId"), &host), host))
                return;
            effect.setVariable("coolDown", false);
            effect.setHeartBeatEnable(true);
            effect.startNextHeartbeat();
        });
    }
    void heartbeat(GeneralGameObject*, GameEffect* effect) const override {
        effect->setVariable("coolDown", true);
        effect->setHeartBeatEnable(false);
    }
};

// A boss that stops at fixed shares of its life, out of reach for a moment, and casts a spell at each. One that was
// below already is raised to it.
struct BossKing1HpAdjustEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::DefendDamageFixed,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         auto* boss = dynamic_cast<GameMonster*>(&host);
                         if (boss && boss->isLive()) stopAtShare(*boss, effect, attack);
                     });
    }

 private:
    static void stopAtShare(GameMonster& boss, GameEffect& effect, BattleAttack& attack) {
        const int index = strictWhole(effect, "curHpRatioIndx"), count = strictWhole(effect, "hpRatioCount");
        if (count < index) return;
        const float share = strictReal(effect, ("hpRatio" + std::to_string(index)).c_str());
        const float allowed = boss.getHp() - boss.getMaxHp() * share;
        if (attack.getDamage() <= allowed) return;
        attack.setDamage(allowed);
        if (auto* spell = boss.findGameSpell(strictWhole(effect, "spellTmpId"))) {
            apply(newEffect(ServerConfigTemplate::getInstance()->hpTriggerDamageImmuneEffectId, &boss), boss);
            boss.setNextSpell(spell);
            boss.setMonsterState(MONSTERSTATE_STAND);
            boss.setMonsterState(MONSTERSTATE_ATTACK);
        }
        if (count > index)
            effect.setVariable("curHpRatioIndx", index + 1);
        else
            end(effect);
    }
};

}  // namespace

void registerHealingEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<PoisonOfKissEffectLogic>("PoisonOfKissEffectLogic");
    effects.add<SeriousInjuryEffectLogic>("SeriousInjuryEffectLogic");
    effects.add<ToxicLepidopterEffectLogic>("ToxicLepidopterEffectLogic");
    effects.add<TraumaEffectLogic>("TraumaEffectLogic");
    effects.add<HpDetectionEffectLogic>("HpDetectionEffectLogic");
    effects.add<HpDetectionTriggerBuffEffectLogic>("HpDetectionTriggerBuffEffectLogic");
    effects.add<BossKing1HpAdjustEffectLogic>("BossKing1HpAdjustEffectLogic");
}

}  // namespace qd
