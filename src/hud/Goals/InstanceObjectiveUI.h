#pragma once

#include <map>
#include <set>

#include "hud/HudWidget.h"

// A stage's objectives. A new one is announced on a banner in the middle of the window and then joins a list that
// grows downward from this node; a completed one is struck out and leaves it. One is played at a time, in their order.
// It measures in window points, so on the HUD it stands at half size.
class InstanceObjectiveUI : public Node {
 public:
    InstanceObjectiveUI();
    void update(float) override;

 private:
    struct Line {
        Node* row = nullptr;
        Text* text = nullptr;
    };

    void buildBanner();
    Text* bannerText(Node* parent, Vec2 at);
    void addTaskTarget(int step, Str text);
    Action scrollIn(Str text);
    void centerFadeOutAction(int step, Str text);
    void addLine(int step, Str text);
    void cancelTaskTarget(int step);
    void deleteLine(int step);

    std::map<int, std::string> activated;  // waiting to be played, by step
    std::set<int> completed;               // likewise
    std::map<int, Line> listed;
    bool busy = false;

    ImageView* banner = nullptr;
    Text* centreText = nullptr;
    Node* scroller = nullptr;
    Text* older = nullptr;  // the two lines of the scroller
    Text* newer = nullptr;
    SkeletonNode* pointer = nullptr;
    Listeners listeners;
};
