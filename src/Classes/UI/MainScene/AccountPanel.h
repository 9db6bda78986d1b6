#pragma once

#include "Classes/UI/Screen.h"

class NumericLabel;

// The upper edge of the main scene: portrait, name, level and experience; below them the activity buttons, and in the
// middle the town's name and the operators' announcements.
class AccountPanel : public Screen<AccountPanel> {
 public:
    void initFields() override;
    void refresh() override;

    void fadeSceneName() { sceneName->runAction(fadeOut(2)); }
    void onTouchAccountIcon(TouchType);  // a tap opens the player's page
    Widget* getPortrait() const { return portrait; }
    Node* getActivityButton(Str name) const { return activityButtons->getChildByName(name); }

 private:
    void addLevelNumber();
    void addVipNumber();

    Child<Node> portraitFrame{this, "portrait"};
    Child<ImageView> portrait{this, "portrait/imgPhoto"};
    Child<Text> accountName{this, "txtAccountName"};
    Child<LoadingBar> experience{this, "lbExp"};
    Child<Node> levelCaption{this, "lvl"};
    Child<Node> vipPlace{this, "vip"};
    Child<Node> activityPlace{this, "Node_1"};
    Child<Node> sceneName{this, "sceneName"};
    NumericLabel* level = nullptr;
    NumericLabel* vipLevel = nullptr;
    Node* activityButtons = nullptr;
};
