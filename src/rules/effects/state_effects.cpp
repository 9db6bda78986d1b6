// Effects that change what a fighter can do for as long as they last: single attributes, flags, stun, prisons, taunts.
#include <cmath>
#include <vector>

#include "Classes/Template/EffectTemplate.h"
#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// Switches a flag on or off, and back when it ends.
class FlagEffect : public EffectLogic {
 public:
    FlagEffect(const char* name, bool value) : name(name), value(value) {}
    void updateTarget(GeneralGameObject* host, GameEffect*) const override { setAttributeFlag(host->get(name), value); }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { setAttributeFlag(host->get(name), !value); }

 private:
    const char* const name;
    const bool value;
};

// Adds a parameter to parts of attributes.
struct Change {
    const char* attribute;
    AttributePart part;
    const char* parameter;
    bool perStack = false;
};

class ChangeEffect : public EffectLogic {
 public:
    explicit ChangeEffect(std::vector<Change> changes) : changes(std::move(changes)) {}
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        for (const Change& change : changes) {
            const float amount = strictReal(*effect, change.parameter) * (change.perStack ? effect->getStackNum() : 1);
            addToAttribute(host->get(change.attribute), change.part, amount);
        }
    }

 private:
    const std::vector<Change> changes;
};

void setBase(GeneralGameObject& host, const char* attribute, double (*make)(double now, double parameter),
             double parameter) {
    BaseValue* cell = host.get(attribute);
    if (cell) setAttributePart(cell, AttributePart::Base, make(attributeNumber(cell), parameter));
}

struct ReduceArmorEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (const auto ratio = findReal(*effect, "reduceRatio"))
            setBase(*host, "armor", [](double now, double share) { return now * (1 - share); }, *ratio);
    }
};

struct HuntEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        setAttributeFlag(host->get("needBullet"), false);
        setAttributePart(host->get("shootSection"), AttributePart::Base, strictWhole(*effect, "shootSection"));
    }
};

struct ViolentEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect*) const override { emit(*host, ev::violentBomb); }
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (const auto ratio = findReal(*effect, "damageRatio"))
            setBase(*host, "damageAddPercent", [](double now, double more) { return now + more; }, *ratio);
        setAttributeFlag(host->get("needBullet"), false);
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { host->unwatchTarget(host, ev::violentBomb); }
};

// A frenzy that heals, hurries, and ends when its host fires.
struct YaViolentEffectLogic : ChangeEffect {
    YaViolentEffectLogic()
        : ChangeEffect({{"physicalResistPercent", AttributePart::BaseAdd, "damageResistPercent"},
                        {"fireResistPercent", AttributePart::BaseAdd, "damageResistPercent"},
                        {"coldResistPercent", AttributePart::BaseAdd, "damageResistPercent"},
                        {"lightingResistPercent", AttributePart::BaseAdd, "damageResistPercent"},
                        {"acidResistPercent", AttributePart::BaseAdd, "damageResistPercent"},
                        {"speed", AttributePart::BasePer, "speedRatio"}}) {}
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        constexpr int debuff = 2;
        host->clearGameEffectByType(debuff);
        listen(*effect, *host, ev::WeaponStartFire,
               [](GeneralGameObject&, GameEffect& effect, WeaponStep&) { end(effect); });
        EffectShow wind;
        wind.resId = strictWhole(*effect, "resId");
        wind.loop = text(*effect, "aniName");
        wind.on = host->getId();
        wind.name = "wind";
        wind.offset = {host->getBoxSize().x, 0};
        wind.whileSteering = true;
        show(wind);
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (const auto spell = spellOf(*effect))
            post(new RecoveryHpBattleAttack(spell, host, strictReal(*effect, "recoveryHpRatio")));
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        endShow(host->getId(), "wind");
        apply(newBuff(strictWhole(*effect, "effectInfoId"), host), *host);
    }
};

struct StunEffectLogic : EffectLogic {
    bool canCastTo(const GeneralGameObject* host, const GameEffect*) const override {
        return host && host->isActive() && !host->isBeExternalControl();
    }
    void updateTarget(GeneralGameObject* host, GameEffect*) const override {
        setAttributeFlag(host->get("stun"), true);
    }
    void onLoaded(GeneralGameObject* host, GameEffect*) const override {
        if (host->isBeExternalControl() || !host->isActive()) return;
        if (auto* avatar = dynamic_cast<GameAvatar*>(host)) avatar->setAvatarState(AVATARSTATE_STUN);
        if (auto* partner = dynamic_cast<GamePartner*>(host)) partner->setPartnerState(PARTNERSTATE_STUN);
        auto* monster = dynamic_cast<GameMonster*>(host);
        if (monster && monster->getMonsterState() != MONSTERSTATE_SWITCHPHASE)
            monster->setMonsterState(MONSTERSTATE_STUN);
    }
    // The longest of several lets go. The flag falls with the values, a moment later, so that a broken reload begins
    // anew.
    void onUnloaded(GeneralGameObject* host, GameEffect* ended) const override {
        const auto isAnotherStun = [&](GameEffect* other) {
            return other != ended && other->getTemplate()->logicType == ended->getTemplate()->logicType;
        };
        if (host->isBeExternalControl() || !host->getGameEffectList(isAnotherStun).empty()) return;
        if (auto* avatar = dynamic_cast<GameAvatar*>(host); avatar && avatar->getAvatarState() == AVATARSTATE_STUN) {
            avatar->setAvatarState(AVATARSTATE_STAND);
            if (avatar->getCurrentWeapon()) avatar->getCurrentWeapon()->setState(WEAPON_STAND);
        }
        if (auto* partner = dynamic_cast<GamePartner*>(host);
            partner && partner->getPartnerState() == PARTNERSTATE_STUN)
            partner->setPartnerState(PARTNERSTATE_STAND);
        if (auto* monster = dynamic_cast<GameMonster*>(host);
            monster && monster->getMonsterState() == MONSTERSTATE_STUN)
            monster->setMonsterState(MONSTERSTATE_STAND);
    }
};

// Lets a monster drift to its target while it attacks.
struct WhirlwindEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect*) const override {
        setAttributeFlag(host->get("attackMovable"), true);
    }
    void heartbeat(GeneralGameObject* host, GameEffect*) const override {
        const auto* target = host->getDefaultTarget();
        if (!target) return;
        const GamePosition &from = host->getGamePosition(), &to = target->getGamePosition();
        const float dx = to.x - from.x, dz = to.z - from.z, distance = std::hypot(dx, dz);
        host->setVelocity(distance > 0 ? Point2D{dx / distance, dz / distance} : Point2D{});
    }
};

struct IcePrisonEffectLogic : EffectLogic {
    bool canCastTo(const GeneralGameObject* host, const GameEffect* effect) const override {
        return EffectLogic::canCastTo(host, effect) && canBeHeld(*host);
    }
    void updateTarget(GeneralGameObject* host, GameEffect*) const override {
        setAttributeFlag(host->get("movable"), false);
    }
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        host->stand();
        forceMove(*host, "StopMoveControlLogic", {}, effect->getId());
        EffectShow ice;
        ice.resId = strictWhole(*effect, "resId");
        ice.start = text(*effect, "startAni");
        ice.loop = text(*effect, "loopAni");
        ice.end = text(*effect, "endAni");
        ice.name = nameOfIce(*host);
        ice.at = host->getGamePosition();
        show(ice);
        whenItDies(*effect, *host, [](GeneralGameObject&, GameEffect& effect) { end(effect); });
    }
    void onUnloaded(GeneralGameObject* host, GameEffect* effect) const override {
        letGo(*host, effect->getId());
        endShow(0, nameOfIce(*host));
    }

 private:
    static std::string nameOfIce(const GeneralGameObject& host) { return "icePrison" + host.getStringId(); }
};

// "ImprisonOverTimeHappened" tells the views whom a rose holds.
void tellImprisoned(const GameEffect& effect, GeneralGameObject& target, Id prisonId, bool isBelow) {
    AnyDict record;
    record.insert("casterId", effect.getCaster() ? effect.getCaster()->getId() : 0);
    record.insert("targetId", target.getId());
    record.insert("imprisonEffectId", prisonId);
    for (const char* name : {"roseResId", "duration", "actionShow", "actionStand", "actionDeath"})
        record.insert(name, effect.getVariable(name));
    if (isBelow) record.insert("aniPosDown", true);
    emit(target, ev::ImprisonOverTimeHappened, record);
}

struct ImprisonTargetEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        const auto prison =
            host->isActive() ? newEffect(strictWhole(*effect, "imprisonEffectId"), effect->getCaster()) : nullptr;
        if (!prison) return;
        effect->setVariable("effectId", prison->getId());
        apply(prison, *host);
        tellImprisoned(*effect, *host, prison->getId(), true);
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override {
        if (const auto prison = named<GameEffect>(*effect, "effectId")) end(*prison);
    }
};

struct ImprisonOverTimeEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        if (!host->isActive()) return;
        for (const auto& enemy : enemiesOf(*host)) {
            const auto prison = newEffect(strictWhole(*effect, "imprisonEffectId"), effect->getCaster());
            if (!prison) return;
            apply(prison, *enemy);
            tellImprisoned(*effect, *enemy, prison->getId(), false);
        }
    }
};

// The monster turns on the caster. Each time its attributes are computed it grows angrier; the end takes back one step.
struct TauntedEffectLogic : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override { anger(*host, *effect, threat); }
    void onFinished(GeneralGameObject* host, GameEffect* effect) const override { anger(*host, *effect, -threat); }
    void onCancelled(GeneralGameObject* host, GameEffect* effect) const override { anger(*host, *effect, -threat); }

 private:
    static constexpr int threat = 500000;
    static void anger(GeneralGameObject& host, const GameEffect& effect, int amount) {
        provoke(host, effect, amount, "TauntedEffectLogic");
    }
};

}  // namespace

void registerStateEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    const auto flag = [&](const char* rule, const char* attribute, bool value) {
        effects.addTemplate(rule, std::make_unique<FlagEffect>(attribute, value));
    };
    flag("ImprisonEffectLogic", "movable", false);
    flag("InvincibleEffectLogic", "invincible", true);
    flag("DamageImmuneEffectLogic", "damageImmune", true);
    flag("ControlImmuneEffectLogic", "controlImmune", true);
    effects.addTemplate(
        "SpeedChangeEffectLogic",
        std::make_unique<ChangeEffect>(std::vector<Change>{{"speed", AttributePart::BasePer, "ratio", true}}));
    effects.add<ReduceArmorEffectLogic>("ReduceArmorEffectLogic");
    effects.add<HuntEffectLogic>("HuntEffectLogic");
    effects.add<ViolentEffectLogic>("ViolentEffectLogic");
    effects.add<YaViolentEffectLogic>("YaViolentEffectLogic");
    effects.add<StunEffectLogic>("StunEffectLogic");
    effects.add<WhirlwindEffectLogic>("WhirlwindEffectLogic");
    effects.add<IcePrisonEffectLogic>("IcePrisonEffectLogic");
    effects.add<ImprisonTargetEffectLogic>("ImprisonTargetEffectLogic");
    effects.add<ImprisonOverTimeEffectLogic>("ImprisonOverTimeEffectLogic");
    effects.add<TauntedEffectLogic>("TauntedEffectLogic");
}

}  // namespace qd
