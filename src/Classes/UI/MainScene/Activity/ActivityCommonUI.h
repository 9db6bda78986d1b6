#pragma once

#include "Classes/UI/MainScene/Chat/BarrageLayer.h"
#include "Classes/UI/Screen.h"

struct GuideEvent;
namespace qd {
struct ActivityStageTemplate;
struct ActivityTemplate;
struct AdventureDifficultyTemplate;
struct StageTemplate;
}  // namespace qd

// A difficulty to choose, of an activity or of an adventure. It is grey until the account's level reaches it.
class DifficultyButtonUI : public Screen<DifficultyButtonUI> {
 public:
    void setActiveTmplData(const qd::ActivityStageTemplate*);
    void setData(const qd::AdventureDifficultyTemplate*);
    void setCallback(Fn<> chosen) { tap(panel, std::move(chosen)); }
    void setButtonTag(int tag);  // from 0; it has a picture of its own
    int getButtonTag() const;    // the stage, or the adventure's difficulty
    void setBtnSelect(bool);

    // One that is too high can be looked at, but not fought.
    bool isActive() const;
    const qd::ActivityStageTemplate* getStage() const { return stage; }

    void initFields() override;

 private:
    void showTitle(Str title, int level);

    Child<ImageView> panel{this, "panel"};
    Child<Node> choose{panel, "choose"};
    Child<ImageView> normal{panel, "normal"};
    Child<Node> unable{panel, "unable"};
    Child<Text> name{panel, "txtNormal"};
    Child<Text> chosenName{panel, "chosenName"};  // there is less room for it then
    Child<Text> levelText{panel, "level"};
    Child<Text> levelCaption{panel, "enterlevel"};
    Child<Node> recommended{panel, "lbRecommend"};
    Child<Text> recommendedFight{panel, "lbRecommendFight"};
    Child<Node> plate{panel, "lbBg"};

    const qd::ActivityStageTemplate* stage = nullptr;
    const qd::AdventureDifficultyTemplate* difficulty = nullptr;
};

// A daily: its difficulties, what the chosen one costs and gives, and how often it may be played today.
class ActivityCommonUI : public Screen<ActivityCommonUI> {
 public:
    std::string entranceLogicName;  // of the battles
    void setActivityTemplate(uint32_t activityId);
    void freshData(int index);  // chooses a difficulty

    Button* getGoButton() const { return goButton; }
    void guideGoClick(GuideEvent*);

    void initFields() override;
    void refresh() override;
    void onEnter() override;
    TouchHandler onLocateTouchCallback(Str name) override;

 private:
    const qd::StageTemplate* chosenStage() const;
    int playsLeft() const;
    void showDrops(const qd::StageTemplate&);
    void start();

    Child<Button> goButton{this, "GameStartBtn"};
    Child<Text> name{this, "NomalActivityName"};
    Child<Text> description{this, "ActivityDescription"};
    Child<ImageView> picture{this, "picture"};
    Child<Node> drops{this, "dropNode"};
    Child<Node> reward{this, "Image_reward"};
    Child<Text> playsText{this, "baitiao2/cishu"};
    Child<Text> costText{this, "baitiao2/mainnum"};
    Child<DifficultyButtonUI> difficulties[6]{{this, "nandu1"}, {this, "nandu2"}, {this, "nandu3"},
                                              {this, "nandu4"}, {this, "nandu5"}, {this, "nandu6"}};
    StageComments comments{this};
    const qd::ActivityTemplate* activity = nullptr;
    DifficultyButtonUI* chosen = nullptr;
};
