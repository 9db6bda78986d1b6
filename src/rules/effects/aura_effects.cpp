// An aura: one effect gives a buff to every fighter of a side, and takes it back when it ends. Each receiver carries
// an effect of its own that holds its buff.
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

class HoloEffectLogic : public EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        const bool isComplete = strictWhole(*effect, "holoEffectInfoTmplId") != 0 &&
                                strictWhole(*effect, "holoInfluenceEffectTmplId") != 0 &&
                                effect->getVariable("isCastSameCamp").valueType() == value_t::Bool;
        if (!isComplete || !host->getScene()) return;
        for (const auto& fighter : host->getScene()->getBattleObjectListWithType(host, TARGET_SELF | TARGET_ALLY))
            offer(*host, *effect, fighter->getId());
        listen(*effect, *host, ev::MonsterCreated, [](GeneralGameObject& host, GameEffect& effect, MonsterMade& made) {
            offer(host, effect, made.monsterId);
        });
        listen(*effect, *host, ev::PartnerGetUp,
               [](GeneralGameObject& host, GameEffect& effect, GamePartner& up) { offer(host, effect, up.getId()); });
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        emit(*host, ev::RemoveHolo, effect->getId());
    }

    // A fighter takes it when it sees the host as a friend, or, for an aura against enemies, as an enemy.
    static void offer(GeneralGameObject& host, GameEffect& effect, Id receiverId) {
        const auto receiver = findObject<GeneralGameObject>(receiverId);
        const int wanted = flag(effect, "isCastSameCamp") ? TARGET_SELF | TARGET_ALLY : TARGET_ENEMY;
        if (!receiver || !receiver->checkTargetType(&host, wanted)) return;
        emit(*receiver, ev::AddHolo,
             {receiverId, host.getId(), effect.getId(), uint32_t(strictWhole(effect, "holoInfluenceEffectTmplId")),
              uint32_t(strictWhole(effect, "holoEffectInfoTmplId"))});
    }
};

class HoloInfluenceEffectLogic : public EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        const auto buff = newBuff(strictWhole(*effect, "holoEffectInfoTmplId"), effect->getCaster());
        if (apply(buff, *host)) effect->setVariable("holoInfluenceEffectGid", buff->getId());
        listen(*effect, *host, ev::RemoveHolo, [](GeneralGameObject&, GameEffect& effect, Id& source) {
            if (source == Id(effect.getVariable("castEffectId").getLongValue())) end(effect);
        });
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override {
        if (const auto buff = named<GameEffect>(*effect, "holoInfluenceEffectGid")) end(*buff);
    }
};

}  // namespace

void registerAuraEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<HoloEffectLogic>("HoloEffectLogic");
    effects.add<HoloInfluenceEffectLogic>("HoloInfluenceEffectLogic");
}

}  // namespace qd
