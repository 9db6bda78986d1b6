#pragma once

#include "engine/engine.h"

namespace qd {
struct StageTemplate;
}

// A stage on the map: a lamp, or for one that can be fought again the head of its last enemy with the stars won.
// Its name stands below it, and what it opens.
class StageNode : public engine::Widget {
 public:
    enum State {
        open = 1,
        unreached,
        levelTooLow,
        normalStageFirst,  // an elite one, whose normal stage isn't won
        lampWon,
        lampUnreached
    };

    static StageNode* create() { return engine::make<StageNode>(); }
    bool init() override;

    void refresh(const qd::StageTemplate&, int stars, State, bool showDesc);
    void keepWordsClearOf(const engine::Rect& area);  // of the map; they move from below the lamp to above it

 private:
    void showLamp(const qd::StageTemplate&, State);
    void showHead(const qd::StageTemplate&);
    void showStars(int count);
    void showNote(engine::Str text);

    engine::ImageView* baseImage = nullptr;
    engine::ImageView* headGround = nullptr;
    engine::ImageView* headFrame = nullptr;
    engine::ImageView* starBase = nullptr;
    engine::ImageView* stars[3]{};
    engine::Text* nameText = nullptr;
    engine::ImageView* infoFrame = nullptr;
    engine::Text* infoText = nullptr;
};
