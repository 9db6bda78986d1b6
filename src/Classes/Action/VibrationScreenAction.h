#pragma once

#include <optional>
#include <string>

#include "engine/engine.h"

// Shakes a node by a script: "framesPerSeconds", "totalFrames" and "contents", a list of moves and zooms that each open
// at their "frame".
class VibrationScreenAction : public engine::IntervalAction {
 public:
    // Null for a script that can't be played. A file's events are sorted here, a value's must come in order.
    static VibrationScreenAction* createWithValue(const engine::ValueMap& script);
    bool initWithValue(const engine::ValueMap& script);
    bool initWithFile(const std::string& path);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;

    engine::Fn<> afterMove;  // for a target that has layers to place

    // --- Kept for other callers ---
    static VibrationScreenAction* createWithFile(const std::string& path);

 private:
    enum EventType { moveFromHere = 1, moveFromStart, zoom };
    template <class T>
    struct Change {
        float start;  // seconds
        float length;
        T from;
        T by;
    };

    float startOf(const engine::Value& event) const { return secondsPerFrame * event["frame"].asFloat(); }
    void openNextEvent();
    void updateMoving(float elapsed);
    void updateScaling(float elapsed);

    engine::ValueList contents;
    size_t eventIndex = 0;
    float secondsPerFrame = 1.f / 30;
    engine::Vec2 startPosition;
    float initialScale = 1;
    std::optional<Change<engine::Vec2>> moving;
    std::optional<Change<float>> scaling;
};
