#pragma once

#include <vector>

#include "Classes/Template/ActivityTemplate.h"
#include "engine/engine.h"

using namespace engine;

// The column that leads to the ranking boards: a plate for each group, under which its boards unfold. One group is open
// at a time, and choosing a board asks for it.
class RankNavigationUI : public Node {
 public:
    RankNavigationUI();

    void setScroll(ScrollView* view);  // hangs itself into it
    void setData(int op);              // opens the group of that board, and asks for it; 0: the very first
    // What the tables say of the chosen board.
    const qd::BoardInfo& getBoardInfo() const;

 private:
    struct Group {
        const qd::RankBoardTemplate* boards;
        Button* button;
        Node* smallContainer = nullptr;  // the boards; made when they first unfold
    };

    void createBigBtn(const qd::RankBoardTemplate& boards);
    void createSmallBtn(Group& group);
    void toggle(size_t index);
    void unfold(int index);  // -1: none
    void setCurBtn(Button* button);
    void getRank(int op);
    void relayout();

    std::vector<Group> groups;
    int curGroup = -1;  // the open one
    int shownGroup = 0;
    int curBoard = 0;
    Button* curSmallBtn = nullptr;
    ScrollView* scroll = nullptr;
};
