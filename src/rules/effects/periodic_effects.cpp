// Effects that hurt or heal on each beat.
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/avatar/GameAvatar.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

struct AutoRecoverByPercentEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const float ratio = static_cast<float>(strictReal(*effect, "ratio"));
        host->setHp(host->getHp() + host->getNumber("hpMax") * ratio, true);
        if (auto* avatar = dynamic_cast<GameAvatar*>(host)) avatar->recoverBullectCount(ratio);
    }
};

struct ContinueHpReduceEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto step = named<GameAction>(*effect, "actionId");
        if (!step) return DebugLog("ContinueHpReduceEffectLogic::heartbeat action nil");
        strikeByStack(*step, *effect, *host);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { takeAction(*effect); }
};

// Burns all enemies round its host.
struct AreaHpReduceEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto step = named<GameAction>(*effect, "actionId");
        const auto radius = findReal(*effect, "radius");
        if (!step || !radius || !effect->getCaster()) return;
        for (const auto& enemy : enemiesInCircle(*effect->getCaster(), host->getGamePosition(), *radius))
            strikeByStack(*step, *effect, *enemy);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { takeAction(*effect); }
};

struct DamageOverTimeLogic : EffectLogic {
    bool canCastTo(const GeneralGameObject* host, const GameEffect* effect) const override {
        return effect->getCaster() && effect->getCaster()->checkTargetType(host, TARGET_ENEMY);
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto step = named<GameAction>(*effect, "actionId");
        if (step && named<GameSpell>(*effect, "spellId")) strike(*step, *host);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { takeAction(*effect); }
};

// Only its eye is calm.
struct CherryStormEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject*, GameEffect* effect) const override {
        const auto spell = spellOf(*effect);
        if (!spell) return;
        const GamePosition eye{float(strictReal(*effect, "posX")), 0, float(strictReal(*effect, "posZ"))};
        for (const auto& enemy : enemiesOf(*spell->getOwner()))
            if (groundDistance(enemy->getGamePosition(), eye) > strictReal(*effect, "stormRange"))
                strike(*spell, *enemy, strictReal(*effect, "damageRatio"));
    }
};

// A ball of lightning, itself a monster.
struct ElectricBallArcEffectLgic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto spell = spellOf(*effect);
        if (!spell) return;
        for (const auto& enemy :
             enemiesInCircle(*spell->getOwner(), host->getGamePosition(), strictReal(*effect, "range")))
            strike(*spell, *enemy, strictReal(*effect, "ratio"));
    }
    void onFinished(GeneralGameObject* host, GameEffect*) const override {
        if (auto* monster = dynamic_cast<GameMonster*>(host)) monster->setMonsterState(MONSTERSTATE_DEATH);
    }
};

struct FullAttackEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto spell = spellOf(*effect);
        if (!spell) return;
        const GeneralGameObject& owner = *spell->getOwner();
        for (const auto& enemy : enemiesInCircle(owner, owner.getGamePosition(), whole(*spell, "castRange"))) {
            strike(*spell, *enemy);
            emit(*host, ev::PlayWoundAnimation, *enemy);
        }
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { effect->removeVariable("spellId"); }
};

}  // namespace

void registerPeriodicEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<AutoRecoverByPercentEffectLogic>("AutoRecoverByPercentEffectLogic");
    effects.add<ContinueHpReduceEffectLogic>("ContinueHpReduceEffectLogic");
    effects.add<AreaHpReduceEffectLogic>("AreaHpReduceEffectLogic");
    effects.add<DamageOverTimeLogic>("DamageOverTimeLogic");
    effects.add<CherryStormEffectLogic>("CherryStormEffectLogic");
    effects.add<ElectricBallArcEffectLgic>("ElectricBallArcEffectLgic");
    effects.add<FullAttackEffectLogic>("FullAttackEffectLogic");
}

}  // namespace qd
