/*
 * Works out the gold and codes for recasting or resolving a chip; the three public functions
 * differ only in which level table and which quality ratio they hand to the shared helper.
 */
#include "account/terms/chips.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/upgrade.h"

namespace qd {
namespace {

// The member pointers choose the table and the ratio.
uint32_t byLevelAndQuality(const ItemTemplate& chip, int ServerConfigTemplate::* dict, float QualityTemplate::* ratio) {
    const auto value = tableValue(ServerConfigTemplate::getInstance()->*dict, chip.requireLevel);
    const auto* quality = getTemplate<QualityTemplate>(chip.quality);
    // The fraction is cut off: 101 at a ratio of 1.5 gives 151. A level missing from the table or
    // an unknown quality gives 0.
    return value && quality ? uint32_t(float(*value) * quality->*ratio) : 0;
}

}  // namespace

uint32_t chipRecastGold(const ItemTemplate& chip) {
    return byLevelAndQuality(chip, &ServerConfigTemplate::ChipCodingCostDictId, &QualityTemplate::chipCodingGoldRatio);
}

uint32_t chipRecastCode(const ItemTemplate& chip) {
    return byLevelAndQuality(chip, &ServerConfigTemplate::chipWashConsumeCodeDict,
                             &QualityTemplate::chipWashConsumeCodeRatio);
}

uint32_t chipResolveCode(const ItemTemplate& chip) {
    return byLevelAndQuality(chip, &ServerConfigTemplate::chipResolvedOutputDict,
                             &QualityTemplate::chipResolvedOutputRatio);
}

}  // namespace qd
