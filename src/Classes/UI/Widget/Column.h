#pragma once

#include <utility>
#include <vector>

#include "engine/engine.h"

// Fills a scroll view with rows of any height, the first on top. A short list stays at the top.
//
//     Column column(*view, 15);
//     column.add(heading, 20, 8);
//     column.done();
class Column {
 public:
    // Empties the view.
    explicit Column(engine::ScrollView& view, float top = 0) : view(view), height(top) { view.removeAllChildren(); }

    void add(engine::Node* row, float x, float gapBelow = 0) {
        row->setAnchorPoint({0, 1});
        view.addChild(row);
        rows.push_back({row, {x, height}});
        height += row->getContentSize().height + gapBelow;
    }

    float getHeight() const { return height; }

    void done() {
        view.setInnerContainerSize({view.getContentSize().width, height});
        for (const auto& [row, place] : rows) row->setPosition(place.x, view.getInnerContainerSize().height - place.y);
    }

 private:
    engine::ScrollView& view;
    float height;
    std::vector<std::pair<engine::Node*, engine::Vec2 /*from the upper left*/>> rows;
};
