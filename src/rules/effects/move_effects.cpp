// Effects that take a fighter out of its own control: pulled together, chained, thrown back or up, charmed.
#include <cmath>

#include "Classes/Template/EffectTemplate.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/events.h"

namespace qd {

namespace {

void endWithTheMove(GameEffect& effect, GeneralGameObject& host) {
    listenToHost(effect, host, ev::OnCancel, [](GeneralGameObject&, GameEffect& effect) { end(effect); });
}

void pull(GeneralGameObject& fighter, const VariableContainer& place, float distance, const AnyValue& speed,
          Id holder) {
    copyVariables(place, fighter, {"posX", "posY", "posZ"});
    forceMove(fighter, "MoveToTargetBySpeedLogic", {{"boxX", distance}, {"controlSpeed", speed}}, holder);
}

// Everyone round the caster to one place, which the effect or its spell knows.
struct CirclePull : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto spell = spellOf(*effect);
        if (!spell) return;
        const GeneralGameObject& owner = *spell->getOwner();
        for (const auto& enemy : enemiesInCircle(owner, owner.getGamePosition(), whole(*spell, "castRange")))
            if (enemy->canBeExternalControl())
                pull(*enemy, place(*effect, *spell), host->getBoxSize().x / 2, spell->getParam("controlSpeed"),
                     host->getId());
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override {
        emit(*host, ev::MonsterControlEffectEnd, host->getId());
    }

 private:
    virtual const VariableContainer& place(const GameEffect& effect, const GameSpell& spell) const = 0;
};

struct MonsterControlEffectLogic : CirclePull {
    const VariableContainer& place(const GameEffect& effect, const GameSpell&) const override { return effect; }
};

struct MagneticGrenadeEffectLogic : CirclePull {
    const VariableContainer& place(const GameEffect&, const GameSpell& spell) const override { return spell; }
};

// Arrives at the caster's feet as the effect ends.
struct SteelChainEffectLogic : EffectLogic {
    bool canCastTo(const GeneralGameObject* host, const GameEffect* effect) const override {
        return effect->getCaster() && effect->getCaster()->checkTargetType(host, TARGET_ENEMY);
    }
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        if (!host->canBeExternalControl()) return;
        const float distance = std::abs(effect->getVariable("posX").getFloatValue() - host->getGamePosition().x);
        const float seconds = effect->getDuration() / 1000.f;
        const int speed = seconds > 0 ? static_cast<int>(std::ceil(distance / seconds)) : 0;
        emit(*host, ev::PlayWoundAnimation, *host);
        pull(*host, *effect, 0, speed, effect->getId());
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override { letGo(*host, effect->getId()); }
};

// Away from what hit it.
struct RepelEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        endWithTheMove(*effect, *host);
        if (!host->canBeExternalControl()) return;
        copyVariables(*effect, *host, {"speed", "distance"});
        const auto thrown = named<GeneralGameObject>(*effect, "throwId");
        if (!thrown) return;
        const GamePosition &at = host->getGamePosition(), &from = thrown->getGamePosition();
        const float dx = at.x - from.x, dz = at.z - from.z, length = std::hypot(dx, dz);
        host->setVariable("startX", double(at.x));
        host->setVariable("startZ", double(at.z));
        host->setVariable("moveX", length > 0 ? double(dx / length) : -double(host->getOrientation()));
        host->setVariable("moveZ", length > 0 ? double(dz / length) : 0.);
        forceMove(*host, "RepelControlLogic");
    }
};

struct UpFlyEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        endWithTheMove(*effect, *host);
        host->setVariable("startY", double(host->getGamePosition().y));
        copyVariables(*effect, *host, {"targetId", "flyHeight", "flySpeed", "actionId"});
        forceMove(*host, "UpFlyControlLogic");
    }
};

// Hit again each time it hangs in the air; one that can't be lifted is hit on each beat.
struct MultipleDamageAndHitToAirLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listenToHost(*effect, *host, ev::OnceFloatMoveEnd, [](GeneralGameObject& host, GameEffect& effect) {
            if (!host.isCanAttacked()) return;
            hit(host, effect);
            emit(host, ev::PlayWoundAnimation, host);
        });
        endWithTheMove(*effect, *host);
        if (host->canBeExternalControl()) {
            effect->setVariable("isControlling", true);
            copyVariables(*effect, *host, {"hitTimes", "upSpeed", "downSpeed", "flyTime", "floatTime"});
            forceMove(*host, "MultipleDamageFloatSkyControlLogic");
            emit(*host, ev::PlayWoundAnimation, *host);
        }
        hit(*host, *effect);
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (!flag(*effect, "isControlling") && host->isCanAttacked()) hit(*host, *effect);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { takeAction(*effect); }

 private:
    static void hit(GeneralGameObject& host, GameEffect& effect) {
        if (const auto step = named<GameAction>(effect, "actionId")) strike(*step, host);
    }
};

// Thrown along an arc away from the caster, or from what it threw.
struct BeAttackedFlyEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        endWithTheMove(*effect, *host);
        if (!host->canBeExternalControl()) return;
        Ref<GeneralGameObject> source = named<GeneralGameObject>(*effect, "throwId");
        if (!source) source = effect->getCaster();
        if (!source) return;
        const GamePosition& at = host->getGamePosition();
        const int away = source->getGamePosition().x < at.x ? 1 : -1;
        const double from = at.x, to = from + away * strictWhole(*effect, "flyX"), top = strictWhole(*effect, "flyY");
        // y = start + top - bend * (x - middle)²
        const double middle = (from + to) / 2, half = (to - from) / 2, bend = half != 0 ? top / (half * half) : 0;
        host->setVariable("flyOri", away);
        host->setVariable("startY", at.y);
        host->setVariable("flyA", -bend);
        host->setVariable("flyB", 2 * bend * middle);
        host->setVariable("flyC", at.y + top - bend * middle * middle);
        copyVariables(*effect, *host, {"flySpeed"});
        forceMove(*host, "BeAttackedFlyControlLogic");
        emit(*host, ev::PlayWoundAnimation, *host);
    }
};

// Held and hurt, then left with something that follows.
struct CharmEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        if (host->canBeExternalControl()) forceMove(*host, "StopMoveControlLogic", {}, effect->getId());
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (const auto spell = named<GameSpell>(*effect, "spellId"))
            strike(*spell, *host, strictReal(*effect, "damageRatio"));
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        letGo(*host, effect->getId());
        passOnBuff(*effect, *host, "effectInfoId");
    }
};

}  // namespace

void registerMoveEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<MonsterControlEffectLogic>("MonsterControlEffectLogic");
    effects.add<MagneticGrenadeEffectLogic>("MagneticGrenadeEffectLogic");
    effects.add<SteelChainEffectLogic>("SteelChainEffectLogic");
    effects.add<RepelEffectLogic>("RepelEffectLogic");
    effects.add<UpFlyEffectLogic>("UpFlyEffectLogic");
    effects.add<MultipleDamageAndHitToAirLogic>("MultipleDamageAndHitToAirLogic");
    effects.add<BeAttackedFlyEffectLogic>("BeAttackedFlyEffectLogic");
    effects.add<CharmEffectLogic>("CharmEffectLogic");
}

}  // namespace qd
