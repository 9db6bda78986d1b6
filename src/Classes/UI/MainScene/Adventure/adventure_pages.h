#pragma once

#include <vector>

#include "Classes/UI/MainScene/Chat/BarrageLayer.h"
#include "Classes/UI/MainScene/Stage/DoubleRewardBadge.h"

struct GuideEvent;
// The stages of the adventure that is open. Those that are cleared have their stars.
class AdventureMonsterChoosePageUI : public Screen<AdventureMonsterChoosePageUI> {
 public:
    void setStageId(uint32_t stageId);  // chooses one
    void guideGoButton(GuideEvent*);

    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    struct StageButton {
        StageButton(KLWidget* screen, int number);

        Child<Button> button;
        Child<Text> name;
        Child<Node> stars[3];
        Child<Node> clearedMark;
        uint32_t stageId = 0;
    };
    void choose(StageButton&);
    void onGoButtonClick() const;

    StageButton stages[3]{{this, 1}, {this, 2}, {this, 3}};
    Child<Button> abandonButton{this, "btnAbandon"};
    Child<Button> goButton{this, "btnGo"};
    Child<Node> enemies{this, "enemyNode"};
    Child<Node> drops{this, "dropNode"};
    Child<Node> arrow{this, "arrows1"};
    Child<Text> name{this, "stageName"};
    Child<Text> nameShadow{this, "stageName_Copy"};
    Child<Text> costText{this, "txt1_Copy_Copy"};
    Child<Text> recommendText{this, "lbRecommendFight"};
    DoubleRewardBadge badge{this, "Button_46", "Image_323", "txt1_Copy_0"};
    StageComments comments{this};

    uint32_t selectedStageId = 0;
    uint32_t recommendFight = 0;
};

// The boss at the end of the adventure that is open.
class AdventureBossPageUI : public Screen<AdventureBossPageUI> {
 public:
    void showAlert();

    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    void showBoss(const std::vector<unsigned>& enemies, int level);
    void go() const;

    Child<Node> bossPlace{this, "bossIcon"};
    Child<Text> bossName{this, "bossName"};
    Child<Text> bossLevel{this, "bossLevel"};
    Child<Text> bossDescription{this, "bossDescription"};
    Child<Text> name{this, "stageName"};
    Child<Text> nameShadow{this, "stageName_Copy_0"};
    Child<Text> description{this, "stageDescription"};
    Child<Node> drops{this, "dropNode"};
    Child<Button> abandonButton{this, "btnAbandon"};
    Child<Button> goButton{this, "btnGo"};
    Child<Button> returnButton{this, "background/btnReturn"};
    Child<Text> costText{this, "stageName_Copy_Copy"};
    Child<Text> recommendText{this, "lbRecommendFight"};
    DoubleRewardBadge badge{this, "Button_70", "Image_233", "txt1_Copy"};
    StageComments comments{this};

    uint32_t recommendFight = 0;
};

// The boss is beaten. Any tap goes on.
class AdventureSuccessUI : public Screen<AdventureSuccessUI> {
 public:
    void initFields() override;
    void onEnter() override;

 private:
    Child<Widget> panel{this, "panel"};
    Child<Node> light{this, "lightSpineNode"};
};
