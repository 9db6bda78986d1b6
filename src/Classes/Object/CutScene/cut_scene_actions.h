// What the steps of a cut scene do. A step is a map: "action" names a row of the lists in this folder, the other keys
// are its parameters. Places are points of the layer that holds the fighters. With "unlessHero" a step is left out for
// whoever plays that hero, with "with" for whoever hasn't brought that partner, with "without" for whoever has: nobody
// speaks, or is spoken to, who isn't there.
#pragma once

#include <vector>

#include "Classes/Scene/Battle/BattleField.h"
#include "engine/engine.h"

// Nothing happens for an unknown action, without one of its required keys, or when what it acts on isn't there.
void runCutSceneAction(const engine::Value& step);

namespace cutscene {

using engine::Value;

struct ActionRow {
    int code;
    const char* name;
    std::vector<const char*> required;
    void (*inBattle)(const Value& step, BattleField&) = nullptr;
    void (*anywhere)(const Value& step) = nullptr;
};
using ActionRows = std::vector<ActionRow>;

ActionRows fighterActions();
ActionRows propActions();
ActionRows directionActions();  // camera, talk, sound, and hooks into the game

bool has(const Value& step, const std::vector<const char*>& keys);
inline bool has(const Value& step, const char* key) { return !step[key].isNull(); }
inline engine::Vec2 pointOf(const Value& step) { return {step["x"].asFloat(), step["y"].asFloat()}; }
inline float secondsOf(const Value& step) { return std::max(0.0f, step["duration"].asFloat()); }
int drawingOrderAt(float y);

}  // namespace cutscene
