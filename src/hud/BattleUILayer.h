#pragma once

#include <string>
#include <vector>

#include "hud/Controls/BattleSkillButtonUI.h"
#include "hud/Controls/FireSwitchButtonUI.h"
#include "hud/Controls/PartnerBattleGroupUI.h"
#include "hud/Controls/PositionControlerUI.h"
#include "hud/Controls/SystemFunctionUI.h"
#include "hud/Controls/TempSkillButtonUI.h"
#include "hud/FailuretipsUI.h"
#include "hud/Goals/MissionTipsUI.h"
#include "hud/Goals/StageCountDownUI.h"
#include "hud/Goals/TargetTips.h"
#include "hud/Goals/counters.h"
#include "hud/Gun/ScoreCounterUI.h"
#include "hud/Status/AvatarBuffUI.h"
#include "world/combat/GameEffect.h"

class ChaseBar;
class IntegralCombinationUI;
class RacingChapterUI;
class SurvivalFightStatusUI;

// Everything that lies over a battle: stick, buttons, bars, clocks and tips. The scene makes one with
// createWithLayout() and shows it twice as large; the game mode says which parts appear, and from then on the layer
// follows the battle's events.
class BattleUILayer : public Hud<BattleUILayer> {
 public:
    // --- What the scene and the views read ---
    VirtualJoystick* getJoystick() const { return joyStick->getJoystick(); }
    bool isJoystickActive() const { return getJoystick() && getJoystick()->getIsActive(); }
    Vec2 getJoystickVelocity() const { return getJoystick() ? getJoystick()->getVelocity() : Vec2{}; }
    bool isFireSelected() const { return fireAndSwitch->isFireSelected(); }
    // 1 and 2 are the partners', 3 and 4 the hero's.
    BattleSkillButtonUI* getSkillButton(int number) const { return skills[std::clamp(number, 1, 4) - 1]; }
    SystemFunctionUI* getSystemFunctionUI() const { return systemFunctions; }
    bool isPlayedByKeys() const { return hands == Hands::keys; }

    enum class Hands { fingers, keys };
    void placeFor(Hands);  // the controls

    // --- The game modes, once each when the hero enters ---
    void initNormal() { offerAutoFight(); }
    void initClimb() { offerAutoFight(); }
    void initDefence();
    void initSurvival(unsigned baseMonsterTmplId);
    void initMonsterKillView(const std::string& monsterName);
    void initRacingInstance();
    void initRacingUI(float distance);
    void initChaseUI(float speed, float time, float position);
    void initMachineGunInstance();
    void initMGIntegralInstance(int seconds);

    int getRacingPoint() const;
    void runRacingEndAction();
    Vec2 getScoreTextPos() const { return score->getScoreTextPos(); }

    // --- During the battle ---
    // Shows which group is in the field. After a switch the other one counts down until it may return.
    void setCurrentPartnerGroup(int index, bool switching);
    // Keeps the controls above fighters that stand in the spotlight.
    void setDownLeftAndRightUIGlobalZorder(bool raise);
    void refreashBuffs();
    void clearWindow();  // of all that it shows, for the result that will lie on it
    void showAlert();    // the window flashes red
    void hideAlert();
    void showFlyStar(int seconds);  // from the hero to the clock
    void showAddTimeLeftTips(int seconds);

 private:
    static constexpr int modeWidgetZ = 10000;  // of what a game mode adds

    void wire() override;
    void fitTallWindow();
    void followHands();
    void touchWithKey(int key, TouchType);
    void offerAutoFight();
    void hearFighters();
    void hearGoals();
    void hearModeStarts();

    void onAddInstanceLeftTime(int ms);
    void startClock(StageCountDownUI*, int seconds);
    void endLimitKill(Str textKey);
    void showStars();  // that are still open
    void promptThenStart(Str text, Fn<> start);
    void startCollecting(const qd::CollectInstanceData&);
    void startHunt(const qd::InstanceStartTips&);
    void holdAvatarButtons(bool held);
    void holdPartnerButton(qd::GamePartner&, bool held);
    void showGunSpells();

    Child<PartnerBattleGroupUI> partnerGroups[2]{{this, "partner1"}, {this, "partner2"}};
    Child<Node> hpMp{this, "hpMp"};
    Child<Node> bullet{this, "bullet"};
    Child<StageCountDownUI> bossClock{this, "time"};
    Child<StageCountDownUI> instanceClock{this, "ProjectNode_39"};
    Child<MonsterWaveUI> monsterWave{this, "monsterWave"};
    Child<StageCountDownUI> limitKillClock{this, "limitKillTime"};
    Child<Node> combinationPlace{this, "Node_IntegralCombination"};
    Child<CollectInstanceTipsUI> collectTips{this, "collectInstanceTips"};
    Child<SystemFunctionUI> systemFunctions{this, "pause"};
    Child<PositionControlerUI> joyStick{this, "joyStick"};
    Child<FireSwitchButtonUI> fireAndSwitch{this, "fireAndSwitch"};
    Child<BattleSkillButtonUI> skills[4]{{this, "skill1"}, {this, "skill2"}, {this, "skill3"}, {this, "skill4"}};
    Child<TempSkillButtonUI> tempSkill{this, "tempSkill"};
    Child<Node> bossHp{this, "bossHp"};
    Child<SceneProgressUI> sceneProgress{this, "sceneProgress"};
    Child<FailuretipsUI> failureTips{this, "FailuretipsNode"};
    Child<Node> overload{this, "overloadNode"};
    Child<ScoreCounterUI> score{this, "scoeNode"};
    Child<KillMonsterUI> killMonster{this, "killMonsterName"};
    Child<TargetTips> targetTips{this, "targetTips"};
    Child<MissionTipsUI> missionTips{this, "missiontips"};
    Child<Node> objectivesPlace{this, "objectives"};
    Child<Node> stars[2]{{this, "star1"}, {this, "star2"}};
    Child<Node> starGrounds[2]{{stars[0], "ground"}, {stars[1], "ground"}};
    Child<Text> starFigures[2]{{stars[0], "figures"}, {stars[1], "figures"}};
    Child<Text> starTerms[2]{{stars[0], "terms"}, {stars[1], "terms"}};
    Child<Node> placesForKeys{this, "placesForKeys"};
    Child<AvatarBuffUI> buffs[8]{{this, "buff1"}, {this, "buff2"}, {this, "buff3"}, {this, "buff4"},
                                 {this, "buff5"}, {this, "buff6"}, {this, "buff7"}, {this, "buff8"}};

    IntegralCombinationUI* combination = nullptr;
    ChaseBar* chaseBar = nullptr;
    RacingChapterUI* racing = nullptr;
    SurvivalFightStatusUI* survivalStatus = nullptr;
    std::vector<Weak<qd::GameEffect>> activeEffects;  // in the order they came
    float verticalOffset = 0;                         // by which the window is higher than the layout
    Hands hands = Hands::fingers;                     // as the layout has it
};
