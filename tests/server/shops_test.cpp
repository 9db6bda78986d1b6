// Traders, the mall and the luck draw.
#include "shops/shops.h"

#include "InTown.h"

namespace server {
namespace {

constexpr const char* lampOil = R"({"traderId": 1, "goodsId": 1, "amount": 10, "index": 0})";

INSTANTIATE_TEST_SUITE_P(
    Shops, Spoilt,
    testing::Values(Good{251, R"({"traderId": 1})"}, Good{252, lampOil}, Good{253, R"({"traderId": 1})"},
                    Good{305, R"({"tmplId": 1, "isTen": true})"}, Good{328, R"({"shelfId": 11})"},
                    Good{329, R"({"goodsId": 1005, "goodsNum": 2, "shelfType": 0, "shelfId": 2})"}));

TEST_F(InTown, aPurchaseThatCannotBeCostsNothing) {
    ASSERT_EQ(refusal(252, lampOil), 0);
    act([](Turn& turn) { turn.me.giveItems({{5015, 19}}); });
    const std::string before = stored();
    const std::tuple<int, const char*, int> cases[] = {
        {252, lampOil, waresAreGone},
        {252, R"({"traderId": 1, "goodsId": 2, "amount": 99, "index": 1})", waresAreGone},
        {252, R"({"traderId": 3, "goodsId": 31, "amount": 1, "index": 0})", Refused::notEnoughMoney},
        {252, R"({"traderId": 1, "goodsId": 4, "amount": 2, "index": 2})", Refused::missingMaterials},
        {251, R"({"traderId": 2})", Refused::notNow},  // the barge isn't here
        {253, R"({"traderId": 3})", allWaresAreThere},
        {329, R"({"goodsId": 1001, "goodsNum": 4, "shelfType": 0, "shelfId": 1})", Refused::enoughForToday},
        {329, R"({"goodsId": 1007, "goodsNum": 65535, "shelfType": 0, "shelfId": 2})", Refused::notEnoughGems},
        {329, R"({"goodsId": 1009, "goodsNum": 2, "shelfType": 0, "shelfId": 2})", cannotCarryMore},
        {329, R"({"goodsId": 1014, "goodsNum": 1, "shelfType": 0, "shelfId": 3})", forPatronsOnly},
        {329, R"({"goodsId": 1016, "goodsNum": 1, "shelfType": 0, "shelfId": 3})", waresAreGone},
        {305, R"({"tmplId": 2, "isTen": true})", Refused::notEnoughGems},
    };
    for (const auto& [op, keys, error] : cases) EXPECT_EQ(refusal(op, keys), error) << keys;
    EXPECT_EQ(stored(), before);
}

TEST_F(InTown, ABargainOfTheMallIsThereOnceAndMakesRoomForNewOnes) {
    const auto offered = [this] {
        std::set<int> goods;
        const Json shelf = ask(327)["shelfInfo"]["randomShelf"]["11"]["goodsList"];
        for (const Json& ware : shelf) goods.insert(ware["goodsId"].get<int>());
        return goods;
    };
    const std::set<int> before = offered();
    ASSERT_EQ(before.size(), 4u);
    const Json bargain = {{"goodsId", *before.begin()}, {"goodsNum", 1}, {"shelfType", 1}, {"shelfId", 11}};
    EXPECT_EQ(refusal(329, bargain.dump()), 0);
    EXPECT_EQ(refusal(329, bargain.dump()), waresAreGone);
    EXPECT_EQ(refusal(328, R"({"shelfId": 11})"), 0);
    for (const int goods : offered()) EXPECT_FALSE(before.contains(goods));  // there are eight in all
}

TEST_F(InTown, waresAndFreeTurnsComeBackByTheClock) {
    const auto priceOfATurn = [this] {
        const int64_t before = money("superMoney");
        ask(305, R"({"tmplId": 2, "isTen": false})");
        return before - money("superMoney");
    };
    ASSERT_EQ(refusal(252, lampOil), 0);
    EXPECT_EQ(priceOfATurn(), 0);
    EXPECT_EQ(priceOfATurn(), 100);
    passHours(23);
    EXPECT_EQ(refusal(252, lampOil), 0);
    EXPECT_EQ(priceOfATurn(), 100);
    passHours(1);
    EXPECT_EQ(priceOfATurn(), 0);
}

}  // namespace
}  // namespace server
