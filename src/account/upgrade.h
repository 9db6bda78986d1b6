// What all upgrades have in common: values and prices out of tables, and whether the player can pay.
#pragma once

#include <optional>
#include <vector>

#include "account/terms/prices.h"
#include "core/attribute_map.h"
#include "world/UpgradeCheck.h"

namespace qd {

class GameAccount;

// The bundle of attributes of one level; empty when there is none.
const AttributeMap& attributesOf(unsigned groupId, unsigned level);
void addAttribute(AttributeMap& sum, uint16_t id, std::pair<float, float> value);
// Those of the ids that the bundle holds.
void addAttributes(AttributeMap& sum, const AttributeMap& bundle, const std::vector<unsigned>& ids);

std::optional<int64_t> tableValue(unsigned dictId, int key);

// Money after a purchase. The server has agreed to it, so a price above the balance leaves nothing rather than much.
inline uint64_t left(uint64_t have, uint64_t price) { return have > price ? have - price : 0; }

// The end of an upgrade check: an UpgradeCheck. The two last answers are those for a missing price and entry.
int canAfford(const GameAccount& account, const Price& price, int noPrice, int noItems);

}  // namespace qd
