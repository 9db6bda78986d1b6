#pragma once

#include <unordered_map>
#include <vector>

#include "Classes/UI/Widget/FrameWidget.h"

// A strip of rewards that pop in one after the other; then it scrolls back to the first. At one that is a whole new
// hero or partner it shows the card and waits until that is closed.
class ItemListViewUI : public Node {
 public:
    struct Entry {
        enum Mark : uint8_t { limited, random, ordinary };

        uint32_t itemId = 0;
        uint16_t count = 0;
        Mark mark = ordinary;
        bool operator==(const Entry&) const = default;
    };

    static ItemListViewUI* create(int visibleCount);

    // Before reloadData(): this item stands for that fighter.
    void addPartner(uint32_t itemId, uint64_t partnerId) { partnerCards[itemId] = partnerId; }
    void addAvatar(uint32_t itemId, uint64_t avatarId) { avatarCards[itemId] = avatarId; }
    void reloadData(std::vector<Entry>);  // places those that aren't placed yet

    void onEnter() override;
    void onExit() override;

 private:
    void initListView(int visibleCount);
    FrameWidget* addFrame(const Entry&);
    void onAppeared(FrameWidget*, size_t index);
    uint64_t fighterOf(const Entry&) const;  // 0: it is only an item

    ListView* listView = nullptr;
    std::vector<Entry> entries;
    std::unordered_map<uint32_t, uint64_t> partnerCards;
    std::unordered_map<uint32_t, uint64_t> avatarCards;
    size_t nextIndex = 0;
    int visibleCount = 0;
    bool showsCard = false;
    Listeners listeners;
};
