// Shields take damage before the fighter does.
#include <algorithm>

#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// A share of the host's hp, which are counted in 16 bits here.
std::optional<float> shieldSize(const GeneralGameObject& host, const GameEffect& effect) {
    if (effect.getVariable("ShieldPercentRatio").valueType() != value_t::Int || !host.get("hpMax")) return {};
    const auto hp = static_cast<uint16_t>(static_cast<uint32_t>(host.getNumber("hpMax")));
    return float(hp) * strictWhole(effect, "ShieldPercentRatio") * effect.getStackNum() / 100;
}

// "DefendDamageFixed" comes after the damage was worked out and before it is dealt.

// The shield is the fighter's own; the first blow after it is used up ends the effect.
struct ShieldEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        const auto size = shieldSize(*host, *effect);
        if (!size) return;
        host->setShield(*size);
        listenToHost(*effect, *host, ev::DefendDamageFixed,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const float shield = host.getShield(), absorbed = std::min(shield, attack.getDamage());
                         if (shield <= 0) return finish(effect);
                         attack.setDamage(attack.getDamage() - absorbed);
                         host.setShield(shield - absorbed);
                     });
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        host->setShield(0);
        effect->removeVariable("ShieldPercentRatio");
    }
};

struct ShieldAndRecoverAfterBrokenEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::DefendDamageFixed,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const auto shield = findReal(effect, "shield");
                         if (!shield) return;
                         if (*shield > attack.getDamage()) {
                             effect.setVariable("shield", *shield - attack.getDamage());
                             return attack.setDamage(0);
                         }
                         attack.setDamage(attack.getDamage() - *shield);
                         const auto spell = named<GameSpell>(effect, "spellId");
                         if (host.getHp() > attack.getDamage() && spell && spell->getOwner())
                             post(new RecoveryHpBattleAttack(spell, &host, real(*spell, "recoverRatio")));
                         finish(effect);
                     });
    }
};

// A shield whose host moves on while it lasts.
class GuardBossShield : public EffectLogic {
 public:
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        const auto size = shieldSize(*host, *effect);
        if (!size) return;
        effect->setVariable("shield", static_cast<double>(*size));
        onShielded(*host);
        listenToHost(*effect, *host, ev::DefendDamageFixed,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         showHit(effect, host, attack);
                         const double shield = strictReal(effect, "shield");
                         if (shield >= attack.getDamage()) {
                             effect.setVariable("shield", shield - attack.getDamage());
                             return attack.setDamage(0);
                         }
                         attack.setDamage(attack.getDamage() - shield);
                         end(effect);
                         host.stand();
                     });
    }

 protected:
    virtual void onShielded(GeneralGameObject&) const {}
    static float distanceOfBeat(const GameEffect& effect) {
        return effect.getInterval() / 1000.f * static_cast<float>(strictReal(effect, "speed"));
    }
};

// Chases its target.
struct GuardBossShieldEffectLogic : GuardBossShield {
    void onShielded(GeneralGameObject& host) const override {
        if (auto* monster = dynamic_cast<GameMonster*>(&host)) monster->followLockSpell();
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* monster = dynamic_cast<GameMonster*>(host);
        const auto* target = monster ? monster->getCurrentTarget() : nullptr;
        if (!target) return;
        const Range2D reach = monster->getCastRange();
        monster->updateVelocity(target->getGamePosition(), monster->defaultCastRange.x, {reach.x / 2, reach.y / 2});
        const float distance = distanceOfBeat(*effect);
        const Point2D velocity = monster->getVelocity();
        monster->moveBy({velocity.x * distance, velocity.y * distance}, target->getGamePosition());
    }
};

// Walks to the middle of what the player sees.
struct GuardBossPartnerShieldEffectLogic : GuardBossShield {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* partner = dynamic_cast<GamePartner*>(host);
        const GameScene* scene = host->getScene();
        if (!partner || !scene) return;
        const auto [left, right] = visibleXOf(*scene);
        const GamePosition middle{(left + right) / 2, 0, (scene->getGroudDown() + scene->getGroudUp()) / 2};
        partner->updateVelocity_follow(middle);
        constexpr float near = 100;
        const GamePosition& at = host->getGamePosition();
        const float away = groundDistance(middle, at);
        if (away < near) return;
        const float distance = distanceOfBeat(*effect);
        partner->moveBy({(middle.x - at.x) / away * distance, (middle.z - at.z) / away * distance});
    }
};

// Takes a share of a number of blows, and strikes back at each.
struct ElectricBallShieldEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::DefendDamageFixed,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const auto spell = named<GameSpell>(effect, "castSpell");
                         if (!host.isActive() || !spell) return finish(effect);
                         attack.setDamage(attack.getDamage() * (1 - strictReal(effect, "absorbRatio")));
                         strike(*spell, *attack.getOwner());
                         const int left = strictWhole(effect, "absorbCount") - 1;
                         effect.setVariable("absorbCount", left);
                         emit(host, ev::ShieldReduce, {host.getId(), float(left)});
                         if (left <= 0) finish(effect);
                     });
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override {
        if (const auto target = named<GeneralGameObject>(*effect, "castTarget")) {
            endShow(target->getId(), "electricBallShield");
            target->unwatchTarget(target, ev::ShieldReduce);
        }
        for (const char* name : {"absorbCount", "absorbRatio", "castSpell", "castTarget"}) effect->removeVariable(name);
    }
};

}  // namespace

void registerShieldEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<ShieldEffectLogic>("ShieldEffectLogic");
    effects.add<ShieldAndRecoverAfterBrokenEffectLogic>("ShieldAndRecoverAfterBrokenEffectLogic");
    effects.add<GuardBossShieldEffectLogic>("GuardBossShieldEffectLogic");
    effects.add<GuardBossPartnerShieldEffectLogic>("GuardBossPartnerShieldEffectLogic");
    effects.add<ElectricBallShieldEffectLogic>("ElectricBallShieldEffectLogic");
}

}  // namespace qd
