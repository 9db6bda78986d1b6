// What a page says that something costs or brings, and what it then takes and gives.
#include "Classes/UI/MainScene/Stage/purchases.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Bag/BagPageUI.h"
#include "Classes/UI/MainScene/Bag/ItemSellUI.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltChooseUI.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltUI.h"
#include "Classes/UI/MainScene/Draw/DrawReceipt.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Payment/VipPanelUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Shop/MallGoodsConfirmUI.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Pages.h"
#include "account/GameEquip.h"
#include "account/GameItem.h"
#include "account/chips/AccountChips.h"
#include "account/payments/AccountPayments.h"
#include "account/shops/GameMall.h"

using testing::HasSubstr;

namespace {

struct Purchases : Pages {
    static int64_t gems() { return int64_t(account().getSuperMoney()); }
};

TEST_F(Purchases, TakeTheGemsThatTheirQuestionNames) {
    const auto moreRoom = [this] {
        touch(open<BagPageUI>([](auto& bag) { bag.refreashData(2); }), "chipFoot/btnExpand");
    };
    const std::pair<const char*, Fn<>> offers[] = {
        {"energy", [] { raise(ev::enterBuyEnergyPage, std::string(getUIString("STR_BUY_ENERGY_TIPS"))); }},
        {"vigour", [] { raise(ev::enterBuyVigourPage, std::string(getUIString("STR_BUY_VIGOUR_TIPS"))); }},
        {"room for chips", moreRoom},
        {"patrols", [] { raise(ev::sweepItemCountNoEnoughEvent, SweepOffer{.stageId = 101, .count = 10, .type = 2}); }},
    };
    for (const auto& [what, offer] : offers) {
        int64_t first = 0, last = 0;
        for (int time = 1; time <= 4; ++time) {
            SCOPED_TRACE(what + std::to_string(time));
            offer();
            pass();
            const int64_t before = gems();
            last = int64_t(numberIn(asked()));
            if (time == 1) first = last;
            EXPECT_GT(last, 0);
            agree();
            EXPECT_EQ(before - gems(), last);
            screens.hideAll();
        }
        EXPECT_EQ(last > first, what != std::string("patrols"));
    }
}

TEST_F(Purchases, ARealStoreAsksByItself) {
    const auto offers = qd::MessageGetPayGoodsList::create(qd::MessageType::reply);
    offers->goods = {{.monthCardId = 1}};
    auto* page = open<VipPanelUI>([&](auto& panel) {
        panel.setMode(VipPanelUI::recharge);
        panel.explainMSG(offers);
    });
    touch(nodesOf<RechargeCell>(page).at(0), "Image_1");
    EXPECT_EQ(asked(), "");
    EXPECT_TRUE(account().payments().isMonthCardPending);
}

TEST_F(Purchases, ABatchOfGoldHasOnePriceForAll) {
    for (int batch = 0; batch < 3; ++batch) {
        raise(ev::enterBuyGoldPage);
        pass();
        touch(screens.findNode("GoldBuyUI"), "Button_2_Copy");
        Node* offer = screens.findNode("ContinueBuyGoldUI");
        const double price = numberIn(textOf(offer, "Image_24/txtDiamond"));
        const double gold = numberIn(textOf(offer, "Image_24/txtGold"));
        EXPECT_GT(numberIn(textOf(offer, "Image_24/txtCount")), 1);
        const int64_t before = gems();
        const auto goldBefore = double(account().getGold());
        touch(offer, "Image_24/OKbtn");
        EXPECT_EQ(before - gems(), price);
        EXPECT_GE(account().getGold() - goldBefore, gold);  // luck adds to it
    }
}

TEST_F(Purchases, OnceMoreDrawsAsManyAsBefore) {
    const auto drawAgain = [this]<class Result>(Result*) {
        Result* prizes = open<Result>([](Result& page) {
            qd::MessageVendorBuy draw;
            draw.tmplId = 2;
            for (const int item : {5001, 2001})
                draw.reward.rewardItems.push_back({.item = {.itemId = item, .stack = 1}});
            page.setRewardData(draw);
        });
        pass(3);
        const int64_t before = gems();
        EXPECT_EQ(textOf(prizes, "txtCost"), std::to_string(std::is_same_v<Result, VendorReward10UI> ? 900 : 100));
        touch(prizes, "btnBuy");
        return before - gems();
    };
    net().getVendorBuy(2, false);  // the day's first one is free
    pass(3);
    screens.hideAll();
    EXPECT_EQ(drawAgain(static_cast<VendorReward1UI*>(nullptr)), 100);
    EXPECT_EQ(drawAgain(static_cast<VendorReward10UI*>(nullptr)), 900);
}

TEST_F(Purchases, WhoeverHasJustThePriceCanPay) {
    const auto& gold = *qd::getTemplate<qd::MoneyTemplate>(1);
    account().setGold(700);
    EXPECT_EQ(checkMoney(gold, 700), Pay::enough);
    EXPECT_EQ(checkMoney(gold, 701), Pay::offered);
    account().setEnergy(8);
    EXPECT_TRUE(hasEnergyOrOffersIt(8));
    EXPECT_FALSE(hasEnergyOrOffersIt(9));
}

TEST_F(Purchases, WhoeverIsShortIsLedToMore) {
    offerGoldFor(701);
    pass();
    EXPECT_THAT(asked(), HasSubstr("701"));
    agree();
    EXPECT_TRUE(screens.findNode("GoldBuyUI"));
    screens.hideAll();

    hear({"SuperMoneyNotEnough"});
    raise(ev::enterBuyEnergyPage, std::string(getUIString("STR_BUY_ENERGY_TIPS")));
    account().setSuperMoney(uint64_t(numberIn(asked())) - 1);
    agree();
    EXPECT_EQ(heard.size(), 1u);
}

// How many can be chosen where there are so many.
TEST_F(Purchases, NobodyBuysOrSellsMoreThanThereAre) {
    qd::GameMall& mall = *qd::GameMall::getInstance();
    mall.addGameGoods({{.goodsId = 1001,
                        .itemId = 5003,
                        .moneyType = 2,
                        .itemNum = 1,
                        .moneyValue = 90,
                        .limitNum = 5,
                        .buyTimes = 2}});
    mall.addNormalShelfs({{1, 0, {{1001}}}});
    auto* purchase =
        open<MallGoodsConfirmUI>([&mall](auto& page) { page.initWithGameGoods(1001, *mall.getAllShelfs().front()); });
    const auto count = [&](Node* page, Str button, int taps, Str number) {
        touch(page, button, taps);
        return textOf(page, number);
    };
    EXPECT_EQ(count(purchase, "counter/btnAdd", 1, "counter/txtBuyNum"), "2");
    EXPECT_EQ(count(purchase, "counter/btnAdd", 3, "counter/txtBuyNum"), "3");
    EXPECT_EQ(count(purchase, "counter/btnSub", 4, "counter/txtBuyNum"), "1");
    EXPECT_EQ(count(purchase, "counter/btnMax", 1, "counter/txtBuyNum"), "3");
    screens.hideAll();

    auto* sale = add<ItemSellUI>();
    sale->refreashData(account().findGameItem(2001).front()->getId());
    EXPECT_EQ(count(sale, "background/btnadd", 2, "background/sellAmount"), "3");
    EXPECT_EQ(count(sale, "background/btnReduce", 4, "background/sellAmount"), "1");
    EXPECT_EQ(count(sale, "background/btnAll", 1, "background/sellAmount"), "60");
    EXPECT_EQ(count(sale, "background/btnadd", 1, "background/sellAmount"), "60");
}

TEST_F(Purchases, WhatIsPastItsDateIsNotUsed) {
    constexpr int gingerTea = 5015;
    qd::GameItem* tea = account().findGameItem(gingerTea).front();
    Node* bag = open<BagPageUI>();
    const auto slots = nodesOf<ItemButtonUI>(bag);
    tapOn(*std::ranges::find(slots, tea, &ItemButtonUI::getGameItem));
    tea->expiredTime = qd::serverSeconds() + 60;
    later(60);
    touch(KLUIHelper::seekNodeByName(bag, "btnR")->getParent(), "btnR");
    EXPECT_EQ(takeMessage(), "This is past its date. It can only be sold.");
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
}

TEST_F(Purchases, TheSmelterKeepsOutWhatIsTicked) {
    const auto owned = [](int quality) {
        return std::ranges::count_if(account().getChipSmeltList({}),
                                     [quality](const auto& chip) { return chip->getQuality() == quality; });
    };
    const auto plain = owned(2), better = owned(3);
    Node* smelter = open<ChipSmeltUI>();
    touch(smelter, "panel/imgChip0");
    touch(smelter, "panel/btnChoose");
    touch(smelter, "panel/btnSmelt");
    agree();
    EXPECT_EQ(owned(2), plain);
    EXPECT_EQ(owned(3), better - 6);
    Settings::get().removeKey("chkChip0");
}

// It begins with the first six.
TEST_F(Purchases, TheSmelterMeltsWhatIsChosenInTheEnd) {
    std::vector<uint64_t> chips;
    for (const auto& chip : account().getChipSmeltList({})) chips.push_back(chip->getId());
    chips.resize(6);
    Node* smelter = open<ChipSmeltUI>();
    const auto tickInList = [&](Str emptyPlace, std::initializer_list<int> rows, Str answer) {
        touch(smelter, emptyPlace);
        Node* list = screens.findNode("ChipSmeltChooseUI");
        ASSERT_TRUE(list);
        for (const int row : rows) touch(nodesOf<ChipSmeltBag>(list).at(row), "chkChoose");
        touch(list, answer);
    };
    touch(smelter, "panel/equip0");  // takes it out
    tickInList("panel/equip0", {0, 1}, "panel/btnCancel");
    tickInList("panel/equip5", {2}, "panel/btnOK");
    touch(smelter, "panel/btnSmelt");
    agree();
    std::vector<bool> areLeft;
    for (const uint64_t id : chips) areLeft.push_back(account().chips().getChip(id));
    EXPECT_THAT(areLeft, testing::ElementsAre(true, false, true, false, false, false));
}

TEST_F(Purchases, OnlyAsManyAreSoldAsWereChosen) {
    constexpr int materials = 4;
    Node* bag = open<BagPageUI>([](auto& page) { page.refreashData(materials); });
    const qd::GameItem& item = *nodesOf<ItemButtonUI>(bag).at(0)->getGameItem();
    touch(KLUIHelper::seekNodeByName(bag, "btnL")->getParent(), "btnL");
    ItemSellUI* sale = nodesOf<ItemSellUI>(bag).at(0);
    touch(sale, "background/btnadd");
    const double price = numberIn(textOf(sale, "background/totalGold"));
    const uint64_t gold = account().getGold();
    touch(sale, "background/btnSell");
    EXPECT_EQ(item.getStack(), 58);
    EXPECT_EQ(account().getGold() - gold, price);
}

}  // namespace
