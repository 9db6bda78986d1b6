#include "player/drops.h"

#include "Classes/Template/ItemTemplate.h"
#include "frame/dice.h"

namespace server {

using namespace qd;

namespace {

constexpr int deepestBox = 8;

void drawFrom(uint32_t tmplId, Drops& drops, int depth) {
    const auto* item = getTemplate<ItemTemplate>(tmplId);
    const auto* list = getTemplate<DropListTempLate>(tmplId);
    if (!item || !list || depth > deepestBox) return;
    const auto give = [&](const DropItem& entry) {
        const auto* given = getTemplate<ItemTemplate>(entry.itemTmplId);
        if (!given) return;
        if (given->type == ITEM_BOX) return drawFrom(entry.itemTmplId, drops, depth + 1);
        if (const int count = randomBetween(entry.minDropNumber, entry.maxDropNumber)) drops[entry.itemTmplId] += count;
    };
    if (item->type == ITEM_PACK)
        for (const DropItem& entry : list->dropItemList) give(entry);
    if (item->type == ITEM_BOX)
        if (const DropItem* entry = drawByWeight(list->dropItemList)) give(*entry);
}

}  // namespace

void draw(uint32_t boxId, Drops& drops) { drawFrom(boxId, drops, 0); }

Json toList(const Drops& drops) {
    Json list = Json::array();
    for (const auto& [item, count] : drops) list.push_back({{"itemId", item}, {"count", count}});
    return list;
}

}  // namespace server
