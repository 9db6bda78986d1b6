#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "Classes/Scene/SceneConfig.h"
#include "engine/engine.h"

using namespace engine;

// All that a battle scene is made from.
struct BattleStart {
    std::shared_ptr<StageInfo> stage;
    uint64_t gameInstanceId = ~0ull;
    uint64_t avatarId = ~0ull;
    unsigned stageTmplId = 0;
    std::string entranceLogic;
};

// What follows a scene. Scenes don't know each other: the program says once, at its start, who makes them.
struct NextScene {
    static inline Fn<> update;  // after the start pictures
    static inline Fn<> login;   // after the update, and when the player has logged out
    static inline std::function<Scene*(const SceneConfig&)> lobby;
    static inline std::function<Scene*(const BattleStart&)> battle;
};
