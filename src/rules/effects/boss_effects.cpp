// Effects that script single bosses and their creatures.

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

template <class Fighter>
std::vector<Ref<Fighter>> activeOf(const AnyValue& list) {
    std::vector<Ref<Fighter>> fighters;
    for (const Id id : idsOf(list))
        if (const auto fighter = findObject<Fighter>(id); fighter && fighter->isActive()) fighters.push_back(fighter);
    return fighters;
}

void showBurst(int resId, const std::string& animation, const GamePosition& at, float scale = 1) {
    EffectShow burst = pictureAt(resId, animation, at);
    burst.scale = scale;
    show(burst);
}

// The butterflies: each one's death hurts those near it; while they live their master is out of reach.

struct ButterflyDamageEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto spell = spellOf(*effect);
        if (!spell) return;
        for (const auto& enemy :
             enemiesInCircle(*spell->getOwner(), host->getGamePosition(), strictReal(*effect, "range")))
            strike(*spell, *enemy);
    }
};

struct ButterflyDeathEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        whenItDies(*effect, *host, [](GeneralGameObject& host, GameEffect& effect) {
            if (const auto monitor = named<GameEffect>(effect, "effectId")) {
                AnyValue left = monitor->getVariable("monsterList");  // the same list
                left.erase(AnyValue(host.getId()));
            }
            showBurst(strictWhole(effect, "resId"), text(effect, "aniName"), host.getGamePosition(), 0.5f);
            hurtThoseNear(host, effect);
            end(effect);
            emit(host, ev::ButterflyDeath);
        });
    }

 private:
    static void hurtThoseNear(GeneralGameObject& host, GameEffect& effect) {
        const auto spell = spellOf(effect);
        if (!spell) return;
        for (const auto& enemy :
             enemiesInCircle(*spell->getOwner(), host.getGamePosition(), strictReal(effect, "range"))) {
            for (const auto& other : enemy->getGameEffectList()) {
                if (other->getTmplId() != uint32_t(strictWhole(effect, "reducedEffectId"))) continue;
                if (other->getStackNum() > 1)
                    other->setStackNum(other->getStackNum() - 1);
                else
                    end(*other);
            }
            strike(*spell, *enemy, strictReal(effect, "damageRatio"));
        }
    }
};

struct ButterflyDeathMonitorEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listen(*effect, *host, ev::ButterflyDeath, [](GeneralGameObject& host, GameEffect& effect) {
            if (effect.getVariable("monsterList").size() > 0) return;
            apply(newBuff(strictWhole(effect, "effectInfoId"), &host), host);
            end(effect);
        });
    }
    void onFinished(GeneralGameObject* host, GameEffect* effect) const override {
        for (const auto& butterfly : activeOf<GameMonster>(effect->getVariable("monsterList"))) {
            endEffects(*butterfly, strictWhole(*effect, "cancelEffectId"));
            butterfly->setMonsterState(MONSTERSTATE_DEATH);
        }
        returnToBattle(*host);
    }
};

struct ButterflyManWeakEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        host->setCollisionState(true);
        auto* view = viewOf(*host);
        if (!view) return;
        view->setVisible(true);
        view->play(text(*effect, "weakAniName"), true);
    }
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        for (const char* name : {"physicalDamageBeAddPercent", "fireDamageBeAddPercent", "coldDamageBeAddPercent",
                                 "lightingDamageBeAddPercent", "acidDamageBeAddPercent"})
            addToAttribute(host->get(name), AttributePart::BaseAdd, strictReal(*effect, "damageBeAddPercent"));
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { letGo(*host, host->getId()); }
};

// A creature that dashes to its target and strikes when it is there.

bool hasArrived(const GameMonster& monster, const GeneralGameObject& target, const GameEffect& effect) {
    const float radius = effect.getVariable("attackRadius").getFloatValue();
    return groundDistance(monster.getGamePosition(), target.getGamePosition()) < radius;
}

struct DashSpeedupEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        addToAttribute(host->get("speed"), AttributePart::BasePer, strictReal(*effect, "ratio"));
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* monster = dynamic_cast<GameMonster*>(host);
        auto* target = monster ? monster->getDefaultTarget() : nullptr;
        if (!target || !target->isActive()) return;
        monster->updateVelocity(target->getGamePosition(), monster->defaultCastRange.x, {});
        if (!hasArrived(*monster, *target, *effect)) return;
        auto* spell = monster->findGameSpell(strictWhole(*effect, "nextSpellTmplId"));
        if (spell) monster->setNextSpell(spell);
        monster->currentTargetId = target->getId();
        monster->setMonsterState(MONSTERSTATE_ATTACK);
        if (spell) castAtOnce(*monster, spell, spell->getId(), 0);
        end(*effect);
    }
    void onFinished(GeneralGameObject* host, GameEffect*) const override { host->stand(); }
};

struct DashCreepEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        auto* monster = dynamic_cast<GameMonster*>(host);
        auto* target = monster ? monster->getDefaultTarget() : nullptr;
        if (!target || !target->isActive() || !hasArrived(*monster, *target, *effect)) return;
        monster->setNextSpell(monster->findGameSpell(strictWhole(*effect, "nextSpellId")));
        monster->attack(target->getId());
        end(*effect);
    }
    void onFinished(GeneralGameObject* host, GameEffect*) const override { host->stand(); }
};

// A shell of ice: it hurts its host, and bursts with it.
struct GlacierEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        EffectShow shell;
        shell.resId = strictWhole(*effect, "resId");
        shell.loop = text(*effect, "aniName");
        shell.on = host->getId();
        shell.name = mark;
        shell.offset = {0, 300};
        shell.scale = 2;
        show(shell);
        whenItDies(*effect, *host, [](GeneralGameObject& host, GameEffect& effect) {
            showBurst(strictWhole(effect, "explosionResId"), text(effect, "explosionAniName"), host.getGamePosition());
            explode(effect);
            end(effect);
        });
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (const auto spell = named<GameSpell>(*effect, "spellId"))
            strike(*spell, *host, strictReal(*effect, "damageRatio"));
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { endShow(host->getId(), mark); }

 private:
    static constexpr const char* mark = "glacierAni";
    static void explode(GameEffect& effect) {
        const auto spell = spellOf(effect);
        if (!spell) return;
        const GamePosition& at = spell->getOwner()->getGamePosition();
        const float side = strictReal(effect, "range");
        for (const auto& enemy : enemiesInRectangle(*spell->getOwner(), at.x - side / 2, at.z - side / 2, side, side))
            strike(*spell, *enemy, strictReal(effect, "explosionRatio"));
    }
};

// A partner frozen while it is reborn.
struct FrozenNirvanaEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        EffectShow ice;
        ice.resId = strictWhole(*effect, "resId");
        ice.start = text(*effect, "startAnimation");
        ice.loop = text(*effect, "loopAnimation");
        ice.end = text(*effect, "endAnimation");
        ice.on = host->getId();
        ice.name = mark;
        ice.timeScale = strictReal(*effect, "timeScale", 1);
        show(ice);
    }
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        addAttributeGroup(*effect, *host, effect->getStackNum());
        setAttributeFlag(host->get("frozen"), true);
    }
    void onFinished(GeneralGameObject* host, GameEffect*) const override {
        if (!host->isActive()) return;
        host->setHp(host->getNumber("hpMax"), true);
        auto* partner = dynamic_cast<GamePartner*>(host);
        if (!partner) return;
        const PartnerState state = partner->getPartnerState();
        if (state == PARTNERSTATE_ATTACK || state == PARTNERSTATE_CORRECTNESS) partner->stand();
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { endShow(host->getId(), mark); }

 private:
    static constexpr const char* mark = "FrozenNirvana";
};

// A boss hides behind its copies. When all are dead it is back; when its time is up they strike.
struct MultipleSelfCountDownEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listen(*effect, *host, ev::MonsterDie, [](GeneralGameObject& host, GameEffect& effect, GameMonster&) {
            if (!activeOf<GameMonster>(effect.getVariable("monsterList")).empty()) return;
            returnToBattle(host);
            passOn(effect, host, "stun1EffectId");
            if (auto* view = viewOf(host)) view->play(text(effect, "showAnimation"), false, 1);
            end(effect);
            host.removeVariable("backstabShow");
        });
    }
    void onFinished(GeneralGameObject* host, GameEffect* effect) const override {
        const auto copies = activeOf<GameMonster>(effect->getVariable("monsterList"));
        if (copies.empty() || !host->getScene()) return;
        const auto victims = host->getScene()->getBattleObjectListWithType(host, TARGET_ENEMY);
        for (size_t i = 0; i < victims.size(); ++i) {
            const auto stun = newEffect(strictWhole(*effect, "stun2EffectId"), effect->getCaster());
            if (apply(stun, *victims[i])) victims[i]->setVariable("stunId", stun->getId());
            if (i < copies.size()) orderToStrike(*copies[i], *effect, "backstabTargetId", victims[i]->getId());
        }
        for (size_t i = victims.size(); i < copies.size(); ++i)
            orderToStrike(*copies[i], *effect, "backstabDead", true);
    }

 private:
    static void orderToStrike(GameMonster& copy, const GameEffect& effect, const char* name, const AnyValue& value) {
        copy.setVariable(name, value);
        auto* spell = copy.isActive() ? copy.findGameSpell(strictWhole(effect, "spellId")) : nullptr;
        if (!spell) return;
        copy.setNextSpell(spell);
        copy.setMonsterState(MONSTERSTATE_STAND);
        copy.setMonsterState(MONSTERSTATE_ATTACK);
    }
};

struct PartnerMultipleSelfCountDownEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listen(*effect, *host, ev::PartnerDeath, [](GeneralGameObject& host, GameEffect& effect, GamePartner& dead) {
            for (const Id id : idsOf(effect.getVariable("partnerList"))) {
                if (id != dead.getId()) continue;
                dead.setPartnerState(PARTNERSTATE_NONE);
                if (BattleView::running()) BattleView::running()->temporaryPartner(id, false);
            }
            if (!activeOf<GamePartner>(effect.getVariable("partnerList")).empty()) return;
            comeBack(host);
            end(effect);
        });
    }
    void onFinished(GeneralGameObject* host, GameEffect* effect) const override {
        dismissCopies(*effect);
        comeBack(*host);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { dismissCopies(*effect); }

 private:
    static void dismissCopies(GameEffect& effect) {
        auto* world = GameWorld::getInstance();
        const auto ids = idsOf(effect.getVariable("partnerList"));
        effect.removeVariable("partnerList");
        for (const Id id : ids) {
            if (BattleView::running()) BattleView::running()->temporaryPartner(id, false);
            const auto copy = findObject<GamePartner>(id);
            if (!copy) continue;
            copy->stand();
            copy->die();
            world->destroyGamePartner(id);
            world->removeGameObject(id);
        }
    }

    static void comeBack(GeneralGameObject& host) {
        returnToBattle(host);
        const GameInstance* instance = instanceOf(host);
        GameAvatar* avatar = instance ? instance->getAvatar() : nullptr;
        if (!avatar) return;
        avatar->clearPartnerPosList();
        moveTo(host, avatar->getPartnerNearPos());
    }
};

}  // namespace

void registerBossEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<ButterflyDamageEffectLogic>("ButterflyDamageEffectLogic");
    effects.add<ButterflyDeathEffectLogic>("ButterflyDeathEffectLogic");
    effects.add<ButterflyDeathMonitorEffectLogic>("ButterflyDeathMonitorEffectLogic");
    effects.add<ButterflyManWeakEffectLogic>("ButterflyManWeakEffectLogic");
    effects.add<DashSpeedupEffectLogic>("DashSpeedupEffectLogic");
    effects.add<DashCreepEffectLogic>("DashCreepEffectLogic");
    effects.add<GlacierEffectLogic>("GlacierEffectLogic");
    effects.add<FrozenNirvanaEffectLogic>("FrozenNirvanaEffectLogic");
    effects.add<MultipleSelfCountDownEffectLogic>("MultipleSelfCountDownEffectLogic");
    effects.add<PartnerMultipleSelfCountDownEffectLogic>("PartnerMultipleSelfCountDownEffectLogic");
}

}  // namespace qd
