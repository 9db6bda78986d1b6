// Stages at the fixed gun: the stick moves the sight, and the partners stand where the gun's record puts them.
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "account/GameAccount.h"
#include "core/geometry.h"
#include "rules/modes/game_modes.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// Does nothing without a screen, so the hooks and spells below can give orders without checking
// for a view.
void orderGun(const GunOrder& order) {
    if (auto* view = BattleView::running()) view->gun(order);
}

// Replaces the shared set-up by one of its own, and leaves manGun open so that a variant can swap
// the gun's widgets while keeping the rest.
struct MachineGunInstanceLogic : StageMode {
    void onInit(GameAvatar*, GameInstance* instance) const override {
        // The record is kept in the instance because the logic itself is shared and const. It may
        // be null, and the hooks that use it return early then.
        instance->gunConfig =
            getTemplate<GunInstanceConfigTemplate>(instance->getLogicParam("gunInstanceConfigTmplId", 0));
        getCurrentGameAccount()->initPartnerLocation();
    }

    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        if (auto* view = BattleView::running()) {
            view->createTriggers();
            view->createAvatar();
            // Partners take the range from the stage before they appear, as they are created last.
            setHatredForAvatarRange(instance->getLogicParam("hatredForAvatarRange"));
            if (instance->getLogicParam("showEndRange").getBoolValue()) view->initEndAniEffect();
            // The gun's place is given in world coordinates and converted here. The avatar must
            // exist already, and the partners follow after the delay.
            manGun(*view, *instance,
                   ConvertFromWorldSpaceToGameSpace({float(instance->getLogicParam("avatarEndX", 0)),
                                                     float(instance->getLogicParam("avatarEndY", 0))}));
            view->createPartner(partnersAfter);
        }
        avatar->calcEffectAttributes();
        const AnyValue& invincible = instance->getLogicParam("invincibleEffectTmplId");
        // Without a whole number as effect id the entry is refused, before hp and shield are
        // reset.
        if (invincible.valueType() != value_t::Int) return false;
        auto* world = GameWorld::getInstance();
        // An effect that can't be created is skipped, and the entry goes on.
        if (const auto effect =
                world->createGameEffect(world->newId(ObjectKind::Effect), invincible.getIntValue(), avatar))
            castAndRegister(effect, avatar);
        // Calculates the attributes once more, now with the effect in place, and then fills the
        // hp.
        startFresh(*avatar);
        return true;
    }

    bool onAvatarExit(GameAvatar*, GameInstance*) const override {
        // Frees the places given out in onInit.
        getCurrentGameAccount()->getPartnerLocations().clear();
        if (auto* view = BattleView::running()) view->createPartner(-1);
        return true;
    }

    void onAvatarForPartnerFollowPos(GameAvatar* avatar, GameInstance* instance) const override {
        if (!instance->gunConfig) return;
        std::vector<GamePosition> places;
        for (const Point2D& place : instance->gunConfig->partnerPos)
            places.push_back({place.x, 0, ConvertFromWorldSpaceToGameSpace(place).y});
        avatar->updatePartnerPosForMachine(places);
    }

    // The shot goes to the view as an order, in place of the events that StageMode sends.
    void onStartShot(GameInstance*) const override { orderGun({.what = GunOrder::startFire}); }
    void onCancelShot(GameInstance*) const override { orderGun({.what = GunOrder::stopFire}); }

    // A thumb near the stick's middle aims finely.
    void onMoveCamera(GameInstance* instance, float seconds) const override {
        auto* view = BattleView::running();
        const GunInstanceConfigTemplate* gun = instance->gunConfig;
        if (!view || !gun) return;
        const CameraView camera = view->camera();
        if (!camera.steerable) return;
        // With a stick radius of 100 and an inner share of 0.3, a thumb up to 30 from the middle
        // uses the inner speeds, and beyond that the outer ones.
        const bool fine = camera.joystickNow <= camera.joystickRadius * gun->innerRadiusPercent;
        // A frame of 1/60 second gives 1 and one of 1/30 gives 2, so the sight covers the same
        // distance per second at either rate.
        const float frames = seconds * 60;  // the speeds are for one of sixty a second
        const CameraMove move = view->moveCamera(
            {camera.aimVelocity.x * (fine ? gun->innerRingCameraMoveSpeedX : gun->outerRingCameraMoveSpeedX) * frames,
             camera.aimVelocity.y * (fine ? gun->innerRingCameraMoveSpeedY : gun->outerRingCameraMoveSpeedY) * frames});
        // Sent only if the camera really moved, for instance not when it is held at an edge. The
        // event carries the new aim, not the distance.
        if (move.moved != Point2D{}) emit(*instance, ev::SetAimPosEvent, Point2D{move.aim});
    }

    int getInstanceLogicType() const override { return RUN_GUN; }

 private:
    // Called from onAvatarEnter when there is a view. The instance is passed for variants that
    // read parameters from it.
    virtual void manGun(BattleView& view, const GameInstance&, Point2D place) const {
        view.initMachineGunInstance(place);
    }

    static void setHatredForAvatarRange(const AnyValue& range) {
        // Goes through locations 0 to 7 and skips the empty ones, so the partners must have their
        // locations from onInit.
        for (int location = 0; location < 8; ++location) {
            // The parameter counts only as a Double. Any other type, or none, gives 1500.
            if (GamePartner* partner = getCurrentGameAccount()->getPartnerWithLocation(location))
                partner->hatredForAvatarRange = range.valueType() == value_t::Double ? range.getFloatValue() : 1500;
        }
    }
};

// For points, against the clock.
struct MGIntegralInstanceLogic : MachineGunInstanceLogic {
    // Adds the time limit from the stage's parameters, 0 if it isn't set. Everything else is
    // inherited.
    void manGun(BattleView& view, const GameInstance& instance, Point2D place) const override {
        view.initMGIntegralInstance(instance.getLogicParam("MGIntegralInstanceTime", 0), place);
    }
};

// For a while the gun fires by itself, at all that the sight covers.
struct LaserAttackLogic : GunInstanceSpellLogic {
    bool canCastTo() const override { return true; }
    void actOn(const GunInstanceSpellObj* spell) const override {
        // All but the attack type comes from the spell's own parameters, so the look and the
        // length are tuned in data. The order carries the duration along, and nothing here ends
        // the attack.
        orderGun({.what = GunOrder::changeAttack,
                  .attackType = 1,
                  .effectResId = spell->getParam("attackEffectResourceId").getIntValue(),
                  .laserResId = spell->getParam("laserResourseId").getIntValue(),
                  .attack = spell->getParam("aniAttack").getStringValue(),
                  .hitEnemy = spell->getParam("aniAttackEffectEnemy").getStringValue(),
                  .hitGround = spell->getParam("aniAttackEffectGround").getStringValue(),
                  .laser = spell->getParam("laserAni").getStringValue(),
                  .seconds = spell->getParam("duration").getFloatValue(),
                  .announce = true});
    }
};

// Needs no parameters, and can be cast at any time like the laser.
struct ResetCoolingTimeLogic : GunInstanceSpellLogic {
    bool canCastTo() const override { return true; }
    void actOn(const GunInstanceSpellObj*) const override { orderGun({.what = GunOrder::resetCoolingTime}); }
};

}  // namespace

// Modes and gun spells go into separate registries, each found by the name given here.
void registerGunModes() {
    auto& modes = Strategies<InstanceLogic>::getInstance();
    modes.add<MachineGunInstanceLogic>("MachineGunInstanceLogic");
    modes.add<MGIntegralInstanceLogic>("MGIntegralInstanceLogic");
    auto& spells = Strategies<GunInstanceSpellLogic>::getInstance();
    spells.add<LaserAttackLogic>("LaserAttackLogic");
    spells.add<ResetCoolingTimeLogic>("ResetCoolingTimeLogic");
}

}  // namespace qd
