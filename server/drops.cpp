#include "drops.h"

#include "Classes/Template/ItemTemplate.h"
#include "Player.h"

using namespace qd;

namespace {

constexpr int bag = 4, box = 5;  // a bag gives all it lists, a box one entry by weight
constexpr int deepest = 8;

const DropItem* drawOne(const DropListTempLate& list) {
    int weights = 0;
    for (const DropItem& entry : list.dropItemList) weights += entry.weight;
    int ticket = weights > 0 ? randomBetween(1, weights) : 0;
    for (const DropItem& entry : list.dropItemList)
        if (ticket > 0 && (ticket -= entry.weight) <= 0) return &entry;
    return nullptr;
}

void drawFrom(uint32_t tmplId, Drops& drops, int depth) {
    const auto* item = getTemplate<ItemTemplate>(tmplId);
    const auto* list = getTemplate<DropListTempLate>(tmplId);
    if (!item || !list || depth > deepest) return;
    const auto give = [&](const DropItem& entry) {
        const auto* given = getTemplate<ItemTemplate>(entry.itemTmplId);
        if (given && given->type == box) return drawFrom(entry.itemTmplId, drops, depth + 1);
        drops[entry.itemTmplId] += randomBetween(entry.minDropNumber, entry.maxDropNumber);
    };
    if (item->type == bag)
        for (const DropItem& entry : list->dropItemList) give(entry);
    if (item->type == box)
        if (const DropItem* entry = drawOne(*list)) give(*entry);
}

}  // namespace

void draw(uint32_t boxId, Drops& drops) { drawFrom(boxId, drops, 0); }

Json toList(const Drops& drops) {
    Json list = Json::array();
    for (const auto& [item, count] : drops) list.push_back({{"itemId", item}, {"count", count}});
    return list;
}
