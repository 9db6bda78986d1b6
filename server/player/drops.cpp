/*
 * Adds up what opened packs give into one count per item, and writes such counts as a JSON list
 * ordered by item id.
 */
#include "player/drops.h"

#include "Classes/Template/drop_packs.h"
#include "frame/dice.h"

namespace server {

void draw(uint32_t boxId, Drops& drops) {
    qd::openPack(boxId, randomBetween, [&drops](unsigned itemId, int count) {
        // A count of 0 would otherwise leave an empty entry.
        if (count) drops[itemId] += count;
    });
}

Json toList(const Drops& drops) {
    Json list = Json::array();
    for (const auto& [item, count] : drops) list.push_back({{"itemId", item}, {"count", count}});
    return list;
}

}  // namespace server
