#pragma once

#include <map>

#include "Classes/Template/ShopTemplate.h"
#include "core/GameObject.h"
#include "proto/shop_messages.h"

namespace qd {

inline bool isLimitBuy(const GameGoods& goods) { return goods.limit > 0; }
void setBuyTimes(GameGoods& goods, uint32_t count);  // at their limit they are sold out

// A tab of the mall. The world doesn't know it.
class GameMallShelf : public GameObject {
 public:
    static Ref<GameMallShelf> create(Id id, uint32_t tmplId, bool random);  // null for an unknown shelf
    const char* getObjectTypeString() const override { return "GameMallShelf"; }

    const IMallShelfTemplate& getTemplate() const { return tmpl; }
    bool isRandom() const { return tmpl.shelfType == randomShelf; }
    const ShopTemplate* getTrader() const;  // whose times and prices a random shelf has; else null

    void setData(const MallShelfInfoData& info) { data = info; }
    std::vector<uint32_t> getGoodsIds() const;
    int getRefreshTimes() const { return data.refreshTimes; }

 private:
    GameMallShelf(Id id, const IMallShelfTemplate& tmpl) : GameObject(id), tmpl(tmpl) {}

    const IMallShelfTemplate& tmpl;
    MallShelfInfoData data;
};

// The shelves of the mall and the goods on them. Each login empties it.
class GameMall {
 public:
    static GameMall* getInstance();

    void addGameGoods(const std::vector<MallGoodsInfo>& told);  // also to the goods table
    GameGoods* getGameGoodsByTmplId(uint32_t goodsId);          // null when there are none

    // After their goods. A shelf that is here already takes what is told.
    void addNormalShelfs(const std::vector<MallShelfInfoData>& told);
    void addRandomShelfs(const std::vector<MallShelfInfoData>& told);
    GameMallShelf* getRandomShelf(uint32_t shelfId) const;
    std::vector<Ref<GameMallShelf>> getAllShelfs() const;  // the normal ones first

    void clear() { *this = {}; }

 private:
    using Shelves = std::map<uint32_t, Ref<GameMallShelf>>;
    static void addShelf(Shelves& shelves, const MallShelfInfoData& info, bool random);

    std::map<uint32_t, GameGoods> goods;
    Shelves normalShelves;
    Shelves randomShelves;
};

}  // namespace qd
