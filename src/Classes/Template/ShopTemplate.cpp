#include "Classes/Template/ShopTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, GoodsTemplate& goods) {
    row.ints("tmplId", goods.tmplId, "itemId", goods.itemId, "moneyType", goods.moneyType, "vipLevel", goods.vipLevel,
             "moneyValue", goods.moneyValue);
    row.texts("name", goods.name);
    row.refers<ItemTemplate>("itemId");
    row.refers<MoneyTemplate>("moneyType");
}

void read(Row row, ShopTemplate& shop) {
    row.ints("tmplId", shop.tmplId, "moneyTmplId", shop.moneyTmplId, "refreshDict", shop.refreshDict, "type", shop.type,
             "vip", shop.vip, "level", shop.level);
    row.longs("duration", shop.duration);
    row.texts("pic", shop.pic, "title", shop.title, "name", shop.name, "welcome", shop.welcome);
    row.values("words", "word", shop.words);
    row.values("refreshTimes", "refreshTime", shop.refreshTimes);
    row.refers<MoneyTemplate>("moneyTmplId");
    row.refers<CommonDictTemplate>("refreshDict");
}

void read(Row row, IMallShelfTemplate& shelf) {
    row.ints("tmplId", shelf.tmplId, "showPosition", shelf.showPosition);
    row.texts("name", shelf.name, "picSelect", shelf.picSelect, "picUnselect", shelf.picUnselect);
}

void read(Row row, MallRandomShelfTemplate& shelf) {
    read(row, static_cast<IMallShelfTemplate&>(shelf));
    row.ints("traderId", shelf.traderId);
    row.refers<ShopTemplate>("traderId");
}

void read(Row row, VendorTemplate& vendor) {
    row.uints("tmplId", vendor.tmplId, "vendItemId", vendor.vendItemId, "firstVendItemId", vendor.firstVendItemId,
              "firstTenVendItemId", vendor.firstTenVendItemId, "needVipLevel", vendor.needVipLevel,
              "consumeFinanceType", vendor.consumeFinanceType, "consumeFinanceCount", vendor.consumeFinanceCount);
    row.texts("name", vendor.name, "firstVendDescription", vendor.firstVendDescription,
              "firstTenVendDescription", vendor.firstTenVendDescription,
              "nofirstDescription", vendor.nofirstDescription);
    row.ints("dayFreeResetCount", vendor.dayFreeResetCount, "dayFreeResetInterval", vendor.dayFreeResetInterval,
             "compensateCount", vendor.compensateCount);
    row.reals("tenVendDiscount", vendor.tenVendDiscount);
    row.plain("dropTmpIds", vendor.dropTmpIds);
    row.refers<ItemTemplate>("vendItemId", "firstVendItemId", "firstTenVendItemId");
    row.refers<VendorDropItemTemplate>("dropTmpIds");
    row.refers<MoneyTemplate>("consumeFinanceType");
}

void read(Row row, VendorDropItemTemplate& drop) {
    row.uints("tmplId", drop.tmplId, "commonDropItemId", drop.commonDropItemId,
              "compensateDropItemId", drop.compensateDropItemId, "bigPrizeItemId", drop.bigPrizeItemId);
    row.longs("dropBeginTime", drop.dropBeginTime, "dropEndTime", drop.dropEndTime);
    row.texts("name", drop.name);
    row.plain("rareShowItemIds", drop.rareShowItemIds);
    row.refers<ItemTemplate>("commonDropItemId", "compensateDropItemId", "rareShowItemIds", "bigPrizeItemId");
}

}  // namespace qd

void LoadAllShopTemplates() {
    using namespace qd;
    loadTable<GoodsTemplate>("template/tpl_goods.json", {ErrorLog, "tpl_goods.json"}) &&
        loadTable<ShopTemplate>("template/tpl_trader.json", {ErrorLog, "tpl_trader.json"}) &&
        loadTable<MallShelfTemplate>("template/tpl_shopping_center.json", {ErrorLog, "tpl_shopping_center.json"}) &&
        loadTable<MallRandomShelfTemplate>("template/tpl_shopping_center_random.json",
                                           {ErrorLog, "tpl_shopping_center_random.json"});
}

void LoadAllVendorTemplates() {
    using namespace qd;
    loadTable<VendorTemplate>("template/tpl_vendor.json", {ErrorLog, "tpl_vendor.json"}) &&
        loadTable<VendorDropItemTemplate>("template/tpl_vendor_item.json", {ErrorLog, "tpl_vendor_item.json"});
}
