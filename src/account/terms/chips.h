// The groups that chips are fitted into, and what working on a chip costs and gives.
#pragma once

#include <cstdint>

#include "account/names.h"

namespace qd {

struct ItemTemplate;

inline constexpr int chipPositions = 6;   // numbered from 1
inline constexpr int chipGroupCount = 3;  // numbered from 0
inline constexpr const char* chipGroupFeatures[chipGroupCount] = {FunctionName::chip, FunctionName::chipGroup2,
                                                                  FunctionName::chipGroup3};
inline constexpr int noChipGroup = -1;

// Each by the chip's level, scaled by its quality.
uint32_t chipRecastGold(const ItemTemplate& chip);
uint32_t chipRecastCode(const ItemTemplate& chip);
uint32_t chipResolveCode(const ItemTemplate& chip);

}  // namespace qd
