#pragma once

#include "Classes/UI/Screen.h"

struct GuideEvent;
namespace qd {
struct ActivityStageTemplate;
struct ActivityTemplate;
}  // namespace qd

// A difficulty of a competition, with its points and its cost.
class DifficultyPanelUI : public Screen<DifficultyPanelUI> {
 public:
    void setData(const qd::ActivityStageTemplate*, int index);
    void setCallback(Fn<> chosen) { tap(panel, std::move(chosen)); }
    void setBtnTag(int tag) { panel->setTag(tag); }
    void setBtnSelect(bool);
    const qd::ActivityStageTemplate* getStage() const { return stage; }

    void initFields() override;

 private:
    Child<Widget> panel{this, "Panel_Touch"};
    Child<Text> name{panel, "difficuty"};
    Child<Text> cost{panel, "mainneed"};
    Child<Text> points{panel, "getInteral"};
    Child<Node> chosenBackground{panel, "bgchoose"};
    Child<Node> background{panel, "background"};
    Child<Node> pictures[7]{{panel, "difficutyicon1"}, {panel, "difficutyicon2"}, {panel, "difficutyicon3"},
                            {panel, "difficutyicon4"}, {panel, "difficutyicon5"}, {panel, "difficutyicon6"},
                            {panel, "difficutyicon7"}};
    Child<Node> recommended{panel, "lbRecommend"};
    Child<Text> recommendedFight{panel, "lbRecommendFight"};
    Child<Node> costIcon{panel, "mainicon"};
    Child<Node> pointsIcon{panel, "Interalicon"};
    Child<Node> chosenPrice{panel, "chosenPrice"};
    Child<Text> chosenCost{chosenPrice, "cost"};
    Child<Text> chosenPoints{chosenPrice, "points"};
    const qd::ActivityStageTemplate* stage = nullptr;
};

// Where a competition's battle begins: how hard it shall be, and who brings more points today.
class ActivityCompetitionChooseUI : public Screen<ActivityCompetitionChooseUI> {
 public:
    std::string entranceLogicName = "ActivityBattleEntranceLogic";
    // Entered again, as after a battle, it only asks for the player's new standing and makes way for the board.
    void setData(const qd::ActivityTemplate*, uint32_t partnerId, bool reenterRefresh);
    void freshData(int index);  // chooses a difficulty

    Button* getStartButton() const { return startButton; }
    void guideStartButton(GuideEvent*);

    void initFields() override;
    void onEnter() override;
    void onExit() override;
    TouchHandler onLocateTouchCallback(Str name) override;

 private:
    void showPartner();
    void start();

    Child<Button> startButton{this, "GameStartBtn"};
    Child<Text> question{this, "question"};
    Child<Text> name{this, "ActivityName"};
    Child<Text> nameShadow{this, "ActivityName_Copy"};
    Child<Text> partnerText{this, "ActivityDescription"};
    Child<Node> partnerPlace{this, "mostericon"};
    Child<DifficultyPanelUI> difficulties[6]{{this, "nandu1"}, {this, "nandu2"}, {this, "nandu3"},
                                             {this, "nandu4"}, {this, "nandu5"}, {this, "nandu6"}};
    const qd::ActivityTemplate* activity = nullptr;
    uint32_t partnerId = 0;
    int selectedIndex = -1;
    bool reenterRefresh = false;
};
