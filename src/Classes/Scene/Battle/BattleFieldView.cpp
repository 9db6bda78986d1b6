#include "Classes/Scene/Battle/BattleFieldView.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Spell/Control/ChaseBossAction.h"
#include "Classes/Object/Spell/spell_object_show.h"
#include "Classes/Scene/Battle/Field/FieldEffects.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "hud/BattleUILayer.h"
#include "hud/Gun/GunStageManager.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

void BattleFieldView::showEffect(const qd::EffectShow& show) { effects.show(show); }
void BattleFieldView::endEffect(qd::Id on, Text name) { effects.end(on, name); }
void BattleFieldView::throwSpellObject(const qd::SpellObjectShow& show) { ::throwSpellObject(show); }

void BattleFieldView::initNormal() { battle.getUILayer()->initNormal(); }
void BattleFieldView::initClimb() { battle.getUILayer()->initClimb(); }
void BattleFieldView::initDefence() { battle.getUILayer()->initDefence(); }
void BattleFieldView::initSurvival(int baseMonsterTmplId) { battle.getUILayer()->initSurvival(baseMonsterTmplId); }
void BattleFieldView::initMonsterKillView(Text name) { battle.getUILayer()->initMonsterKillView(name); }
int BattleFieldView::getRacingPoint() { return battle.getUILayer()->getRacingPoint(); }
void BattleFieldView::runRacingEndAction() { battle.getUILayer()->runRacingEndAction(); }

// --- Races and chases ---

void BattleFieldView::initRacingScene(float distance) {
    battle.ending().finale = {
        .slowMotionFactor = 0.1f, .slowMotionSeconds = 1.2f, .hasDropBox = false, .isLightAtAvatar = true};
    battle.getUILayer()->initRacingInstance();
    battle.getUILayer()->initRacingUI(distance);
}

void BattleFieldView::initChaseScene(float speed, float time, int position) {
    battle.ending().finale.isLightAtAvatar = true;
    battle.getUILayer()->initChaseUI(speed, time, static_cast<float>(position));
}

void BattleFieldView::chaseBoss(int skeletonId, qd::Id target, float bossScale, float shadowScale) {
    const base::Rect seen = land.getCurrentRect(target);
    const qd::GamePosition at{seen.x + seen.width / 2, 0, seen.y + seen.height / 2};
    ChaseBossAction* boss = ChaseBossAction::create(skeletonId);
    boss->targetId = target;
    boss->setGamePosition(at);
    boss->setScale(at.x > views.avatarView()->getX() ? bossScale : -bossScale, bossScale);
    Sprite* shadow = Sprite::create("shadow.png");
    shadow->setScale(shadowScale);
    boss->addChild(shadow, -1);
    land.logicLayer()->addChild(boss);
    boss->run();
}

// --- At the gun ---

void BattleFieldView::gun(const qd::GunOrder& order) { GunStageManager::getRuningInstance()->obey(order); }

void BattleFieldView::initMachineGunInstance(qd::Point2D place) {
    enterGunStage(place);
    battle.getUILayer()->initMachineGunInstance();
    aimGunStage(place, gunStageDefence);
}

void BattleFieldView::initMGIntegralInstance(int seconds, qd::Point2D place) {
    enterGunStage(place);
    battle.getUILayer()->initMGIntegralInstance(seconds);
    aimGunStage(place, gunStageIntegral);
}

// Nobody walks in: the gunner is there, unseen.
void BattleFieldView::enterGunStage(qd::Point2D place) {
    Avatar& avatar = *views.avatarView();
    avatar.setGamePosition({place.x, 0, place.y});
    avatar.setVisible(false);
    avatar.setVelocity({});
    land.resetSrcScale();
    battle.cutEntryShort(BattleField::SceneState::fighting);
    const qd::GameInstance& instance = *battle.getGameInstance();
    qd::GameScene* scene = instance.getCurrentScene();
    if (scene && instance.gunConfig) scene->enableSection(instance.gunConfig->enableSectionId, true);
}

void BattleFieldView::aimGunStage(qd::Point2D place, int stageType) {
    raise(ev::showGunWeaponButtonIcon);
    GunStageManager::getRuningInstance()->initDataAndUI(static_cast<GunStageType>(stageType));
    const Size window = Director::get().getWindowSize();
    const float room = land.getMovableRightUpPoint(place.x).x - land.getMovableLeftDownPoint(place.x).x;
    const Node* field = land.battleField();
    land.placeField(field->getPosition() - Vec2((room - window.width) / 2, place.y / 2));
    raise(qd::ev::SetAimPosEvent, {window.width / 2 - field->getX(), window.height / 2 - field->getY()});
}
