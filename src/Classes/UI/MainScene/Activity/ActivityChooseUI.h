#pragma once

#include <vector>

#include "Classes/UI/Screen.h"
#include "proto/activity_messages.h"

// The quay's notice board: a poster for each competition that runs, with its count-down, and for each daily of this
// weekday. The lifebuoy beside it leads to the adventures.
class ActivityChooseUI : public Screen<ActivityChooseUI> {
 public:
    void setData(const std::vector<qd::ActZone>& shown) { zones = shown; }  // before show()
    void refreashAdventure();

    void initFields() override;
    void refresh() override;
    void onExit() override;
    void onGainFocus() override;
    void update(float dt) override;

 private:
    struct Poster {
        Poster(KLWidget* screen, int number);

        Child<ImageView> picture;
        Child<Text> timeText{picture, "timeText"};
        Child<Text> nameText{picture, "nameText"};
        Child<Widget> touchArea{picture, "Touch"};
        int64_t endTime = 0;  // 0: it doesn't count down
    };
    void hang(const qd::ActZone&, int weekday);
    static void choose(uint32_t activityId);
    static void enterAdventure();

    Poster posters[9]{{this, 1}, {this, 2}, {this, 3}, {this, 4}, {this, 5},
                      {this, 6}, {this, 7}, {this, 8}, {this, 9}};
    Child<Button> adventureButton{this, "adventureBtn"};
    Child<Button> openAdventureButton{this, "adventureBtn2"};
    Child<Text> levelText{this, "txtLevel"};
    Child<Text> dateText{this, "txtChapter"};
    std::vector<qd::ActZone> zones;
};
