#pragma once

#include <map>

#include "Classes/Template/GuildTemplate.h"

namespace qd {

const GuildStageConfigTemplate& raidRules(const GuildChapterTemplate& chapter);

// The bosses of a raid's stage, and their full hit points.
std::map<uint32_t, double> raidBosses(const GuildChapterTemplate& chapter, const GuildStageTemplate& stage);

// What one battle brings a fighter of that level, in the guild's currency.
int64_t raidPay(const GuildStageConfigTemplate& rules, int level, double hurt, bool isLastBlow);

}  // namespace qd
