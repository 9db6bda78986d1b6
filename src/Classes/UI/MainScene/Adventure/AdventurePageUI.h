#pragma once

#include <vector>

#include "Classes/UI/MainScene/Stage/DoubleRewardBadge.h"

struct GuideEvent;
namespace qd {
struct AdventureDifficultyTemplate;
struct AdventureTemplate;
}  // namespace qd

// An adventure to choose. It is grey and locked until the account's level reaches it.
class AdventurePanelItemUI : public Screen<AdventurePanelItemUI> {
 public:
    void setData(const qd::AdventureTemplate*);
    void setCallBack(Fn<AdventurePanelItemUI*> chosen) { callback = std::move(chosen); }
    void initContentSize() { setContentSize(background->getContentSize()); }

    void initFields() override;

 private:
    void onPanelTouch();

    Child<ImageView> background{this, "bg"};
    Child<Node> lock{this, "lock"};
    Child<Text> level{this, "count"};
    Child<Text> name{this, "nametxt"};
    Child<ImageView> picture{this, "picture"};
    const qd::AdventureTemplate* adventure = nullptr;
    Fn<AdventurePanelItemUI*> callback;
};

// Three of them.
class AdventurePageViewItemUI : public Screen<AdventurePageViewItemUI> {
 public:
    Child<AdventurePanelItemUI> panels[3]{{this, "panel1/a"}, {this, "panel2/a"}, {this, "panel3/a"}};
};

// The map of adventures: all of them in pages of three, the easiest first, and how many may still be begun today.
class AdventurePageUI : public Screen<AdventurePageUI> {
 public:
    AdventurePanelItemUI* getAdventurePanelItem(int index) const;  // null when there is none
    void guideAdventurePanelItem(AdventurePanelItemUI*, GuideEvent*);

    void initFields() override;
    void refresh() override;

 private:
    void showCount();
    void addPage(int first);
    void addDots(int count);
    void showPage();
    void onCellClick(AdventurePanelItemUI*);

    Child<PageView> pages{this, "PageView_1"};
    Child<Node> dotPlace{this, "Image_8"};
    Child<Node> currentDot{this, "Image_10"};
    Child<Button> leftButton{this, "leftBtn"};
    Child<Button> rightButton{this, "rightBtn"};
    Child<Text> countText{this, "txtCount"};
    DoubleRewardBadge badge{this, "Button_3", "Image_36", "Text_54"};

    std::vector<const qd::AdventureTemplate*> adventures;
    std::vector<AdventurePanelItemUI*> panels;
    std::vector<Node*> dots;
};

// The difficulties of an adventure, and what may be found there. "Go" opens it.
class AdventureDifficultyPageUI : public Screen<AdventureDifficultyPageUI> {
 public:
    void refreashData(const qd::AdventureTemplate*);
    void setSelectedDifficulty(int index);
    void guideGoButton(GuideEvent*);

    void initFields() override;

 private:
    void showFinds(const qd::AdventureDifficultyTemplate&);
    void go();

    Child<Button> goButton{this, "Button_1"};
    Child<AdventurePanelItemUI> panel{this, "ProjectNode_2"};
    Child<Node> drops{this, "Node_6"};
    Child<Text> names[3]{{this, "nanduname1"}, {this, "nanduname2"}, {this, "nanduname3"}};
    Child<Button> buttons[3]{{this, "nandu1"}, {this, "nandu2"}, {this, "nandu3"}};
    Child<Node> marks[3]{{this, "nanduchoose1"}, {this, "nanduchoose2"}, {this, "nanduchoose3"}};
    Child<Text> power{this, "powerValue"};
    Child<Text> cost{this, "cost"};
    Child<Text> gains{this, "gains"};
    const qd::AdventureTemplate* adventure = nullptr;
    int selected = 0;
};
