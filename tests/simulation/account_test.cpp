#include "Arena.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/AccountPolls.h"
#include "account/GameClothes.h"
#include "account/GameEquip.h"
#include "account/StageEndMsg.h"
#include "account/battles.h"
#include "account/chat/AccountChat.h"
#include "account/events.h"
#include "account/mail/AccountMail.h"
#include "account/payments/AccountPayments.h"
#include "account/raids/GameGuildChapter.h"
#include "account/terms/ladder.h"
#include "core/clock.h"
#include "proto/item_messages.h"
#include "proto/replies.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"
#include "world/partner/PartnerLogic.h"

using namespace qd;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

struct Account : Arena {
    Account() {
        SetLoggingLevel(-1);  // the records here are thin
        const char* currencies[] = {"", "gold", "superMoney", "energy", "code", "", "", "", "vigour"};
        for (int id = 1; id <= 8; ++id) record<MoneyTemplate>(id).typeName = currencies[id];
        ServerConfigTemplate::getInstance()->accountLevelLimit = 30;
        static const bool hasLogic =
            Strategies<PartnerLogic>::getInstance().addTemplate("Idle", std::make_unique<PartnerLogic>());
        (void)hasLogic;

        auto& rules = record<AccountTemplate>(1);
        for (int level = 1; level <= 5; ++level)
            rules.accountLevelInfoTable[level] = {.level = uint16_t(level),
                                                  .playerLevelLimit = uint16_t(level),
                                                  .partnerLevelLimit = uint16_t(level),
                                                  .needExp = 100,
                                                  .energyLimit = 50,
                                                  .vigourLimit = 10,
                                                  .rewardEnergy = 20};
        rules.energyRecoveryInterval = 300;
        record<AvatarTemplate>(1).specialWeaponId = 1;
        auto& weapon = record<WeaponTemplate>(1);
        weapon.isPrivate = true;
        record<PartnerTemplate>(1).logicType = "Idle";
        for (int id = 1; id <= 3; ++id) {
            auto& stage = record<StageTemplate>(id);
            stage.lockStageId = id < 3 ? id + 1 : 0;
            stage.frontLockStageId = id - 1;
            stage.count = id == 1 ? 5 : -1;
            stage.consumeResourceType = 3;
        }
        record<StageChapterTemplate>(1).stageChapter = {{1}, {2}, {3}};
    }
    ~Account() override {
        for (int id = 1; id <= 3; ++id) TemplateManager<StageTemplate>::getInstance()->removeTemplate(id);
        TemplateManager<StageChapterTemplate>::getInstance()->removeTemplate(1);
        TemplateManager<FunctionOpenTemplate>::getInstance()->removeTemplate(1);
        for (int id = 1; id <= 8; ++id) TemplateManager<MoneyTemplate>::getInstance()->removeTemplate(id);
    }

    // Delivers a reply as the transport does.
    bool reply(int op, const std::string& text) {
        JsonText parsed(text.c_str());
        const auto message = readReply(op, parsed);
        if (!message) return false;
        world->enqueueMessage(message, 0);
        pass(20);
        return true;
    }

    GameAccount& login() {
        EXPECT_TRUE(
            reply(202, R"({"data":{"sysTime":1700000000,"account":{"gId":"GameAccount-1-77","status":1,"name":"Hero",
            "level":2,"exp":0,"vipLevel":0,"vipPoints":0,"superMoney":5,"finance":[{"type":1,"value":1000},{"type":3,"value":40}]},
            "avatars":[{"gId":"GameAvatar-1-1000","accountId":"","tplId":1,"level":1,"star":1,"exp":0,"status":1,
                "generalWeaponId":"","specialWeaponId":"GameWeapon-1-1001"}],
            "weapons":[{"gId":"GameWeapon-1-1001","owner":"","weaponId":1,"rank":1,"level":1}],
            "partners":[{"gId":"GamePartner-1-1002","partnerId":1,"star":1,"level":1,"exp":0,"position":2,"status":0,
                "weaponId":0,"weaponRank":0,"weaponLevel":0},
                {"gId":"GamePartner-1-1003","partnerId":1,"star":1,"level":1,"exp":0,"position":0,"status":0,
                "weaponId":0,"weaponRank":0,"weaponLevel":0}],
            "items":[],"stages":[{"stageId":1,"todayTimes":7,"starMarks":5}]}})"));
        return *getCurrentGameAccount();
    }

    static Id id(const char* text) { return GameObject::getObjectId(text); }
};

TEST_F(Account, snapshotBecomesAnAccount) {
    auto& feature = record<FunctionOpenTemplate>(1);
    feature.typeName = "FunctionChip";
    feature.accountLevel = 2;
    hear({"gameInit"});
    auto& account = login();
    EXPECT_THAT(heard, ElementsAre("gameInit"));
    EXPECT_EQ(account.name, "Hero");
    EXPECT_EQ(account.shortId, "77");
    EXPECT_EQ(account.getGold(), 1000u);
    EXPECT_EQ(account.getEnergyMax(), 50);
    EXPECT_EQ(GetCurrentServerTime() / 1000, 1700000000);
    ASSERT_TRUE(account.getCurrentGameAvatar());
    EXPECT_EQ(account.getCurrentGameAvatar()->getCurrentWeapon(), account.getGameWeaponByGid(id("GameWeapon-1-1001")));
    EXPECT_EQ(account.getSelectedPartner(2), account.getGamePartner(id("GamePartner-1-1002")));
    EXPECT_EQ(account.getSelectedPartnerSize(), 1);
    EXPECT_THAT(account.getBattleFormation(1).partnerIds, ElementsAre(id("GamePartner-1-1002")));
    EXPECT_EQ(account.getGameStageByTmplId(1)->getCurCanBattleCount(), 0);
    EXPECT_EQ(account.getGameStageByTmplId(1)->starMarks, 5);
    EXPECT_FALSE(account.getGameStageByTmplId(2));
    EXPECT_TRUE(account.isOpenByFunctionName("FunctionChip"));
    EXPECT_FALSE(account.isNewFunction("FunctionChip"));

    const Id first = account.getCurrentGameAvatar()->getId();
    auto& again = login();  // the same player once more, without leaving
    EXPECT_EQ(again.getCurrentGameAvatar()->getId(), first);
    EXPECT_EQ(again.getGamePartnerList().size(), 2u);
}

TEST_F(Account, aWonBattleOpensTheNextStage) {
    auto& account = login();
    StageEndMsg shown;
    listeners.add("stageEnd", [&](base::Event& event) { shown = *static_cast<StageEndMsg*>(event.getData()); });
    EXPECT_TRUE(reply(210, R"({"stageId":1,"isWin":false,"exp":10,"finance":[{"type":1,"value":50}]})"));
    EXPECT_FALSE(shown.won);
    EXPECT_EQ(account.getGold(), 1000u);

    EXPECT_TRUE(reply(210, R"({"stageId":1,"isWin":true,"star":2,"todayTimes":2,"accountExp":210,"exp":10,
        "finance":[{"type":1,"value":50},{"type":1,"value":5}],"powerList":{"GameAvatar-1-1000":500}})"));
    EXPECT_TRUE(shown.won && shown.accountLevelUp);
    EXPECT_EQ(shown.accountLevel, 2);
    EXPECT_THAT(shown.partners, ElementsAre(Pair(1, Pair(1, 0u))));
    EXPECT_EQ(account.getGold(), 1055u);
    EXPECT_EQ(account.getLevel(), 4);
    EXPECT_EQ(account.getEnergy(), 80u);
    EXPECT_EQ(account.getCurrentGameAvatar()->getPower(), 500);
    EXPECT_EQ(account.getGameStageByTmplId(1)->getCurCanBattleCount(), 3);
    EXPECT_EQ(account.getGameStageByTmplId(1)->star, 2);
    EXPECT_TRUE(account.getGameStageByTmplId(2));
    EXPECT_FALSE(account.getGameStageByTmplId(3));
}

// The server isn't asked about a try-out: who is full at his limit keeps his level, though the limit has risen.
TEST_F(Account, aBattleWithoutExperienceRaisesNobody) {
    auto& prices = record<CommonDictTemplate>(70);
    for (const int level : {1, 2, 3}) prices.setValue(level, 100);
    auto& kind = record<PartnerTemplate>(1);
    kind.logicType = "Idle";
    kind.levelDictId = 70;
    auto& account = login();
    GamePartner* partner = account.getSelectedPartner(2);
    partner->addExp(1000);
    account.setLevel(3);
    StageEndMsg end;
    growTeam(account, {}, end);
    EXPECT_EQ(partner->getLevel(), 2);
    growTeam(account, {.exp = 1}, end);
    EXPECT_EQ(partner->getLevel(), 3);
}

TEST_F(Account, levelsComeOneByOne) {
    auto& feature = record<FunctionOpenTemplate>(1);
    feature.typeName = "FunctionChip";
    feature.accountLevel = 3;
    auto& account = login();
    EXPECT_FALSE(account.isOpenByFunctionName("FunctionChip"));
    hear({"AccountLevelUpgrade", "AccountExpChanged"});
    account.setLevel(2);
    account.addExp(0);
    account.addExp(205);
    EXPECT_THAT(heard,
                ElementsAre("AccountExpChanged", "AccountLevelUpgrade", "AccountLevelUpgrade", "AccountExpChanged"));
    EXPECT_EQ(account.getExp(), 5u);
    EXPECT_TRUE(account.isNewFunction("FunctionChip"));
    account.addExp(1000000);  // no row beyond level 5
    EXPECT_EQ(account.getLevel(), 5);
    EXPECT_EQ(account.getExp(), 100u);
}

TEST_F(Account, energyIsAskedForWhenItRecovers) {
    auto& account = login();
    hear({"frequencyServerEnergy"});
    const auto energy = [](int amount, int64_t next) {
        return R"({"dest":"","energy":)" + std::to_string(amount) + R"(,"next":)" + std::to_string(next) + "}";
    };
    const int64_t now = GetCurrentServerTime() / 1000;
    EXPECT_TRUE(reply(1010, energy(50, now + 5)));  // full
    pass(10'000);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_TRUE(reply(1010, energy(10, now + 20)));
    pass(8'000);
    account.updateEnergy(false);  // asked again without news: still the same moment
    EXPECT_THAT(heard, IsEmpty());
    pass(3'000);
    EXPECT_EQ(heard.size(), 1u);
    EXPECT_FALSE(account.getPolls().energy.isPending());
    account.updateEnergy(false);  // that moment is past
    pass(299'000);
    EXPECT_EQ(heard.size(), 1u);
    pass(2'000);
    EXPECT_EQ(heard.size(), 2u);
}

// No frame runs while the computer sleeps.
TEST_F(Account, aNewDayIsToldOnceAlsoAfterASleep) {
    const auto townTime = [](const char* time) { return strToTime(time) * int64_t{1000}; };
    ServerConfigTemplate::getInstance()->resetGameTimeHourByDay = 5;
    auto& account = login();
    SetServerTime(townTime("2027-01-06 22:00:00"));
    pass(100);
    account.setSignInStatus(2);
    GameStage& stage = *account.getGameStageByTmplId(1);
    stage.setCurCanBattleCount(0);
    hear({"NewDay", "frequencyServerEnergy"});
    pass(10'000);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(stage.getCurCanBattleCount(), 0);

    clock.advance(10 * 3600);
    pass(100);
    EXPECT_THAT(heard, ElementsAre("NewDay", "frequencyServerEnergy"));  // which brings the time
    EXPECT_NEAR(GetCurrentServerTime(), townTime("2027-01-07 08:00:10"), 200);
    EXPECT_EQ(account.getSignInStatus(), 0);
    EXPECT_EQ(stage.getCurCanBattleCount(), 5);

    SetServerTime(townTime("2027-01-08 04:59:55"));
    pass(4'000);
    EXPECT_EQ(heard.size(), 2u);
    pass(10'000);
    EXPECT_THAT(heard, ElementsAre("NewDay", "frequencyServerEnergy", "NewDay"));
    const std::string lastNight = std::to_string(strToTime("2027-01-08 04:59:58"));
    EXPECT_TRUE(reply(210, R"({"stageId":1,"isWin":true,"todayTimes":2,"createTime":)" + lastNight + "}"));
    EXPECT_EQ(stage.getCurCanBattleCount(), 5) << "it was one of yesterday's";
}

TEST_F(Account, theTimeIsAskedAgainWhenItsAnswerHasSlept) {
    login();
    pass(100);
    hear({"frequencyServerEnergy"});
    const std::string before = std::to_string(serverSeconds());
    clock.advance(600);
    EXPECT_TRUE(reply(1010, R"({"dest":"","energy":500,"next":0,"sysTime":)" + before + "}"));
    pass(100);
    EXPECT_THAT(heard, ElementsAre("frequencyServerEnergy"));
}

TEST_F(Account, WhatCameWhileTheComputerSleptCountsAsSoonAsItWakes) {
    auto& account = login();
    pass(100);
    clock.advance(600);
    EXPECT_TRUE(reply(1009, R"({"dest":"","vigour":7,"next":0})"));
    EXPECT_EQ(account.getFinance("vigour"), 7u);
}

TEST_F(Account, paymentIsAskedForElevenTimes) {
    auto& account = login();
    int asked = 0;
    listeners.add("frequencyServerRechargeMsg", [&](base::Event&) { ++asked, account.updateRecharge(false); });
    account.updateRecharge(true);
    pass(100'000);
    EXPECT_EQ(asked, 11);
}

TEST_F(Account, paymentMadeWhileTheLastIsToldIsAskedForToo) {
    auto& account = login();
    int asked = 0;
    listeners.add("frequencyServerRechargeMsg", [&](base::Event&) { ++asked; });
    account.updateRecharge(true);
    pass(6'000);
    account.updateRecharge(true);
    EXPECT_TRUE(reply(10000, R"({"isNewRecharge":true,"superMoney":60})"));
    EXPECT_EQ(account.getSuperMoney(), 60u);
    pass(6'000);
    EXPECT_EQ(asked, 2);
    EXPECT_TRUE(reply(10000, R"({"isNewRecharge":true,"superMoney":120})"));
    pass(20'000);
    EXPECT_EQ(asked, 2);
}

TEST_F(Account, itemsComeStayAndGo) {
    record<ItemTemplate>(1).ownCap = 5;
    record<ItemTemplate>(2).price = 3;
    auto& account = login();
    account.addGameItem({{.itemId = 1, .stack = 4, .gId = "GameItem-1-1"},
                         {.itemId = 2, .stack = 65000, .gId = "GameItem-1-2"},
                         {.itemId = 2, .stack = 65000, .gId = "GameItem-1-3"},
                         {.itemId = 99, .stack = 1, .gId = "GameItem-1-4"},
                         {.itemId = 2, .stack = 1, .gId = "GameAvatar-1-1000"}},
                        true);
    account.addGameItem({.itemId = 1, .stack = 3, .gId = "GameItem-1-1"}, true);
    EXPECT_EQ(account.getItemStack(1), 5);
    EXPECT_EQ(account.getItemStack(2), 130000);

    EXPECT_TRUE(reply(212, R"({"dest":"GameAccount-1-77","props":[{"gId":"GameItem-1-2","count":2}]})"));
    EXPECT_EQ(account.getGold(), 1006u);
    EXPECT_EQ(account.getItemStack(2), 129998);
    account.consumeGameItem({{.itemId = 1}, {.itemId = 2, .items = {{id("GameItem-1-3"), 7}}}});
    EXPECT_EQ(account.getItemStack(1), 0);
    EXPECT_EQ(account.getItemStack(2), 7);
    EXPECT_FALSE(world->getGameObject(id("GameItem-1-2")));
}

TEST_F(Account, recipesReachThroughTheirIngredients) {
    record<ItemTemplate>(1);
    for (const auto& [item, ingredient] : {std::pair(2, 1), std::pair(3, 2)}) {
        auto& tmpl = record<ItemTemplate>(item);
        tmpl.sourceType = 3;
        tmpl.recipeTmplId = item;
        auto& recipe = record<RecipeTemplate>(item);
        recipe.recipeItemList = {{unsigned(ingredient), uint16_t(2)}};
        recipe.currencyList = {{1, 100}};
    }
    auto& account = login();
    account.addGameItem({.itemId = 1, .stack = 5, .gId = "GameItem-1-1"}, true);
    EXPECT_TRUE(account.getItemComposeStack(3, 1));
    EXPECT_FALSE(account.getItemComposeStack(3, 2));
    EXPECT_TRUE(account.getItemStackWithCompound(1, 5));
    for (const uint16_t more : {1, 2}) {  // beside the two that its other ingredient takes
        getTemplate<RecipeTemplate>(3)->recipeItemList = {{1, uint16_t(2 + more)}, {2, 1}};
        EXPECT_EQ(account.getItemComposeStack(3, 1), more == 1);
    }
    getTemplate<RecipeTemplate>(3)->recipeItemList = {{2, 2}};
    record<RecipeTemplate>(2).recipeItemList = {{3, 1}};  // each needs the other
    EXPECT_FALSE(account.getItemComposeStack(3, 1));

    // The server has made it: it is paid as far as possible, and given.
    account.setGold(40);
    EXPECT_TRUE(
        reply(238, R"({"dest":"GameAccount-1-77","composeId":3,"items":[{"gId":"GameItem-1-9","itemId":3,"stack":1}],
        "consumeItemsRemain":{"a":{"itemId":1,"items":[{"gId":"GameItem-1-1","stack":1}]}}})"));
    EXPECT_EQ(account.getGold(), 0u);
    EXPECT_EQ(account.getItemStack(3), 1);
    EXPECT_EQ(account.getItemStack(1), 1);
}

TEST_F(Account, theBagShowsTheBestOfAKindFirst) {
    const struct {
        int type, quality, level;
    } kinds[] = {{1, 3, 1}, {1, 2, 9}, {1, 2, 4}, {1, 2, 4}, {3, 5, 9}};  // in their order
    auto& account = login();
    for (const int id : {4, 2, 5, 1, 3}) {
        const auto& [type, quality, level] = kinds[id - 1];
        auto& item = record<ItemTemplate>(id);
        item.type = type;
        item.quality = quality;
        item.level = level;
        account.addGameItem({.itemId = id, .stack = 1, .gId = "GameItem-1-" + std::to_string(id)}, true);
    }
    auto bag = account.getGameItemList();
    std::ranges::sort(bag, [](const auto& a, const auto& b) { return GameItemContainer::compare(a, b); });
    std::vector<uint32_t> order;
    for (const auto& item : bag) order.push_back(item->getItemTemplateId());
    EXPECT_THAT(order, ElementsAre(1, 2, 3, 4, 5));
}

TEST_F(Account, theNewestLetterLiesOnTopAndShowsItsGift) {
    auto& account = login();
    EXPECT_TRUE(reply(245, R"({"dest":"GameAccount-1-77","mails":[
        {"gId":"GameMail-1-1","type":1,"status":1,"sendTime":10,"delTime":1800000000,"finance":[{"type":1,"value":7}]},
        {"gId":"GameMail-1-2","type":1,"status":1,"sendTime":30,"delTime":1800000000,"items":[{"itemId":1,"count":2}]},
        {"gId":"GameMail-1-3","type":1,"status":2,"sendTime":20,"delTime":1800000000}]})"));
    EXPECT_THAT(account.mail().getGameMailList(1),
                ElementsAre(id("GameMail-1-2"), id("GameMail-1-3"), id("GameMail-1-1")));
    const auto& finances = account.mail().getGameMail(id("GameMail-1-1"))->finances;
    ASSERT_EQ(finances.size(), 1u);
    EXPECT_EQ(finances[0].value, 7u);
    EXPECT_FALSE(account.mail().getGameMail(id("GameMail-1-3"))->hasAttachments());
    for (const char* mail : {"GameMail-1-1", "GameMail-1-2"}) {
        EXPECT_TRUE(account.mail().isGameMailCanOperation(GameMail::systemMail)) << "its dot";
        account.mail().removeGameMail(id(mail));
    }
    EXPECT_FALSE(account.mail().isGameMailCanOperation(GameMail::systemMail));
}

TEST_F(Account, aMonthCardsLastDayIsADay) {
    constexpr int aDay = 86400;
    auto& account = login();
    for (const auto& [left, days] : {std::pair(30 * aDay, 30), {29 * aDay + 3600, 30}, {10, 1}, {-10, 0}}) {
        account.payments().setMonthCardTime(7, uint64_t(serverSeconds() + left));
        EXPECT_EQ(account.payments().getMonthCardDays(7), days) << left;
    }
}

TEST_F(Account, whoIsOnTheBlacklistIsNotHeard) {
    auto& account = login();
    const auto heardOf = [&](const char* said) {
        EXPECT_TRUE(reply(7002, std::string(R"({"dest":"GameAccount-1-77","messages":{"1":[
            {"content":")") + said + R"(","sender":{"accountId":"GameAccount-1-8"}}]}})"));
        const auto lines = account.chat().getGameChatMsgList(1);
        return !lines.empty() && lines.back()->content == said;
    };
    EXPECT_TRUE(heardOf("Buy eels"));
    account.chat().addBlacklist({.accountId = id("GameAccount-1-8")});
    EXPECT_FALSE(heardOf("Fresh eels"));
    account.chat().removeBlacklist(id("GameAccount-1-8"));
    EXPECT_TRUE(heardOf("No eels left"));
}

TEST_F(Account, anEliteStageWaitsForTheOrdinaryOneAtItsSide) {
    auto& chapter = record<StageChapterTemplate>(1);
    chapter.stageChapter = {{1}, {2}};
    chapter.eliteStageChapter = {{3}};
    chapter.generalStageTmplIds = {1};
    auto& account = login();
    account.unlockStage(3);
    EXPECT_FALSE(account.isStageUnlock(3));
    account.getGameStageByTmplId(1)->totalTimes = 1;
    EXPECT_TRUE(account.isStageUnlock(3));
}

TEST_F(Account, rewardsShowWhatCameInstead) {
    record<ItemTemplate>(1);
    auto& account = login();
    RewardData seen;
    listeners.add("GetRewardUnityMessage",
                  [&](base::Event& event) { seen = *static_cast<RewardData*>(event.getData()); });
    EXPECT_TRUE(reply(
        209, R"({"dest":"GameAccount-1-77","item_gId":"GameItem-1-404","targetId":"","count":1,"type":"OpenItemBox",
        "result":[{"gId":"GameItem-1-1","itemId":1,"stack":2,"templateId":7,"templateType":1},
                  {"gId":"GameItem-1-2","itemId":1,"stack":3,"templateId":7,"templateType":1},
                  {"gId":"GameItem-1-3","itemId":1,"stack":1,"templateId":1,"templateType":2}]})"));
    EXPECT_EQ(account.getItemStack(1), 6);
    ASSERT_EQ(seen.weaponCards.size(), 1u);
    EXPECT_EQ(seen.weaponCards[0].pieces.size(), 2u);
    ASSERT_TRUE(seen.rewardItems[2].partner);
    EXPECT_EQ(seen.rewardItems[2].partner->id, id("GamePartner-1-1002"));

    EXPECT_TRUE(reply(209, R"({"dest":"GameAccount-1-77","item_gId":"","targetId":"","count":1,"type":"PartnerCompose",
        "result":{"data":{"owner":"GameAccount-1-77","gId":"GamePartner-1-1009","partnerId":1,"level":3,"power":90}}})"));
    ASSERT_TRUE(account.getGamePartner(id("GamePartner-1-1009")));
    EXPECT_EQ(account.getGamePartner(id("GamePartner-1-1009"))->getPower(), 90);
}

TEST_F(Account, whoComesInARewardHasTheCollectionsPower) {
    auto& account = login();
    EXPECT_TRUE(reply(257, R"({"dest":"GameAccount-1-77","taskLineId":1,"items":[{"itemId":1,"stack":0,
        "data":{"gId":"GamePartner-1-1009","partnerId":1,"level":1,"power":90,"collectPower":25}}]})"));
    ASSERT_TRUE(account.getGamePartner(id("GamePartner-1-1009")));
    EXPECT_EQ(account.getGamePartner(id("GamePartner-1-1009"))->getPower(), 115);
    EXPECT_EQ(account.getCurrentGameAvatar()->getPower(), 25);
}

TEST_F(Account, aPushedWeaponKeepsToItsHighestRankAndLevel) {
    auto& rules = record<WeaponTemplate>(2);
    rules.rankInfoMap = {{1, {}}, {2, {}}};
    rules.rankLevelMaxDictId = 72;
    record<CommonDictTemplate>(72).setValue(2, 20);
    auto& account = login();
    EXPECT_TRUE(reply(1000, R"({"owner":"GameAccount-1-77","gId":"GameWeapon-1-9","weaponId":2,"rank":9,"level":99})"));
    const GameWeapon* weapon = account.getGameWeaponByGid(id("GameWeapon-1-9"));
    ASSERT_TRUE(weapon);
    EXPECT_EQ(std::pair(weapon->getRank(), weapon->getLevel()), std::pair(2, 20));

    rules.initLevel = 25;  // what is made for higher levels comes as the server keeps it
    EXPECT_TRUE(
        reply(1000, R"({"owner":"GameAccount-1-77","gId":"GameWeapon-1-10","weaponId":2,"rank":1,"level":25})"));
    EXPECT_EQ(account.getGameWeaponByGid(id("GameWeapon-1-10"))->getLevel(), 25);
}

TEST_F(Account, moneyIsAnnouncedAfterAnyItemUseAndBookedBeforeATasksItems) {
    record<ItemTemplate>(1);
    auto& account = login();
    std::vector<int> stacksAtBooking;
    listeners.add(ev::EventAccountFinanceChanged, [&](auto&) { stacksAtBooking.push_back(account.getItemStack(1)); });
    EXPECT_TRUE(reply(257, R"({"dest":"GameAccount-1-77","taskLineId":1,"finance":[{"type":1,"value":5}],
        "items":[{"gId":"GameItem-1-1","itemId":1,"stack":2}]})"));
    EXPECT_THAT(stacksAtBooking, ElementsAre(0, 2));  // the gold, then the gems

    hear({"EventAccountMoneyChanged"});
    EXPECT_TRUE(
        reply(209, R"({"dest":"GameAccount-1-77","item_gId":"","targetId":"","count":1,"type":"OpenItemBox"})"));
    EXPECT_THAT(heard, ElementsAre("EventAccountMoneyChanged"));
}

TEST_F(Account, timesBeyondAnyCalendarDoNotOverflow) {
    login();
    hear({"frequencyServerEnergy"});
    EXPECT_TRUE(reply(1010, R"({"energy":1,"next":9223372036854775807})"));
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_TRUE(reply(1010, R"({"energy":1,"next":0,"sysTime":9223372036854775807})"));
    EXPECT_GT(GetCurrentServerTime(), 1'700'000'000'000);
}

TEST_F(Account, chipsKeepTheirRolledAttributes) {
    auto& item = record<ItemTemplate>(1);
    item.type = ITEM_CHIP;
    item.salable = true;
    record<EquipTemplate>(1).baseAttrId = 3;
    auto& account = login();
    account.addGameItem({.itemId = 1,
                         .stack = 1,
                         .gId = "GameItem-1-1",
                         .baseAttrs = {{3, {7}}},
                         .mainAttrs = {{5, {10, 20}}, {7, {3}}}},
                        true);
    auto* chip = dynamic_cast<GameEquip*>(account.getGameItem(id("GameItem-1-1")));
    ASSERT_TRUE(chip);
    EXPECT_THAT(chip->getMainAttrs(), ElementsAre(Pair(5, Pair(10, 20)), Pair(7, Pair(3, 3))));
    EXPECT_EQ(chip->getAttrValue(3).first, 7);
    chip->euqip(0);
    chip->euqip(2);
    EXPECT_FALSE(chip->isSalable(1));
    chip->discharge(0);
    chip->discharge(2);
    EXPECT_TRUE(chip->isSalable(1));
}

TEST_F(Account, clothesGrowWhenTheGoldSuffices) {
    auto& clothes = record<ClothesTemplate>(1);
    clothes.position = 1;
    clothes.levelUpGoldDictId = 71;
    auto& prices = record<CommonDictTemplate>(71);
    for (const int level : {2, 3}) prices.setValue(AnyValue(level), AnyValue(600));
    auto& account = login();
    const std::string unlock = R"({"dest":"GameAccount-1-77","avatarId":"GameAvatar-1-1000","position":1,"tmplId":1})";
    EXPECT_TRUE(reply(235, unlock));
    auto* worn = account.getCurrentGameAvatar()->getGameClothes(1);
    ASSERT_TRUE(worn);
    EXPECT_TRUE(worn->isNew);
    hear({"onClothesUpgrade"});
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(reply(221, R"({"dest":"GameAccount-1-77","avatarId":"GameAvatar-1-1000","tmplId":1,"power":9})"));
    EXPECT_TRUE(reply(235, unlock));  // again
    EXPECT_EQ(worn->level, 2);
    EXPECT_EQ(account.getGold(), 400u);
    EXPECT_EQ(heard.size(), 1u);

    record<ClothesTemplate>(2).position = 1;
    EXPECT_TRUE(reply(235, R"({"dest":"GameAccount-1-77","avatarId":"GameAvatar-1-1000","position":1,"tmplId":2})"));
    const auto wardrobe = account.getCurrentGameAvatar()->getClothesList();
    ASSERT_EQ(wardrobe.size(), 1u);
    EXPECT_EQ(wardrobe[0]->getTmplId(), 2u);
}

TEST_F(Account, theFirstTwoPartnersAttackAndTheOthersAssist) {
    auto& account = login();
    GamePartner* partner = account.getSelectedPartner(2);
    std::vector<int> roles;
    for (const int slot : {1, 2, 3, 4}) {
        account.setSelectedPartener(partner, slot);
        roles.push_back(partner->formationRole);
    }
    EXPECT_THAT(roles, ElementsAre(PARTNER_BATTLESTATE_ATTACK, PARTNER_BATTLESTATE_ATTACK, PARTNER_BATTLESTATE_ASSIST,
                                   PARTNER_BATTLESTATE_ASSIST));
}

TEST_F(Account, lentPartnersTakeThePlacesThatAreLeftFree) {
    auto& account = login();
    for (const int lent : {1, 2, 3, 4, 5}) {
        GamePartner* partner = account.createGamePartner(RewardPartnerTmp{.id = Id(2000 + lent), .partnerId = 1});
        ASSERT_TRUE(partner);
        partner->showActive = lent != 2;
        account.addGamePartnerTemporary(partner);
    }
    account.initPartnerLocation();
    account.initPartnerTemporaryBattleState();
    EXPECT_THAT(account.getPartnerLocations(), ElementsAre(Pair(0, 2001), Pair(1, id("GamePartner-1-1002")),
                                                           Pair(2, 2003), Pair(3, 2004), Pair(4, 2002)));
    for (const auto& [place, role] : {std::pair(0, PARTNER_BATTLESTATE_ATTACK), {2, PARTNER_BATTLESTATE_ASSIST}})
        EXPECT_EQ(account.getPartnerWithLocation(place)->formationRole, role);
}

TEST_F(Account, theCollectionAddsUpHeroesPartnersAndWeapons) {
    const auto bundle = [](unsigned id, float value) {
        record<AttrGroupDictTemplate>(id) = AttrGroupDictTemplate(1, 1);
        getTemplate<AttrGroupDictTemplate>(id)->addAttrList(1, {{3, {value, value}}});
        return int(id);
    };
    auto& account = login();
    getTemplate<AvatarTemplate>(1)->starCollectDict = bundle(81, 1);
    getTemplate<PartnerTemplate>(1)->starCollectDict = bundle(82, 10);
    getTemplate<WeaponTemplate>(1)->rankCollectDict = bundle(83, 100);
    account.calculateCollectAttrGroups(true);
    AttributeMap sum;
    account.getCollectAttriList(sum);
    EXPECT_THAT(sum, ElementsAre(Pair(3, Pair(121, 121))));
}

TEST_F(Account, formationsPlaceWhoIsThere) {
    auto& account = login();
    EXPECT_EQ(account.getBattleFormation(7).chipGroupId, -1);
    EXPECT_TRUE(reply(266, R"({"dest":"GameAccount-1-77","fightFormation":{"avatarId":"","number":3,"chipGroupId":1,
        "partnerId":["GamePartner-1-1003","GamePartner-1-9","GamePartner-1-1002"]}})"));
    EXPECT_EQ(account.getSelectedPartner(1)->getId(), id("GamePartner-1-1003"));
    EXPECT_FALSE(account.getSelectedPartner(2));
    EXPECT_EQ(account.getSelectedPartner(3)->formationRole, PARTNER_BATTLESTATE_ASSIST);
    EXPECT_TRUE(account.getCurrentGameAvatar());
    EXPECT_EQ(account.getBattleFormation(3).avatarId, 0u);
    account.switchBattleFormation(1);
    EXPECT_EQ(account.getSelectedPartner(1)->getId(), id("GamePartner-1-1002"));
}

TEST(Raid, BeatenStagesCountInItsPercentage) {
    GuildChapterTemplate rules;
    rules.stageList.resize(4);
    GameGuildChapter chapter(rules);
    for (const auto& [status, stage, percent] : {std::tuple(MsgGuildChapterInfo::closed, 3, 0),
                                                 {MsgGuildChapterInfo::open, 0, 0},
                                                 {MsgGuildChapterInfo::open, 3, 75},
                                                 {MsgGuildChapterInfo::passed, 0, 100}}) {
        MsgGuildChapterInfo told;
        told.status = status;
        told.stageIndex = stage;
        chapter.initWithData(told);
        EXPECT_FLOAT_EQ(chapter.getPercent(), percent) << stage;
    }
}

TEST(Ladder, leadsThroughEveryGrade) {
    SurvivalChallengeTemplate rules;
    rules.continuousWinCount = 3;
    rules.continuousGetStarCount = 1;
    for (const int stars : {2, 3}) rules.phasePlaceVec.emplace_back().maxStarCount = stars;
    struct Case {
        LadderPlace before;
        bool isWin;
        LadderPlace after;
    };
    for (const Case& match : std::vector<Case>{
             {{1, 1, 0}, true, {1, 2, 1}},
             {{1, 2, 0}, true, {2, 1, 1}},
             {{1, 1, 2}, true, {2, 1, 3}},
             {{2, 3, 0}, true, {2, 3, 1}},
             {{2, 1, 5}, false, {2, 0, 0}},
             {{2, 0, 0}, false, {1, 1, 0}},
             {{1, 0, 0}, false, {1, 0, 0}},
         }) {
        const LadderPlace after = placeAfterMatch(rules, match.before, match.isWin);
        EXPECT_EQ(after, match.after) << "from grade " << match.before.grade << ", star " << match.before.star;
    }
}

// Whatever a server sends under any number: no balance is wiped, and nothing falls over.
TEST_F(Account, misshapenRepliesChangeNoBalance) {
    auto& account = login();
    for (int op = 200; op <= 12345; ++op) {
        if (!Replies::all().readerOf(op) || op == 202) continue;
        const std::string to = R"("dest":"GameAccount-1-77","accountId":"GameAccount-1-77","owner":"GameAccount-1-77")";
        for (const std::string body :
             {"", R"(,"superMoney":"x","gold":[],"currentNum":{},"finance":7,"items":"x","reward":[1,2],"data":"x")",
              R"(,"items":[1,"x",[],null],"finance":[1,"x",[],null],"result":[[]],"list":[7],"info":[null])"})
            reply(op, "{" + to + body + "}");
        EXPECT_EQ(account.getGold(), 1000u) << op;
        EXPECT_EQ(account.getSuperMoney(), 5u) << op;
    }
    EXPECT_EQ(account.getLevel(), 2);
    EXPECT_EQ(account.getGamePartnerList().size(), 2u);
}

}  // namespace
