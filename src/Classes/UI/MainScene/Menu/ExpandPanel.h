#pragma once

#include <vector>

#include "Classes/UI/KLWidget.h"

// The town's menu: a row of buttons to the left of the expand button and a column above it, which fold away behind it.
// It stands at the expand button's place and is open at first. All its buttons are of one size.
class ExpandPanel : public Node {
 public:
    static ExpandPanel* create(Node* expandButton);
    bool initWithButton(Node* expandButton);

    // Places count from the left and from the top; -1 is behind the last.
    void addButtons(const std::vector<Node*>& buttons);
    void addButton(Node* button, int index);
    void addVButton(Node* button, int index);
    int getButtonCount() const;  // of the longer arm

    // The buttons slide out or away; the more there are, the longer it takes.
    float getSlideSeconds() const;
    void showAction();
    void hideAction();
    void lay(bool open);  // at once
    void relayout();

    // --- Kept for other callers ---
    void addButtonWithAction(Node* button, int index);  // it drops into the row

 private:
    struct Arm {
        Panel* panel = nullptr;
        std::vector<Node*> buttons;
    };

    void insert(Arm&, Node* button, int index);
    void slide();
    // Each button with the place that it has in the open, or the folded, menu.
    std::vector<std::pair<Node*, Vec2>> places() const;

    Arm row;
    Arm column;
    Size buttonSize;
    bool isOpen = true;
};
