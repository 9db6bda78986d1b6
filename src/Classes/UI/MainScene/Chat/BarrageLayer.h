#pragma once

#include <deque>

#include "Classes/UI/KLWidget.h"
#include "account/chat/GameBarrageManager.h"

// Comments of players that cross a page from right to left, one after the other.
class BarrageLayer : public Node {
 public:
    static BarrageLayer* create() { return make<BarrageLayer>(); }

    int interval = 1000;  // milliseconds between two of them
    float fontSize = 20;

    void addBarrage(const qd::Barrage& comment) { queue.push_back(comment); }
    void beginBarrage();

    // --- Kept for other callers ---
    void clearBarrageQueue() { queue.clear(); }

 private:
    void initBarrageLable();

    std::deque<qd::Barrage> queue;
};

// Comments on what a page is about. A member of the page, whose scenery has z=-1: they pass between it and the rest.
class StageComments {
 public:
    explicit StageComments(KLWidget* page);

    // Asks for them, unless the player doesn't want any. They set out as soon as they are there.
    void show(int id, qd::GameBarrageManager::Page kind);
    void clear();

 private:
    void begin();

    KLWidget* page;
    Weak<BarrageLayer> layer;
    int key = 0;
};
