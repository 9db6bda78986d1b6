// Effects that wait for a blow, dealt or taken, and answer it.
#include <algorithm>

#include "Classes/Template/EffectTemplate.h"
#include "core/random.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

GameSpell* spellOf(const BattleAttack& attack) {
    const auto* cast = dynamic_cast<const SpellAttack*>(&attack);
    return cast ? cast->getSpell() : nullptr;
}

struct BeAttackEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommited,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack&) {
                         if (const int spell = strictWhole(effect, "castSpellTmplId"))
                             emit(host, ev::PassiveSkill, {host.getId(), spell});
                     });
    }
};

// By chance, and not again before the next beat; then it comes before the partner's own choice.
struct HavocFlashEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommited,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack&) {
                         auto* partner = dynamic_cast<GamePartner*>(&host);
                         auto* spell = partner ? partner->findGameSpell(strictWhole(effect, "spellTmplId")) : nullptr;
                         if (!spell || !spell->isCoolDown() || !flag(effect, "coolDown", true)) return;
                         if (!dice(strictReal(effect, "ratio"))) return;
                         partner->orderSpell(spell);
                         effect.setVariable("coolDown", false);
                         effect.onReset();
                     });
    }
    void heartbeat(GeneralGameObject*, GameEffect* effect) const override { effect->setVariable("coolDown", true); }
};

struct DamageIncreasingEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        effect->setVariable("count", 1);
        listen(*effect, *host, ev::DamageIncreasingEvent, [](GeneralGameObject& host, GameEffect& effect) {
            const AnyValue& multiple = effect.getVariable("damageMultiple");
            const float step = multiple.isNull() ? 2 : multiple.getFloatValue();
            const int count = strictWhole(effect, "count");
            if (BaseValue* cell = host.get("damageAddPercent"))
                setAttributePart(cell, AttributePart::Base, attributeNumber(cell) + (count - 1) * step);
            effect.setVariable("count", count + 1);
        });
    }
};

// May stop a blow altogether.
struct DamageResistEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::DefendBegin,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const auto chance = findReal(effect, "ratio");
                         if (chance && !dice(*chance)) return;
                         attack.data->damageImmune->setValue(true);
                         showHit(effect, host, attack);
                     });
    }
};

struct ReboundEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommited,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         if (isReaction(attack) || !attack.getOwner()->isCanAttacked()) return;
                         const float amount = attack.getDamage() * float(strictReal(effect, "ReboundPercentRatio", 1)) *
                                              effect.getStackNum();
                         post(new ReboundAttack(&host, attack.getOwner(), amount, DAMAGE_PHYSICAL));
                     });
    }
};

constexpr float nothing = 0.0001f;

struct ReboundAttrEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommited,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const float amount = host.getNumber("reboundDamage") * levelStrength(effect);
                         if (isReaction(attack) || amount < nothing || !attack.getOwner()->isCanAttacked()) return;
                         post(new ReboundAttack(&host, attack.getOwner(), amount, DAMAGE_PHYSICAL));
                     });
    }
};

// Part of a blow also reaches those who stand near its target.
struct SpurtingEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(
            *effect, *host, ev::AttackDamageCommit,
            [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                const float rate = host.getNumber("rangeAttackRate") * levelStrength(effect);
                if (isReaction(attack) || rate < nothing) return;
                if (!dice(effect.getVariable("triggerRatio").getDoubleValue())) return;
                const GamePosition centre = attack.getTarget()->getGamePosition();
                for (const auto& enemy : enemiesInCircle(host, centre, effect.getVariable("radius").getFloatValue())) {
                    if (enemy == attack.getTarget()) continue;
                    auto* splash = new NoCalBattleAttack(&host, enemy, attack.getCalculatedDamage() * rate);
                    splash->setDamagePropertyType(ATTACK_SPLASH);
                    post(splash);
                }
            });
    }
};

// Its last breath is a spell, in place of the ordinary death.
void castWhenDying(GeneralGameObject& host, GameEffect& effect) {
    const Id spellId = effect.getVariable("GameSpellId").getLongValue();
    if (!spellId) return;
    constexpr int byItsSpell = -1;
    if (auto* monster = dynamic_cast<GameMonster*>(&host)) monster->setDeathType(byItsSpell);
    castAtOnce(host, findObject<GameSpell>(spellId), spellId, host.getId());
}

struct SelfExplosionEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackKilled, castWhenDying);
    }
};

struct DeathCastPoisonEffectLogic : SelfExplosionEffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        SelfExplosionEffectLogic::onLoaded(host, effect);
        listen(*effect, *host, ev::MonsterDieBegin,
               [](GeneralGameObject& host, GameEffect& effect, GameMonster& dying) {
                   if (&dying == &host) castWhenDying(host, effect);
               });
    }
};

struct TriggerSpellEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommit,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const GameSpell* spell = spellOf(attack);
                         const int next = strictWhole(effect, "castSpellTmplId");
                         if (!spell || !next ||
                             spell->getTmplId() != static_cast<uint32_t>(strictWhole(effect, "triggerSpellTmplId")))
                             return;
                         emit(host, ev::TriggerSpell, {host.getId(), next});
                     });
    }
};

// While a monster lives, the avatar may use its spell.
struct ControlTemporarySpellEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        GameAvatar* avatar = avatarOf(*host);
        if (!avatar) return;
        avatar->setTemporaryTmpId(strictWhole(*effect, "spellTmpId"));
        if (auto* spell = avatar->getTemporarySpell()) emit(*host->getScene(), ev::addTemporarySpell, *spell);
        whenItDies(*effect, *host, [](GeneralGameObject& host, GameEffect& effect) {
            GameAvatar* avatar = avatarOf(host);
            if (!avatar || isLentByAnother(host, strictWhole(effect, "spellTmpId"))) return;
            avatar->destroyTemporarySpell();
            emit(*avatar, ev::removeTemporarySpell);
        });
    }
    void onUnloaded(GeneralGameObject*, GameEffect*) const override {
        DebugLog("ControlTemporarySpellEffectLogic-unwatchTarget: MonsterDie");
    }

 private:
    static GameAvatar* avatarOf(const GeneralGameObject& host) {
        const GameInstance* instance = instanceOf(host);
        return instance ? instance->getAvatar() : nullptr;
    }

    static bool isLentByAnother(const GeneralGameObject& host, int spellTmplId) {
        bool isLent = false;
        host.getScene()->forEachBattleObject([&](const GeneralGameObject* other) {
            if (other == &host) return;  // the dead have no effects
            for (const auto& effect : other->getGameEffectList())
                isLent |= effect->getTemplate()->logicType == "ControlTemporarySpellEffectLogic" &&
                          strictWhole(*effect, "spellTmpId") == spellTmplId;
        });
        return isLent;
    }
};

// A flash, and the host stands behind whom it struck.
struct CramponWaveEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommit,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const GameSpell* spell = spellOf(attack);
                         if (!spell || spell->getTmplId() != static_cast<uint32_t>(strictWhole(effect, "spellTmplId")))
                             return;
                         if (attack.getTarget()->isActive()) {
                             const int flash = strictWhole(effect, "flashResId");
                             showFlash(flash, host.getGamePosition(),
                                       [=, host = host.getId(), target = attack.getTarget()->getId()] {
                                           stepBehind(host, target, flash);
                                       });
                         }
                         end(effect);
                     });
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override {
        if (const auto spell = named<GameSpell>(*effect, "spellId")) spell->setVariable("finish", true);
    }

 private:
    static void showFlash(int resId, const GamePosition& at, std::function<void()> then) {
        EffectShow flash;
        flash.resId = resId;
        flash.start = "stand";
        flash.at = at;
        flash.onComplete = std::move(then);
        show(flash);
    }
    static void stepBehind(Id hostId, Id targetId, int flash) {
        const auto host = findObject<GeneralGameObject>(hostId), target = findObject<GeneralGameObject>(targetId);
        if (!host || !target || !target->isActive()) return;
        GamePosition at = target->getGamePosition();
        at.x -= target->getOrientation() * host->getBoxSize().x;
        host->setOrientation(target->getOrientation());
        moveTo(*host, at);
        showFlash(flash, at, nullptr);
    }
};

// Heals by the damage it deals, with any blow or with one spell only.
struct HpRecoveryEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::AttackDamageCommit,
                     [](GeneralGameObject& host, GameEffect& effect, BattleAttack& attack) {
                         const Id onlyWith = effect.getVariable("spellId").getLongValue();
                         if (onlyWith && (!spellOf(attack) || spellOf(attack)->getId() != onlyWith)) return;
                         host.setHp(std::min(host.getHp() + attack.getDamage(), host.getNumber("hpMax")), true);
                         emit(host, ev::EventHpSupplyLogic, {host.getId(), attack.getDamage()});
                     });
    }
};

struct RecoveryTauntEffectLogic : HpRecoveryEffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        HpRecoveryEffectLogic::onLoaded(host, effect);
        anger(*host, *effect, threat);
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        if (host->isActive()) anger(*host, *effect, -threat);
    }

 private:
    static constexpr int threat = 5000000;
    static void anger(GeneralGameObject& host, const GameEffect& effect, int amount) {
        provoke(host, effect, amount, "RecoveryTauntEffectLogic");
    }
};

}  // namespace

void registerReactionEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<BeAttackEffectLogic>("BeAttackEffectLogic");
    effects.add<HavocFlashEffectLogic>("HavocFlashEffectLogic");
    effects.add<DamageIncreasingEffectLogic>("DamageIncreasingEffectLogic");
    effects.add<DamageResistEffectLogic>("DamageResistEffectLogic");
    effects.add<ReboundEffectLogic>("ReboundEffectLogic");
    effects.add<ReboundAttrEffectLogic>("ReboundAttrEffectLogic");
    effects.add<SpurtingEffectLogic>("SpurtingEffectLogic");
    effects.add<SelfExplosionEffectLogic>("SelfExplosionEffectLogic");
    effects.add<DeathCastPoisonEffectLogic>("DeathCastPoisonEffectLogic");
    effects.add<TriggerSpellEffectLogic>("TriggerSpellEffectLogic");
    effects.add<ControlTemporarySpellEffectLogic>("ControlTemporarySpellEffectLogic");
    effects.add<CramponWaveEffectLogic>("CramponWaveEffectLogic");
    effects.add<HpRecoveryEffectLogic>("HpRecoveryEffectLogic");
    effects.add<RecoveryTauntEffectLogic>("RecoveryTauntEffectLogic");
}

}  // namespace qd
