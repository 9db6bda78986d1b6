#pragma once

#include "Classes/Template/ShopTemplate.h"
#include "account/PollTimer.h"
#include "core/GameObject.h"
#include "proto/shop_messages.h"

namespace qd {

// One trader's wares, as the server last told them.
class GameShop : public GameObject {
 public:
    static Ref<GameShop> create(Id id, uint32_t tmplId);  // null for an unknown trader
    const char* getObjectTypeString() const override { return "GameShop"; }
    void onClean() override { timeOver.cancel(); }

    const ShopTemplate& getTemplate() const { return tmpl; }
    bool isAutoRefresh() const { return !tmpl.refreshTimes.empty(); }

    uint32_t type = permanentShop;
    std::vector<GameGoods> goods;
    GameGoods* getGoodsByIndex(int16_t index);  // null when there are none

    // A timed trader leaves then; any other ignores it. Server seconds.
    void setEndTime(int64_t seconds);
    int64_t getEndTime() const { return endTime; }

    void setRefreshTimes(uint32_t count, uint64_t time) { restocks = {count, time}; }
    int getRefreshTimes() const { return restocks.getCurrentDayCount(); }  // paid for today

 private:
    GameShop(Id id, const ShopTemplate& tmpl) : GameObject(id), tmpl(tmpl) {}

    const ShopTemplate& tmpl;
    CostCount restocks;
    int64_t endTime = 0;
    PollTimer timeOver;
};

}  // namespace qd
