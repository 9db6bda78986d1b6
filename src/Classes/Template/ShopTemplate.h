#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// Something for sale. The server adds goods of its own to the table.
struct GoodsTemplate {
    unsigned tmplId = 0;
    int itemId = 0;
    int moneyType = 0;
    uint16_t vipLevel = 0;
    uint16_t itemNum = 0;  // this, icon and orginPrice come from the server only
    int icon = 0;
    int moneyValue = 0;
    int orginPrice = 0;
    std::string name;
};

// A trader.
struct ShopTemplate {
    unsigned tmplId = 0;
    int moneyTmplId = 0;
    int refreshDict = 0;
    uint16_t type = 0;  // without effect
    uint16_t vip = 0;
    uint16_t level = 0;
    int64_t duration = 0;
    std::string pic;
    std::string title;
    std::string name;
    std::string welcome;
    std::vector<std::string> words;         // what the trader says
    std::vector<std::string> refreshTimes;  // times of day
};

// A tab of the mall.
struct IMallShelfTemplate {
    virtual ~IMallShelfTemplate() = default;

    int shelfType = 0;  // 1 when a trader's goods are drawn for it, else 0
    unsigned tmplId = 0;
    int showPosition = 0;
    std::string name;
    std::string picSelect;
    std::string picUnselect;
};

struct MallShelfTemplate : IMallShelfTemplate {};

struct MallRandomShelfTemplate : IMallShelfTemplate {
    MallRandomShelfTemplate() { shelfType = 1; }

    int traderId = 0;
};

// A draw of prizes, one or ten at a time.
struct VendorTemplate {
    unsigned tmplId = 0;
    std::string name;
    int dayFreeResetCount = 0;
    int dayFreeResetInterval = 0;
    std::string firstVendDescription;
    std::string firstTenVendDescription;
    std::string nofirstDescription;
    unsigned vendItemId = 0;          // pays for a draw
    unsigned firstVendItemId = 0;     // what the very first draws give
    unsigned firstTenVendItemId = 0;  // what the very first draws give
    int compensateCount = 0;          // draws until the consolation prize
    std::vector<unsigned> dropTmpIds;
    uint16_t needVipLevel = 0;
    unsigned consumeFinanceType = 0;
    unsigned consumeFinanceCount = 0;
    float tenVendDiscount = 0;
};

// What a draw gives during one time.
struct VendorDropItemTemplate {
    unsigned tmplId = 0;
    int64_t dropBeginTime = 0;              // without effect
    int64_t dropEndTime = 0;                // without effect
    unsigned commonDropItemId = 0;          // without effect
    unsigned compensateDropItemId = 0;      // without effect
    std::vector<unsigned> rareShowItemIds;  // without effect
    unsigned bigPrizeItemId = 0;            // without effect
    std::string name;
};

}  // namespace qd

void LoadAllShopTemplates();
void LoadAllVendorTemplates();
