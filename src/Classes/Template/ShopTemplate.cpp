#include "Classes/Template/ShopTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, GoodsTemplate& goods) {
    row.FIELDS(goods.tmplId, goods.itemId, goods.moneyType, goods.vipLevel, goods.moneyValue, goods.name);
    row.refers<ItemTemplate>("itemId");
    row.refers<MoneyTemplate>("moneyType");
}

void read(Row row, ShopTemplate& shop) {
    row.FIELDS(shop.tmplId, shop.moneyTmplId, shop.refreshDict, shop.type, shop.vip, shop.level, shop.duration,
               shop.pic, shop.title, shop.name, shop.welcome);
    row.values("words", "word", shop.words);
    row.values("refreshTimes", "refreshTime", shop.refreshTimes);
    row.refers<MoneyTemplate>("moneyTmplId");
    row.refers<CommonDictTemplate>("refreshDict");
}

void read(Row row, IMallShelfTemplate& shelf) {
    row.FIELDS(shelf.tmplId, shelf.showPosition, shelf.name, shelf.picSelect, shelf.picUnselect);
}

void read(Row row, MallRandomShelfTemplate& shelf) {
    read(row, static_cast<IMallShelfTemplate&>(shelf));
    row.integer("traderId", shelf.traderId);
    row.refers<ShopTemplate>("traderId");
}

void read(Row row, VendorTemplate& vendor) {
    row.natural("tmplId", vendor.tmplId);
    row.natural("vendItemId", vendor.vendItemId);
    row.natural("firstVendItemId", vendor.firstVendItemId);
    row.natural("firstTenVendItemId", vendor.firstTenVendItemId);
    row.natural("needVipLevel", vendor.needVipLevel);
    row.natural("consumeFinanceType", vendor.consumeFinanceType);
    row.natural("consumeFinanceCount", vendor.consumeFinanceCount);
    row.FIELDS(vendor.name, vendor.firstVendDescription, vendor.firstTenVendDescription, vendor.nofirstDescription,
               vendor.dayFreeResetCount, vendor.dayFreeResetInterval, vendor.compensateCount, vendor.tenVendDiscount);
    row.plain("dropTmpIds", vendor.dropTmpIds);
    row.refers<ItemTemplate>("vendItemId", "firstVendItemId", "firstTenVendItemId");
    row.refers<ItemTemplate>("dropTmpIds");
    row.refers<MoneyTemplate>("consumeFinanceType");
}

void read(Row row, VendorDropItemTemplate& drop) {
    row.natural("tmplId", drop.tmplId);
    row.natural("commonDropItemId", drop.commonDropItemId);
    row.natural("compensateDropItemId", drop.compensateDropItemId);
    row.natural("bigPrizeItemId", drop.bigPrizeItemId);
    row.FIELDS(drop.dropBeginTime, drop.dropEndTime, drop.name);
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
