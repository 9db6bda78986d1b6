#include "Classes/Template/drop_packs.h"

#include <set>

namespace qd {

namespace {

using Between = int (*)(int from, int to);
using Give = std::function<void(unsigned itemTmplId, int count)>;

class Opening {
 public:
    Opening(Between between, const Give& give, BoxInside boxInside)
        : between(between), give(give), boxInside(boxInside) {}

    void open(unsigned itemTmplId) {
        const auto* item = getTemplate<ItemTemplate>(itemTmplId);
        const auto* list = getTemplate<DropListTempLate>(itemTmplId);
        if (!item || !list || !opened.insert(itemTmplId).second) return;
        if (item->type == ITEM_BOX) {
            if (const DropItem* entry = draw(list->dropItemList)) take(*entry);
        } else if (item->type == ITEM_PACK) {
            for (const DropItem& entry : list->dropItemList)
                if (!take(entry) && boxInside == BoxInside::beside) break;
        }
        opened.erase(itemTmplId);
    }

 private:
    const DropItem* draw(const std::vector<DropItem>& entries) const {
        unsigned sum = 0, reached = 0;
        for (const DropItem& entry : entries) sum += entry.weight;
        if (sum == 0) return nullptr;
        const auto drawn = unsigned(between(1, int(sum)));
        for (const DropItem& entry : entries)
            if ((reached += entry.weight) >= drawn) return &entry;
        return nullptr;
    }

    bool take(const DropItem& entry) {
        const auto* item = getTemplate<ItemTemplate>(entry.itemTmplId);
        if (!item) return false;
        const bool isBox = item->type == ITEM_BOX;
        if (isBox) open(entry.itemTmplId);
        if (!isBox || boxInside == BoxInside::beside)
            give(entry.itemTmplId, between(entry.minDropNumber, entry.maxDropNumber));
        return true;
    }

    const Between between;
    const Give& give;
    const BoxInside boxInside;
    std::set<unsigned> opened;  // one that lies in itself by mistake is opened once
};

}  // namespace

void openPack(unsigned itemTmplId, Between between, const Give& give, BoxInside boxInside) {
    Opening(between, give, boxInside).open(itemTmplId);
}

}  // namespace qd
