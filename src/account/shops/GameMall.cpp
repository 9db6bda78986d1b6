/*
 * Stores the mall's goods and shelves as the server tells them. Goods are kept once per id, apart
 * from the shelves, which list only ids; a random shelf therefore writes its amounts and sold
 * marks into the shared goods entry. Each of the goods is also written to the template table,
 * where price lookups find it. Goods have to be added before the random shelves that offer them.
 */
#include "account/shops/GameMall.h"

#include "base/seek.h"
#include "world/GameWorld.h"

namespace qd {

namespace {

void addToGoodsTable(const MallGoodsInfo& info) {
    auto* table = TemplateManager<GoodsTemplate>::getInstance();
    // The row is made only once and afterwards overwritten in place, so pointers to it stay valid
    // and see the new price.
    if (!table->getTemplate(info.goodsId)) table->addTemplate(info.goodsId, std::make_unique<GoodsTemplate>());
    *table->getTemplate(info.goodsId) = {.tmplId = info.goodsId,
                                         .itemId = info.itemId,
                                         .moneyType = info.moneyType,
                                         .vipLevel = info.vipLevel,
                                         .itemNum = info.itemNum,
                                         .icon = info.icon,
                                         .moneyValue = info.moneyValue,
                                         .orginPrice = info.orginPrice,
                                         .name = info.name};
}

}  // namespace

void setBuyTimes(GameGoods& goods, uint32_t count) {
    goods.buyTimes = count;
    // A limit of 0 means unlimited and never sells out. With a limit of 3, a count of 2 leaves the
    // goods open and 3 marks them sold.
    goods.sold = isLimitBuy(goods) && count >= uint32_t(goods.limit);
}

Ref<GameMallShelf> GameMallShelf::create(Id id, uint32_t tmplId, bool random) {
    const IMallShelfTemplate* row = qd::getTemplate<MallShelfTemplate>(tmplId);
    // For a random shelf this result replaces the first even when it is null, so a normal shelf's
    // row never stands in for a missing random one.
    if (random) row = qd::getTemplate<MallRandomShelfTemplate>(tmplId);
    return row ? Ref<GameMallShelf>::adopt(new GameMallShelf(id, *row)) : Ref<GameMallShelf>();
}

const ShopTemplate* GameMallShelf::getTrader() const {
    // Only rows of the random table name a trader, hence the cast from the common base; a normal
    // shelf gives null.
    const auto* row = dynamic_cast<const MallRandomShelfTemplate*>(&tmpl);
    return row ? qd::getTemplate<ShopTemplate>(row->traderId) : nullptr;
}

std::vector<uint32_t> GameMallShelf::getGoodsIds() const {
    std::vector<uint32_t> ids;
    for (const auto& entry : data.goodsList) ids.push_back(entry.goodsId);
    return ids;
}

GameMall* GameMall::getInstance() {
    // Made on first use and never deleted; clear empties the object but leaves this pointer valid.
    static auto* only = new GameMall;
    return only;
}

void GameMall::addGameGoods(const std::vector<MallGoodsInfo>& told) {
    for (const MallGoodsInfo& info : told) {
        addToGoodsTable(info);
        GameGoods& entry = goods[info.goodsId];
        // Overwrites the whole entry, earlier sold mark included. The limit has to be in place
        // before setBuyTimes compares against it.
        entry = {.type = goodsForMoney, .goodsId = info.goodsId, .amount = 1, .index = 0, .limit = info.limitNum};
        setBuyTimes(entry, info.buyTimes);
    }
}

GameGoods* GameMall::getGameGoodsByTmplId(uint32_t goodsId) { return base::seek(goods, goodsId); }

void GameMall::addShelf(Shelves& shelves, const MallShelfInfoData& info, bool random) {
    if (!shelves.contains(info.shelfId)) {
        const auto shelf =
            GameMallShelf::create(GameWorld::getInstance()->newId(ObjectKind::MallShelf), info.shelfId, random);
        // A shelf without a template row is skipped silently.
        if (!shelf) return;
        shelves[info.shelfId] = shelf;
    }
    // A shelf already here keeps its object and id and takes only the new data.
    shelves[info.shelfId]->setData(info);
}

void GameMall::addNormalShelfs(const std::vector<MallShelfInfoData>& told) {
    for (const MallShelfInfoData& info : told) addShelf(normalShelves, info, false);
}

void GameMall::addRandomShelfs(const std::vector<MallShelfInfoData>& told) {
    for (const MallShelfInfoData& info : told) {
        addShelf(randomShelves, info, true);
        for (const auto& entry : info.goodsList) {
            GameGoods* offered = getGameGoodsByTmplId(entry.goodsId);
            // Goods not told beforehand are passed over, and their amount and sold mark are lost.
            if (!offered) continue;
            offered->sold = entry.isBuy;
            offered->amount = entry.goodsNum;
        }
    }
}

GameMallShelf* GameMall::getRandomShelf(uint32_t shelfId) const { return base::seek(randomShelves, shelfId); }

std::vector<Ref<GameMallShelf>> GameMall::getAllShelfs() const {
    std::vector<Ref<GameMallShelf>> all;
    for (const Shelves* shelves : {&normalShelves, &randomShelves})
        for (const auto& [id, shelf] : *shelves) all.push_back(shelf);
    return all;
}

}  // namespace qd
