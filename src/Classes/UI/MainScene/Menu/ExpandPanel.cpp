#include "Classes/UI/MainScene/Menu/ExpandPanel.h"

#include <algorithm>

namespace {

constexpr float secondsAButton = 0.1f;
constexpr float dropSeconds = 0.5f;
constexpr int slideTag = 1;
constexpr float roundShare = 0.8538f;  // of the expand button's picture: the rest is its margin

}  // namespace

ExpandPanel* ExpandPanel::create(Node* expandButton) {
    auto* menu = make<ExpandPanel>();
    return menu->initWithButton(expandButton) ? menu : nullptr;
}

bool ExpandPanel::initWithButton(Node* expandButton) {
    if (!expandButton) return false;
    buttonSize = expandButton->getContentSize();

    row.panel = make<Panel>();
    row.panel->setAnchorPoint({1, 0.5f});
    row.panel->setPosition(104 - roundShare * buttonSize.width, 13);
    addChild(row.panel);

    column.panel = make<Panel>();
    column.panel->setAnchorPoint({0.5f, 0});
    column.panel->setPosition(0, roundShare * buttonSize.height - 90);
    addChild(column.panel);
    return true;
}

// --- Its buttons ---

void ExpandPanel::addButtons(const std::vector<Node*>& buttons) {
    for (Node* button : buttons) {
        row.panel->addChild(button);
        row.buttons.push_back(button);
    }
    relayout();
}

void ExpandPanel::addButton(Node* button, int index) {
    insert(row, button, index);
    relayout();
}

void ExpandPanel::addVButton(Node* button, int index) {
    insert(column, button, index);
    relayout();
}

void ExpandPanel::addButtonWithAction(Node* added, int index) {
    insert(row, added, index);
    float left = 0;
    for (Node* button : row.buttons) {
        const Size size = button->getContentSize();
        const Vec2 place{left + size.width / 2, size.height / 2};
        if (button == added) button->setPosition(place.x, place.y + 2 * size.height);
        button->runAction(sineIn(moveTo(dropSeconds, place)));
        left += size.width;
    }
}

void ExpandPanel::insert(Arm& arm, Node* button, int index) {
    arm.panel->addChild(button);
    buttonSize = button->getContentSize();
    const bool isInside = index >= 0 && index < std::ssize(arm.buttons);
    arm.buttons.insert(isInside ? arm.buttons.begin() + index : arm.buttons.end(), button);
}

int ExpandPanel::getButtonCount() const {
    return static_cast<int>(std::max(row.buttons.size(), column.buttons.size()));
}

// --- Where they stand ---

std::vector<std::pair<Node*, Vec2>> ExpandPanel::places() const {
    const auto [width, height] = buttonSize;
    const size_t inRow = row.buttons.size();
    const size_t inColumn = column.buttons.size();
    std::vector<std::pair<Node*, Vec2>> all;
    for (size_t i = 0; i < inRow; ++i) {
        const float fromLeft = isOpen ? i + 1 : inRow + 2;
        all.push_back({row.buttons[i], {fromLeft * width, height / 2}});
    }
    for (size_t i = 0; i < inColumn; ++i) {
        const float fromBelow = isOpen ? inColumn - i + 0.5f : -1.5f;
        all.push_back({column.buttons[i], {width / 2, fromBelow * height}});
    }
    return all;
}

void ExpandPanel::relayout() {
    const auto [width, height] = buttonSize;
    if (!row.buttons.empty()) row.panel->setContentSize({(row.buttons.size() + 1.5f) * width, height});
    if (!column.buttons.empty()) column.panel->setContentSize({width, (column.buttons.size() + 1.5f) * height});
    for (const auto& [button, place] : places()) {
        button->stopActionByTag(slideTag);
        button->setAnchorPoint({0.5f, 0.5f});
        button->setPosition(place);
        button->setVisible(isOpen);
    }
}

void ExpandPanel::lay(bool open) {
    isOpen = open;
    relayout();
}

void ExpandPanel::showAction() {
    isOpen = true;
    slide();
}

void ExpandPanel::hideAction() {
    isOpen = false;
    slide();
}

float ExpandPanel::getSlideSeconds() const { return secondsAButton * static_cast<float>(getButtonCount()); }

// Folded buttons are hidden, so that none peeps in from the window's edge.
void ExpandPanel::slide() {
    for (const auto& [button, place] : places()) {
        const Action move = backIn(moveTo(getSlideSeconds(), place));
        button->stopActionByTag(slideTag);
        button->runAction(isOpen ? sequence(appear(), move) : sequence(move, vanish()))->setTag(slideTag);
    }
}
