// What another errand costs, and how lucky partners are on one.
#pragma once

#include <cstdint>
#include <optional>

namespace qd {

struct PartnerTaskConfigTemplate;
struct PartnerTaskTemplate;

enum ErrandStatus { errandOffered = 0, errandRunning = 1, errandFinished = 2 };
inline constexpr size_t mostErrandPartners = 3;

const PartnerTaskConfigTemplate* errandRules();  // null when the table lacks them
// The goods whose price is that of the nth new offer, from 1; beyond the table its last.
std::optional<uint32_t> errandRefreshGoods(int nth);

struct ErrandParty {
    int partners = 0;
    int recommended = 0;  // of these
    uint64_t strength = 0;
};
// In per cent; each full hundred is a rich chest, and the rest the chance of one more.
unsigned errandLuck(const PartnerTaskTemplate& chapter, int quality, const ErrandParty& party);

}  // namespace qd
