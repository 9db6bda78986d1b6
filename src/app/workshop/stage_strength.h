#pragma once

#include <cstdint>

namespace qd {
struct GuildStageConfigTemplate;
}

// How strong the creatures of a stage are, by the page from which players enter it: the map, an adventure, the tower.
struct StageStrength {
    int level = 0;  // 0: the stage's own
    float health = 1, damage = 1;
    int suppressTmplId = 0;
    unsigned expectedPower = 0;
    const qd::GuildStageConfigTemplate* raid = nullptr;  // its rules
};

// Some stages are played at several difficulties: the one nearest to this level, or the easiest for 0.
StageStrength strengthOf(uint32_t stageId, int level);

// Begins it in the current world as its page would, without a server; at the difficulty for that level, or for the
// hero's own at 0. False when it can't begin.
bool enterStage(uint32_t stageId, int level);
