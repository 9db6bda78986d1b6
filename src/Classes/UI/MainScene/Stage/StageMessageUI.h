#pragma once

#include <optional>

#include "Classes/UI/MainScene/Chat/BarrageLayer.h"
#include "Classes/UI/MainScene/Stage/DoubleRewardBadge.h"
#include "Classes/UI/Screen.h"

class CutScene;
struct GuideEvent;
namespace qd {
class GameStage;
struct StageTemplate;
}  // namespace qd

// One difficulty of a trial.
struct ElementStageData {
    uint32_t stageGroupId = 0;
    uint32_t index = 0;
    std::string name;
    int stageId = 0;
    int count = 0;  // tries left today
    int star = 0;
    uint32_t starMarks = 0;
    bool canSweep = true;
    uint32_t formationKind = 1;
    int stageLevel = 0;
    int rewardId = 0;
    uint32_t recommendFight = 0;
};

// The notice of one stage: who was seen there, what earns its stars, what may be salvaged, and what it costs. "Fight"
// plays its opening scene the first time and goes on to the team; with three stars it can be patrolled instead.
class StageMessageUI : public Screen<StageMessageUI> {
 public:
    void setChapterAndStage(int chapterId, int stageId, bool elite);  // before show()
    void setElementStage(const ElementStageData&);                    // or this

    bool isDangerous() const;  // the hero has less than the advised power
    void guideNormalButton(GuideEvent*);

    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    TouchHandler onLocateTouchCallback(Str name) override;

 private:
    // Showing.
    void showPower();
    void showStarsAndConditions();
    void showBattleCount();
    void showEnemies();
    void showShelf();
    void showSweeps();
    void setSweepMoreCount(int count);

    // Fighting.
    TouchHandler tapUnlessBusy(Fn<> act);
    void fight();
    void offerBattles(bool offerVip) const;
    bool onCutSceneStart();  // false: there is none to play
    void onCutSceneStop();
    void onshowStageAvartarChooseUI();

    // Patrolling.
    void sweep(int count, uint32_t type);
    void sweepMore();

    qd::GameStage* record() const;  // null for a stage that isn't open
    int battlesLeft() const;        // -1: no limit
    int starsWon() const;
    std::optional<uint32_t> starMarks() const;  // what they are for
    std::vector<unsigned> dropIds() const;
    int ownPower() const;
    uint32_t recommendPower() const;
    int sweepItemCount() const;

    Child<Text> nameText{this, "txtSctionName"};
    Child<Node> enemySheet{this, "enemySheet"};
    Child<Node> enemies{enemySheet, "enemyNode"};
    Child<Text> recommendText{enemySheet, "lbRecommendFight"};
    Child<Text> ownPowerText{enemySheet, "lbOwnPower"};
    Child<Text> taskText{enemySheet, "seen"};

    Child<Node> starSheet{this, "starSheet"};
    Child<Node> stars[3]{{starSheet, "xingxing1"}, {starSheet, "xingxing2"}, {starSheet, "xingxing3"}};
    Child<Text> conditions[3]{
        {starSheet, "txtCondition_1"}, {starSheet, "txtCondition_2"}, {starSheet, "txtCondition_3"}};
    Child<Node> metMarks[3]{{starSheet, "met1"}, {starSheet, "met2"}, {starSheet, "met3"}};
    Child<Node> missedMarks[3]{{starSheet, "missed1"}, {starSheet, "missed2"}, {starSheet, "missed3"}};
    Child<Text> patrolHint{starSheet, "patrolHint"};
    Child<Node> sweepBlock{starSheet, "SweepNode"};
    Child<Text> sweepItemText{sweepBlock, "sweepNum"};
    Child<Button> sweepOneButton{sweepBlock, "ButtonSweepOne"};
    Child<Button> sweepMoreButton{sweepBlock, "ButtonSweepMore"};
    Child<Text> sweepMoreCaption{sweepMoreButton, "saodang"};

    Child<Node> drops{this, "dropNode"};
    Child<Node> firstWinSign{this, "firstWin"};
    Child<Text> costText{this, "txtCost"};
    Child<Node> countLabel{this, "Text_16_Copy"};
    Child<Text> countText{this, "txtTimes"};
    Child<Node> noneLeftText{this, "txtTimes_Cur"};
    Child<Node> addButton{this, "btnAdd"};
    DoubleRewardBadge doubleReward{this, "Button_49", "Image_27", "Text_33"};

    const qd::StageTemplate* stage = nullptr;
    std::optional<ElementStageData> trial;
    int chapterId = 0;
    bool elite = false;
    int sweepMoreCount = 0;
    bool cutScenePlayed = false;
    StageComments comments{this};
    CutScene* cutScene = nullptr;  // while it plays, no button answers
    Node* dimSprite = nullptr;
};
