// What the game modes ask of the scene beyond an ordinary stage.
#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Spell/Control/ChaseBossAction.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/Field/InfiniteParallaxNode.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "hud/BattleUILayer.h"
#include "hud/Gun/GunStageManager.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

namespace {

constexpr Color3 warningGold{255, 203, 90};
constexpr Color3 warningRed{255, 0, 0};

}  // namespace

void BattleFieldScene::initNormal() { hud->initNormal(); }
void BattleFieldScene::initClimb() { hud->initClimb(); }
void BattleFieldScene::initDefence() { hud->initDefence(); }
void BattleFieldScene::initSurvival(int baseMonsterTmplId) { hud->initSurvival(baseMonsterTmplId); }
void BattleFieldScene::initMonsterKillView(const std::string& name) { hud->initMonsterKillView(name); }

// --- Races and chases ---

void BattleFieldScene::initRacingScene(float distance) {
    endLightAtAvatar = noDropBox = true;
    slowMotionFactor = 0.1f;
    slowMotionSeconds = 1.2f;
    hud->initRacingInstance();
    hud->initRacingUI(distance);
}

int BattleFieldScene::getRacingPoint() { return hud->getRacingPoint(); }
void BattleFieldScene::runRacingEndAction() { hud->runRacingEndAction(); }

void BattleFieldScene::initChaseScene(float speed, float time, int position) {
    endLightAtAvatar = true;
    hud->initChaseUI(speed, time, static_cast<float>(position));
}

// The boss starts at the centre of the rectangle that getCurrentRect gives for the target, on the
// floor: y is height and stays 0, while x and z span the ground. Target, place and scale are all
// set before run starts the action.
void BattleFieldScene::chaseBoss(int skeletonId, qd::Id target, float bossScale, float shadowScale) {
    const qd::GameRect seen = getCurrentRect(target);
    const qd::GamePosition at{seen.x + seen.width / 2, 0, seen.y + seen.height / 2};
    ChaseBossAction* boss = ChaseBossAction::create(skeletonId);
    boss->targetId = target;
    boss->setGamePosition(at);
    // A negative horizontal scale mirrors the figure unless it stands to the right of the avatar.
    // With bossScale 1.5 and the avatar at x 600, a boss at 900 gets (1.5, 1.5) and one at 300
    // gets (-1.5, 1.5).
    boss->setScale(at.x > avatar->getX() ? bossScale : -bossScale, bossScale);
    Sprite* shadow = Sprite::create("shadow.png");
    shadow->setScale(shadowScale);
    boss->addChild(shadow, -1);
    logic->addChild(boss);
    boss->run();
}

// --- At the gun ---

void BattleFieldScene::gun(const qd::GunOrder& order) { GunStageManager::getRuningInstance()->obey(order); }

// Both gun modes take the same three steps; they differ in the HUD they ask for and in the flag by
// which aimGunStage picks the kind of stage.
void BattleFieldScene::initMachineGunInstance(qd::Point2D place) {
    enterGunStage(place);
    hud->initMachineGunInstance();
    aimGunStage(place, false);
}

void BattleFieldScene::initMGIntegralInstance(int seconds, qd::Point2D place) {
    enterGunStage(place);
    hud->initMGIntegralInstance(seconds);
    aimGunStage(place, true);
}

// Nobody walks in: the gunner is there, unseen.
void BattleFieldScene::enterGunStage(qd::Point2D place) {
    // The point lies on the floor, so its y becomes the z of the game position.
    avatar->setGamePosition({place.x, 0, place.y});
    avatar->setVisible(false);
    avatar->setVelocity({});
    resetSrcScale();
    state = SceneState::fighting;
    // The game instance must exist by now. A current scene and a gun configuration are optional:
    // without them no section is enabled.
    const qd::GameInstance& instance = *getGameInstance();
    qd::GameScene* scene = instance.getCurrentScene();
    if (scene && instance.gunConfig) scene->enableSection(instance.gunConfig->enableSectionId, true);
}

void BattleFieldScene::aimGunStage(qd::Point2D place, bool integral) {
    raise(ev::showGunWeaponButtonIcon);
    GunStageManager::getRuningInstance()->initDataAndUI(integral ? gunStageIntegral : gunStageDefence);
    const Size window = Director::get().getWindowSize();
    const float room = getMovableRightUpPoint(place.x).x - getMovableLeftDownPoint(place.x).x;
    // Centres the walkable width in the window and lowers the field by half of the gunner's depth.
    // With room 2500, a window 1920 wide and place.y 400, the field moves by (-290, -200).
    placeField(field->getPosition() - Vec2((room - window.width) / 2, place.y / 2));
    // The aim starts at the middle of the window, expressed relative to the field, so the field
    // has to be in its final place first. A field at (-290, -200) in a 1920 × 1080 window gives
    // (1250, 740).
    raise(qd::ev::SetAimPosEvent, {window.width / 2 - field->getX(), window.height / 2 - field->getY()});
}

// --- Ground that must be held ---

void BattleFieldScene::initEndAniEffect() {
    const qd::GameInstance* instance = getGameInstance();
    if (!instance) return;
    for (const auto& [id, end] : instance->getTemplate()->ends) {
        // One area per index: a second call, or a second end with the same index, adds nothing.
        if (warningAreas.contains(end.index)) continue;
        Node* area = ColorLayer::create({warningGold, 65}, {float(end.monsterEndWidth), float(end.monsterEndHeight)});
        area->setPosition(end.monsterEndX, end.monsterEndY);
        underLogic->addChild(area);
        warningAreas[end.index] = area;
    }
}

void BattleFieldScene::flashWarningArea(int id) {
    const auto found = warningAreas.find(id);
    Node* area = found == warningAreas.end() ? nullptr : found->second.get();
    if (!area) return;
    // A tint still running from an earlier flash would go on changing the colour, so it is stopped
    // before the area turns red and fades back to gold.
    area->stopAllActions();
    area->setColor(warningRed);
    area->runAction(tintTo(0.5f, warningGold));
}

// --- What a section sends down ---

SkeletonNode* BattleFieldScene::warningNodeOf(const SectionAttackMsg& attack) {
    // Null when the attack has no warning, when the layer or node isn't there, or when the node
    // isn't a skeleton. It is looked up anew for each use, since the attack's delay lies between
    // the two.
    const Node* layer = attack.hasWarning ? field->getChildByTag(attack.warningLayerTag) : nullptr;
    return layer ? dynamic_cast<SkeletonNode*>(layer->getChildByTag(attack.warningTag)) : nullptr;
}

void BattleFieldScene::onSectionAttack(const SectionAttackMsg& attack) {
    if (SkeletonNode* warning = warningNodeOf(attack)) warning->setAnimation(0, attack.warningAnimation, false);
    // An attack whose skeleton can't be had is dropped here, before the delay. The message is
    // copied into the callback because it has to outlive this call.
    if (SkeletonResourceManager::getInstance()->getSkeletonResource(attack.skeletonId))
        delayDo(
            this, [this, attack] { runSectionAttack(attack); }, attack.delay);
}

void BattleFieldScene::runSectionAttack(const SectionAttackMsg& attack) {
    if (SkeletonNode* warning = warningNodeOf(attack)) warning->setAnimation(0, "walk", true);
    for (int i = 0; i < attack.count; ++i) {
        Vec2 at = attack.allAtAvatar ? avatar->getPosition() : Vec2();
        // Effect i takes the point stored under i, as an offset from the avatar if the points are
        // relative. An index without a point leaves the effect at (0, 0).
        if (const auto point = attack.points.find(i); !attack.allAtAvatar && point != attack.points.end()) {
            at = point->second + (attack.pointsRelative ? avatar->getPosition() : Vec2());
            // Keeps the effect on the walkable strip: with groundDownY 100 and groundUpY 600, a y
            // of 720 becomes 600 and 40 becomes 100.
            at.y = std::max(config->groundDownY, std::min(at.y, config->groundUpY));
        }
        SkeletonNode* effect = createSkeleton(attack.skeletonId);
        effect->setPosition(at);
        effect->setAnimation(0, attack.animation, attack.loops);
        // Healing waits for the animation's "onHeal" cue and is centred where the effect was put,
        // even if the avatar has moved since.
        effect->onEvent = [this, attack, at](int, const SkeletonEvent& cue) {
            const Vec2 ground = ConvertFromWorldSpaceToGameSpace(at);
            if (cue.name == "onHeal") onRangeHealAvatar({ground.x, 0, ground.y}, attack.radius, attack.heal);
        };
        // A looping effect goes once the loop count reaches loopsBeforeRemoval; one that doesn't
        // loop goes at its first completion.
        effect->onComplete = [effect, attack](int, int loops) {
            if (loops >= attack.loopsBeforeRemoval || !attack.loops) effect->removeFromParent();
        };
        underLogic->addChild(effect, 100);
    }
}
