#pragma once

#include "engine/node.h"

namespace qd {
struct MessageEndGuildStage;
struct StageEndMsg;
struct SurvivalEndData;
}  // namespace qd

// The screens that a battle puts on its HUD. They live in a room above it, so each area's list of screens fills in its
// own. A battle that ends without its screen leaves for the town.
struct BattleScreens {
    static inline engine::Fn<engine::Node&> pause;
    static inline engine::Fn<engine::Node&> lost;
    static inline engine::Fn<engine::Node&, const qd::StageEndMsg&> stageResult;  // level-ups, the win, weapon cards
    static inline engine::Fn<engine::Node&, const qd::StageEndMsg&> climbResult;
    static inline engine::Fn<engine::Node&, const qd::MessageEndGuildStage&> raidResult;
    static inline engine::Fn<engine::Node&, const qd::SurvivalEndData&, float /*height*/> survivalResult;
};
