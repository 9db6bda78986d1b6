#pragma once

#include "Classes/Scene/Battle/BattleField.h"
#include "world/battle_view.h"

class FieldEffects;

// What the rules ask of a battle that is shown, and who answers.
class BattleFieldView final : public qd::BattleView {
    using Text = const std::string&;

 public:
    BattleFieldView(BattleField& battle, FieldEffects& effects) : battle(battle), effects(effects) {}

    // --- The field and its camera ---
    qd::Range2D visibleX() override { return {land.getSceneLeftX(), land.getSceneRightX()}; }
    bool unboundedRight() override { return land.getSceneConfig() && land.getSceneConfig()->infinite; }
    qd::CameraView camera() override { return land.camera(); }
    qd::CameraMove moveCamera(qd::Point2D delta) override { return land.moveCamera(delta); }
    void createOverBrand(float x, float y, Text picture) override { land.createOverBrand(x, y, picture); }
    void initEndAniEffect() override { land.initEndAniEffect(); }

    // --- The views ---
    void createAvatar() override { views.createAvatar(); }
    void createRacing() override { views.createRacing(); }
    void updateAvatarSkill() override { views.updateAvatarSkill(); }
    void initEnteringVelocity(qd::Point2D destination) override { views.initEnteringVelocity(destination); }
    void createPartner(float afterSeconds) override { views.createPartner(afterSeconds); }
    void temporaryPartner(qd::Id id, bool add) override { views.temporaryPartner(id, add); }
    void createTriggers() override { views.createTriggers(); }
    qd::FighterView* view(qd::Id id) override { return views.view(id); }
    void volley(qd::GameWeapon& weapon, bool begin) override { views.volley(weapon, begin); }
    void useTempWeapon(qd::GameTemporaryWeapon& weapon) override { views.useTempWeapon(weapon); }
    void createBullet(qd::GameBullet& bullet, qd::GameWeapon&, qd::Point2D from, float angle) override {
        views.createBullet(bullet, from, angle);
    }
    void fadeAway(qd::Id monster) override { views.fadeAway(monster); }
    void showSmoke(const qd::GamePosition& at) override { views.showSmoke(at); }

    void showEffect(const qd::EffectShow&) override;
    void endEffect(qd::Id on, Text name) override;
    void throwSpellObject(const qd::SpellObjectShow&) override;

    // --- The player ---
    bool isEnableControl() override { return battle.hands().isEnableControl(); }
    void enableControl(bool on) override { battle.hands().enableControl(on); }

    // --- The game modes ---
    void initNormal() override;
    void initClimb() override;
    void initDefence() override;
    void initSurvival(int baseMonsterTmplId) override;
    void initMonsterKillView(Text name) override;
    void initRacingScene(float distance) override;
    int getRacingPoint() override;
    void runRacingEndAction() override;
    void initChaseScene(float speed, float time, int position) override;
    void chaseBoss(int skeletonId, qd::Id target, float bossScale, float shadowScale) override;
    void initMachineGunInstance(qd::Point2D place) override;
    void initMGIntegralInstance(int seconds, qd::Point2D place) override;
    void gun(const qd::GunOrder&) override;
    void showWin() override { battle.ending().showWin(); }

 private:
    void enterGunStage(qd::Point2D place);
    void aimGunStage(qd::Point2D place, int stageType);

    BattleField& battle;
    FieldEffects& effects;
    Landscape& land = battle.landscape();
    FieldViews& views = battle.views();
};
