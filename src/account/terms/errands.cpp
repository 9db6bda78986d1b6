/*
 * Looks up the price of new errand offers and reckons the luck of a party, both from the single
 * rules row.
 */
#include "account/terms/errands.h"

#include <algorithm>

#include "Classes/Template/TaskTemplate.h"
#include "account/upgrade.h"

namespace qd {

const PartnerTaskConfigTemplate* errandRules() { return getTemplate<PartnerTaskConfigTemplate>(1); }

std::optional<uint32_t> errandRefreshGoods(int nth) {
    constexpr int longestTable = 1000;
    const auto* rules = errandRules();
    // Walks down to the nearest key that exists: with keys 1 to 5, an nth of 8 ends at 5. The cap
    // bounds the walk for a huge nth.
    for (int key = std::min(nth, longestTable); rules && key >= 1; --key)
        if (const auto goods = tableValue(rules->refreshCostDict, key)) return uint32_t(*goods);
    return std::nullopt;
}

unsigned errandLuck(const PartnerTaskTemplate& chapter, int quality, const ErrandParty& party) {
    const auto* rules = errandRules();
    if (!rules || !rules->qualityParamList.contains(quality)) return 0;
    const auto forAdvice = float(rules->recommendPartnerMFRatio * party.recommended);
    const auto most = float(rules->powerMFRatioMax * party.partners);
    // Strength counts in per cent of the chapter's power, up to a cap that grows with the party; a
    // chapter without power gives the full cap.
    const float forStrength =
        chapter.power > 0 ? std::min(most, float(double(party.strength) * 100 / double(chapter.power))) : most;
    return unsigned(rules->qualityParamList.at(quality).MFRatio * (forAdvice + forStrength));
}

}  // namespace qd
