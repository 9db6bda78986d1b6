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
// What a formation may have in place of a group.
inline constexpr int noGroupChosenYet = -1;  // the first one that holds chips goes along
inline constexpr int noChipsWanted = -2;

// Each by the chip's level, scaled by its quality.
uint32_t chipRecastGold(const ItemTemplate& chip);
uint32_t chipRecastCode(const ItemTemplate& chip);
uint32_t chipResolveCode(const ItemTemplate& chip);

}  // namespace qd
