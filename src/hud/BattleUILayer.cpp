#include "hud/BattleUILayer.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Shot/TraceObject.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/cover.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "core/clock.h"
#include "engine/system/touch_screen.h"
#include "engine/widgets/key_mark.h"
#include "hud/Goals/ChaseBar.h"
#include "hud/Goals/InstanceObjectiveUI.h"
#include "hud/Goals/RacingChapterUI.h"
#include "hud/Gun/GunStageManager.h"
#include "hud/Gun/IntegralCombinationUI.h"
#include "hud/Survival/SurvivalFightStatusUI.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/instance/GameScene.h"

namespace {

constexpr float layoutHeight = 540;
constexpr float belowCombination = 66;
constexpr float aboveSpotlight = 999;
constexpr int debuffType = 2;
constexpr int inFrontOfAll = 30000;
constexpr const char* alertName = "shanhong";

void setGlobalZOfDescendants(const Node& node, float z) {
    for (const auto& child : node.getChildren()) {
        setGlobalZOfDescendants(*child, z);
        child->setGlobalZOrder(z);
    }
}

void hideEach(std::initializer_list<Node*> nodes) {
    for (Node* node : nodes) node->setVisible(false);
}

// Each says the key that presses the button it lies on.
void showKeyCaps(const Node& part, bool on) {
    for (const auto& child : part.getChildren()) {
        if (child->getName() == "cap") child->setVisible(on);
        showKeyCaps(*child, on);
    }
}

}  // namespace

void BattleUILayer::wire() {
    hideEach({partnerGroups[0], partnerGroups[1], instanceClock, monsterWave, failureTips, overload, score, killMonster,
              missionTips, bossHp, bossClock, limitKillClock, tempSkill, skills[0], skills[1], skills[2], skills[3]});
    for (AvatarBuffUI* slot : buffs) {
        slot->initFields();
        slot->setVisible(false);
    }
    const qd::GameScene* scene = BattleField::running ? BattleField::running->getCurrentGameScene() : nullptr;
    if (scene) sceneProgress->setAllProgress(scene->getTemplate()->battleProgress);
    objectivesPlace->addChild(make<InstanceObjectiveUI>());
    fitTallWindow();
    followHands();
    hearFighters();
    hearGoals();
    hearModeStarts();
}

// --- Keys and fingers ---

// Two thumbs need a stick and large buttons. Whoever plays by keys only looks at them: there they are small and lie
// below the lanes.
void BattleUILayer::followHands() {
    Node* ear = make<Node>();  // in front, as the controls keep their touches
    addChild(ear, inFrontOfAll);
    auto* fingers = make<TouchListener>();
    fingers->onTouchBegan = [](Touch& touch) { return touch.finger > 0; };  // 0 is the mouse, below it are keys
    fingers->onTouchEnded = [this](Touch&) { placeFor(Hands::fingers); };   // nothing moves under a finger
    Input::get().add(fingers, ear);

    auto* keys = make<KeyListener>();
    keys->onKeyPressed = [this](int key) {
        if (key == keyBack || key == keyQuit) return;
        if (!isJoystickActive()) placeFor(Hands::keys);
        touchWithKey(key, TouchType::began);
    };
    keys->onKeyReleased = [this](int key) { touchWithKey(key, TouchType::ended); };
    Input::get().add(keys, ear);
    joyStick->initFields();
    if (!hasTouchScreen()) placeFor(Hands::keys);
}

// Each place bears the name of the part that it is for; the two change with each other.
void BattleUILayer::placeFor(Hands wanted) {
    if (std::exchange(hands, wanted) == wanted) return;
    for (const auto& place : placesForKeys->getChildren()) {
        Node* part = getChildByName(place->getName());
        if (!part) part = fireAndSwitch->getChildByName(place->getName());
        if (!part) continue;
        const Vec2 at = part->getPosition();
        const float scale = part->getScale();
        part->setPosition(place->getPosition());
        part->setScale(place->getScale());
        place->setPosition(at);
        place->setScale(scale);
    }
    joyStick->showArrows(wanted == Hands::keys);
    showKeyCaps(*this, isPlayedByKeys());
}

// A digit or letter touches the button that bears its mark: what a finger can't, it can't either.
void BattleUILayer::touchWithKey(int key, TouchType type) {
    if (key < '1') return;
    if (key == 'F' && type == TouchType::began) systemFunctions->startUnseen();
    const std::vector<Node*> shown = sight::shownNodes();
    const auto button = std::ranges::find_if(shown, [key](const Node* node) { return KeyMark::names(*node, key); });
    const Vec2 place = button != shown.end() ? sight::middleOf(**button) : Vec2();
    if (type != TouchType::began || (button != shown.end() && !sight::coverOf(**button, place, shown)))
        Input::get().touch(type, place, -key);
}

// The controls stay at the lower edge; what is read goes to the upper one.
void BattleUILayer::fitTallWindow() {
    const int offset = static_cast<int>(Director::get().getWindowSize().height / 2 - layoutHeight);
    verticalOffset = offset;
    const auto lift = [this](Node* node) { node->setY(node->getY() + verticalOffset); };
    for (Node* node :
         std::initializer_list<Node*>{hpMp, partnerGroups[0], partnerGroups[1], bossHp, bossClock, limitKillClock,
                                      systemFunctions, instanceClock, sceneProgress, monsterWave, score, collectTips,
                                      killMonster, targetTips, combinationPlace, objectivesPlace, stars[0], stars[1]}) {
        lift(node);
    }
    for (Node* slot : buffs) lift(slot);
    for (const char* hint : {"relieve1", "relieve2"}) lift(getChildByName(hint));  // below the crews
    missionTips->restAt(missionTips->getY() + offset / 2);
}

// --- The game modes ---

void BattleUILayer::offerAutoFight() {
    if (account().isOpenByFunctionName(qd::FunctionName::autoFight)) {
        systemFunctions->setAutoFightShouldVisiable(true);
    }
}

void BattleUILayer::initDefence() {
    offerAutoFight();
    monsterWave->setVisible(true);
}

void BattleUILayer::initSurvival(unsigned baseMonsterTmplId) {
    systemFunctions->setAutoFightShouldVisiable(false);
    systemFunctions->setPauseBtn(false);
    if (survivalStatus) return;
    survivalStatus = newWidget<SurvivalFightStatusUI>();
    survivalStatus->setBaseMonster(baseMonsterTmplId);
    survivalStatus->moveUp(verticalOffset);
    addChild(survivalStatus, modeWidgetZ);
    showKeyCaps(*survivalStatus, isPlayedByKeys());
}

void BattleUILayer::initMonsterKillView(const std::string& monsterName) {
    offerAutoFight();
    sceneProgress->setVisible(false);
    killMonster->setMonsterName(monsterName);
    killMonster->setVisible(true);
}

void BattleUILayer::initRacingInstance() {
    hideEach({bullet, fireAndSwitch, hpMp, tempSkill, skills[0], skills[1], skills[2], skills[3], sceneProgress});
}

void BattleUILayer::initRacingUI(float distance) {
    if (racing) return;
    racing = newWidget<RacingChapterUI>();
    racing->setTrackLength(distance);
    racing->setY(racing->getY() + std::max(verticalOffset, 0.0f));
    addChild(racing);
}

void BattleUILayer::initChaseUI(float speed, float time, float position) {
    if (chaseBar) return;
    chaseBar = newWidget<ChaseBar>();
    chaseBar->setInfo(speed, time, position);
    chaseBar->setPosition(Director::get().getWindowSize().width / 2 * 0.3, instanceClock->getY() + 15);
    addChild(chaseBar);
    sceneProgress->setVisible(false);
    offerAutoFight();
}

void BattleUILayer::initMachineGunInstance() {
    monsterWave->setVisible(true);
    bullet->setVisible(false);
    fireAndSwitch->setSwitchBtnVisible(false);
    score->setVisible(true);
}

void BattleUILayer::initMGIntegralInstance(int seconds) {
    hideEach({sceneProgress, bullet});
    monsterWave->setVisible(monsterWave->countsEscapes());  // they may lose the stage
    fireAndSwitch->setSwitchBtnVisible(false);
    score->setVisible(true);
    if (combination) return;
    combination = newWidget<IntegralCombinationUI>();
    combination->setPosition(combinationPlace->getPosition());
    addChild(combination, modeWidgetZ);
    targetTips->setY(combination->getY() - belowCombination);
    combination->setVisible(true);
    combination->setSumTime(seconds);
    combination->startCountDown();
    combination->onTimeOver = [] { raise(qd::ev::MGIntegralTimeOverEvent); };
}

int BattleUILayer::getRacingPoint() const {
    return racing ? racing->getScore() : GunStageManager::getRuningInstance()->getScore();
}

void BattleUILayer::runRacingEndAction() {
    if (racing) racing->runEndAction();
}

// --- During the battle ---

void BattleUILayer::setCurrentPartnerGroup(int index, bool switching) {
    PartnerBattleGroupUI* current = partnerGroups[index != 0];
    PartnerBattleGroupUI* waiting = partnerGroups[index == 0];
    if (switching) {
        waiting->switchAnotherGroup();
        current->setCantTouch();
    } else {
        for (PartnerBattleGroupUI* group : partnerGroups) group->refreashData();
    }
    current->setOpacity(255);
    waiting->setOpacity(128);
    skills[0]->refreashSkill();
    skills[1]->refreashSkill();
}

void BattleUILayer::setDownLeftAndRightUIGlobalZorder(bool raise) {
    for (const Node* control :
         std::initializer_list<Node*>{joyStick, fireAndSwitch, skills[3], skills[2], tempSkill, skills[0], skills[1]}) {
        setGlobalZOfDescendants(*control, raise ? aboveSpotlight : 0);
    }
}

void BattleUILayer::refreashBuffs() {
    std::erase_if(activeEffects, [](const auto& effect) { return !effect; });
    for (size_t i = 0; i < std::size(buffs); ++i) {
        AvatarBuffUI* slot = buffs[i];
        if (i >= activeEffects.size()) {
            slot->setEmpty();
            continue;
        }
        const qd::GameEffect& effect = *activeEffects[i];
        slot->setVisible(true);
        slot->setBuffIcon(effect.getTemplate()->icon);
        slot->setIsBuff(effect.getTemplate()->type != debuffType);
        if (effect.getDuration() > 0) {
            const float left = std::max<int64_t>(0, effect.getEndTime() - qd::GetBattleTime());
            slot->setCd(left * 0.001f, 100 - percentOf(left, effect.getDuration()), 100);
        } else {
            slot->setCd(0, 0, 0);
        }
        slot->setNum(effect.getStackNum());
    }
}

void BattleUILayer::clearWindow() {
    for (const auto& part : getChildren()) part->setVisible(false);
}

void BattleUILayer::showAlert() {
    hideAlert();
    Sprite* red = Sprite::create(ResourceName::pictureRedScreen);
    const Size window = Director::get().getWindowSize();
    const Size size = red->getContentSize();
    red->setName(alertName);
    red->setAnchorPoint({0, 0});
    red->setScale(ratio(window.width / 2, size.width), ratio(window.height / 2, size.height));
    red->setOpacity(0);
    addChild(red);
    red->runAction(sequence(fadeIn(0.2f), fadeOut(0.5f)));
    OptionManager::playSound("LOW_LIFE");
}

void BattleUILayer::hideAlert() {
    if (Node* red = getChildByName(alertName)) red->removeFromParent();
}

void BattleUILayer::onAddInstanceLeftTime(int ms) {
    showFlyStar(ms / 1000);
    showAddTimeLeftTips(ms / 1000);
}

void BattleUILayer::showFlyStar(int) {
    BattleField* field = BattleField::running;
    if (!field || !field->views().avatarView()) return;
    const auto& constants = *qd::ServerConfigTemplate::getInstance();
    const auto flight = TraceObjectConfig::star(field->views().avatarView()->getPosition(), constants.getItemTailing);
    TraceObject* star = TraceObject::create(static_cast<Node*>(instanceClock), field->getCurrentGameScene(),
                                            constants.getItemResId, flight, field->landscape().logicLayer());
    if (!star) return;
    star->setAnimationInfo(constants.getItemResAction);
    star->fly();
}

void BattleUILayer::showAddTimeLeftTips(int seconds) {
    missionTips->moveUp(format(getUIString("STR_CHASE_LEFT_TIME"), {seconds}), {0, 150}, 1.5f);
}
