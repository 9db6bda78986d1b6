// What the account tells its pages: after each request as a new login has it, and a lit button only where the server
// agrees.
#include "Classes/Template/PartnerTemplate.h"
#include "Road.h"
#include "account/GameClothes.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "account/adventure/AccountAdventure.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/chat/AccountChat.h"
#include "account/draws/AccountDraws.h"
#include "account/errands/AccountErrands.h"
#include "account/guild/AccountGuild.h"
#include "account/mail/AccountMail.h"
#include "account/shops/AccountShops.h"
#include "account/tower/AccountTower.h"
#include "account/tower/events.h"
#include "account/trials/AccountTrials.h"
#include "core/clock.h"
#include "frame/Town.h"
#include "frame/Turn.h"
#include "guild/guild.h"

namespace {

struct Pages : Road {
    static constexpr uint32_t lampOil = 1, purse = 5017, watchLog = 5001;

    static uint32_t todaysElement() {
        uint32_t element = 1;
        while (element < 3 && !account().trials().getElementInstance().isInstanceOpen(element)) ++element;
        return element;
    }
    // Beside what the player owns, what the pages say of it.
    static Json shown() {
        Json all = belongings();
        const auto named = [](const char* what, auto number) { return what + std::to_string(number); };
        for (const uint8_t type : {1, 2, 3})
            for (const qd::TaskTmp& task : account().getTaskList(type))
                all[named("task of line ", task.taskLineId)] = task.taskId;
        for (const auto& shop : account().shops().getGameShops())
            for (const qd::GameGoods& goods : shop->goods)
                all[named("trader ", shop->getTemplate().tmplId) + named(", place ", goods.index)] = goods.sold;
        const qd::GameFund& fund = *account().bonuses().getFundInfo(1);
        all["fund"] = fund.isOpen;
        for (const auto& [id, prize] : fund.prizes) all[named("fund's prize ", id)] = {prize.isWin, prize.isReward};
        for (const qd::Id id : account().mail().getGameMailList(1))
            all[qd::GameObject::getStringId(id)] = account().mail().getGameMail(id)->hasAttachments();
        const auto& trials = account().trials().getElementInstance();
        const uint32_t element = todaysElement(), trial = trials.getStage(element, 0)->stageId;
        all["trial"] = {trials.getInstanceCount(element), trials.getInstanceStar(element, trial),
                        trials.getStarMarks(element, trial)};
        for (const auto& [id, money] : *qd::TemplateManager<qd::MoneyTemplate>::getInstance())
            all["bought today: " + money->typeName] = account().getFinanceCostCount(money->typeName);
        for (const auto& [stage, isCleared] : account().adventure().getAdventureMonsterList(1))
            all[named("adventure's stage ", stage)] = isCleared;
        all["adventure's boss waits"] = account().adventure().isMonsterStageComplete();
        all["signed in"] = account().getSignInStatus();
        all["nobody hears"] = account().chat().getBlacklist().size();
        all["portrait"] = account().getFaceNow();
        all["room for chips"] = account().getChipCapacity();
        all["chosen hero"] = {account().getCurrentGameAvatar()->getId(), account().getBattleFormation(1).avatarId};
        return all;
    }
    void look() {
        net().getTraderInfo(1);
        net().getElementInstance();
        net().getAdventureInfo();
        client.settle();
    }
    void waitForMorning() {  // when no day turns in the middle of a test
        const time_t time = qd::serverSeconds();
        client.passTime((32 - std::localtime(&time)->tm_hour) % 24 * 3600);
    }
    void use(uint32_t item, qd::Id target) { net().useItem(target, account().findGameItem(item).at(0)->getId(), 1); }
    void winTrial(uint32_t stars) {
        net().startElementInstance(todaysElement(), 0);
        client.settle();
        net().endElementInstance({.isWin = true, .star = stars});
        client.settle();
        client.leaveStage();
    }
};

TEST_F(Pages, SayAfterEachRequestWhatANewLoginSays) {
    Json rich = Json::parse(base::Files::get().readText("server/veteran.json"));
    rich["money"]["superMoney"] = 5000;
    rich["items"]["5017"] = 3;
    give(rich);
    enter("Corin");
    const qd::Id corin = account().getId();
    enter();
    waitForMorning();
    look();
    const std::pair<const char*, std::function<void()>> requests[] = {
        {"empty a purse", [&] { use(purse, account().getId()); }},
        {"read a log", [&] { use(watchLog, account().getCurrentGameAvatar()->getId()); }},
        {"sell", [] { net().sellItem({{account().findGameItem(2001).at(0)->getId(), 2}}); }},
        {"compose", [] { net().itemCompose(1); }},
        {"buy from a trader", [] { net().buyTrader(1, lampOil, 10, 0); }},
        {"restock", [] { net().refreshTrader(1); }},
        {"buy energy", [] { net().reqCostFinace(3, 2); }},
        {"buy gold", [] { net().reqCostFinace(1, 2); }},
        {"claim a task", [] { net().getTaskReward(15); }},
        {"empty a letter",
         [] { net().getAttachment(qd::GameObject::getStringId(account().mail().getGameMailList(1).back())); }},
        {"sign in", [] { net().getSignInRewardInfo(); }},
        {"buy a fund", [] { net().buyFund(1); }},
        {"take its prize", [] { net().getFundReward(1, 2); }},
        {"win a trial", [this] { winTrial(3); }},
        {"win it badly", [this] { winTrial(1); }},
        {"patrol a stage", [] { net().sweepStage(101, 2, true); }},
        {"patrol a trial", [] { net().sweepElementInstance(todaysElement(), 0, 1, true); }},
        {"set out on an adventure", [] { net().openAdventure(1, 1); }},
        {"clear its first stage",
         [this] {
             const uint32_t stage = account().adventure().getAdventureMonsterList(1).begin()->first;
             net().monsterAdventure(1, stage);
             client.settle();
             net().endAdventure({.adventureId = 1});
             client.settle();
             client.leaveStage();
         }},
        {"buy in the mall",
         [] {
             net().getMallShelfInfo();
             net().buyMallShelfGoods(2, 0, 1005, 2);
         }},
        {"turn the luck draw", [] { net().getVendorBuy(2, true); }},
        {"see what the pier has paid",
         [this] {
             server.getTown().act(account().getStringId(),
                                  [](server::Turn& turn) { turn.me.earn("survivalScore", 40); });
             net().survialBeforeRequest();
         }},
        {"buy room for chips", [] { net().chipBagExpand(); }},
        {"choose the other hero",
         [] {
             const auto heroes = account().getGameAvatarList();
             const auto other = heroes[heroes[0] == account().getCurrentGameAvatar()]->getStringId();
             net().setBattleFormation(other, {}, -1);
             net().exBattleFormation(1, other, {}, -1);
         }},
        {"hear somebody no more", [&] { net().chatAddBlacklist(corin); }},
        {"win a stage", [this] { playFirstStage(), client.leaveStage(); }},
    };
    for (const auto& [what, ask] : requests) {
        SCOPED_TRACE(what);
        const Json before = shown();
        ask();
        client.settle();
        const Json believed = shown();
        EXPECT_NE(believed, before);
        ASSERT_TRUE(client.enterGame());
        look();
        EXPECT_EQ(Json::diff(believed, shown()), Json::array());
    }
    EXPECT_THAT(client.complaints, testing::IsEmpty());
}

TEST_F(Pages, CallForTheLuckDrawWhileATurnIsFree) {
    constexpr uint32_t lottery = 1, lighthouse = 2;  // one is free five times a day, every ten minutes; one once
    give({{"account", {{"level", 9}}}});
    enter();
    waitForMorning();
    const auto turn = [this](uint32_t machine) {
        net().getVendorBuy(machine, false);
        net().getVendorInfo();
        client.settle();
        return account().draws().isFreeVendor();
    };
    const uint64_t gold = account().getGold(), gems = account().getSuperMoney();
    EXPECT_TRUE(turn(lighthouse));
    for (int free = 1; free <= 5; ++free, client.passTime(660)) {
        EXPECT_TRUE(account().draws().isFreeVendor()) << free;
        EXPECT_FALSE(turn(lottery)) << free;
    }
    EXPECT_FALSE(account().draws().isFreeVendor());
    EXPECT_EQ(std::pair(account().getGold(), account().getSuperMoney()), std::pair(gold, gems));
    client.passTime(22 * 3600);
    EXPECT_TRUE(account().draws().isFreeVendor()) << "the next morning";
}

TEST_F(Pages, CallForTheGuildWhileSomethingWaitsThere) {
    enter("Corin");
    const std::string corin = account().getStringId();
    enter();
    server.getTown().act(account().getStringId(), [&](server::Turn& turn) {
        server::Guild& guild = server::makeGuild(turn, "Tide Turners", 1);
        server::join(turn.me, guild, server::Role::leader);
        guild.applicants = {corin};
        guild.callTime = server::now();  // none of the townsfolk asks meanwhile
        turn.me.state<server::Membership>().offeredGold = 70;
    });
    enter();
    EXPECT_NE(account().guildId, 0u);
    EXPECT_EQ(account().guild().getWorshipRewardGold(), 70u);
    net().getMyGuildInfo(true);
    client.settle();
    EXPECT_TRUE(account().guild().hasApplicants());
}

TEST_F(Pages, KnowWhoIsAwayOnAnErrand) {
    give(Json::parse(base::Files::get().readText("server/veteran.json")));
    enter();
    waitForMorning();
    const auto errand = [] { return account().errands().getPartnerTaskByTmplId(1)->getTaskData(); };
    const auto away = [] {
        int partners = 0;
        for (const auto& partner : account().getGamePartnerList())
            partners += account().errands().getPartnerTaskId(partner->getTmplId()) == 1;
        return partners;
    };
    net().getPartnerTaskList(true);
    client.settle();
    net().refreshPartnerTask(1, true);
    client.settle();
    const std::vector<uint32_t> party = errand().recommendPartnerList;
    net().startPartnerTask(1, party, true);
    client.settle();
    EXPECT_EQ(away(), party.size());
    expectAgreement();
    EXPECT_EQ(away(), party.size());
    client.passTime(errand().period);
    const auto growth = [&] {
        const auto* partner = account().findGamePartner(party[0]);
        return std::pair(partner->getLevel(), partner->getExp());
    };
    const auto before = growth();
    net().getPartnerTaskReward(1, true);
    client.settle();
    EXPECT_EQ(away(), 0);
    EXPECT_GT(growth(), before);
    expectAgreement();
}

TEST_F(Pages, ScoreATowersFloorByTheFightWithoutItsPauses) {
    give({{"account", {{"level", 20}}}, {"fighterLevel", 20}});
    enter();
    qd::StageEndMsg end;
    listeners.on<qd::StageEndMsg>(qd::ev::climbStageEnd, [&](qd::StageEndMsg* told) { end = *told; });
    const qd::Id hero = account().getCurrentGameAvatar()->getId();
    net().getClimbInfo();
    net().startClimb(hero, 10000);
    client.settle();
    client.passTime(100);
    net().endClimb({.avatarId = hero, .hp = 9000, .isWin = true, .fightTime = 31'500});
    client.settle();
    EXPECT_EQ(end.reward.time, 32);
}

// One after the other, until one is refused.
TEST_F(Pages, OfferAnUpgradeExactlyWhenTheServerGrantsIt) {
    constexpr uint32_t finch = 6, finchsBadge = 1016;
    constexpr int enough = 20;
    const auto hero = [] { return account().getCurrentGameAvatar(); };
    const auto partner = [] { return account().getSelectedPartner(1); };
    const auto weaponCheck = [=](void (qd::GameWeapon::*check)(qd::WeaponError&) const) {
        return [=] {
            qd::WeaponError error;
            (hero()->getPrivateWeapon()->*check)(error);
            return int(error.code);
        };
    };
    const auto clothes = [=] { return hero()->getClothesList().front(); };
    const auto equipment = [=] { return partner()->getEquipByPosition(1); };
    const auto weapon = [=] { return hero()->getPrivateWeapon()->getStringId(); };
    const auto skill = [](auto* fighter) { return fighter->getGameSpellList().front(); };
    const auto place = [](auto* fighter) {  // the first that is open, if any
        uint32_t index = 0;
        while (fighter->getGameGene()->isFilled(index)) ++index;
        return fighter->getGameGene()->getSlot(index) ? index : 0;
    };
    const struct {
        const char* what;
        std::function<int()> check;
        std::function<void()> ask;
    } upgrades[] = {
        {"hero's star", [=] { return hero()->canUpStar(); }, [=] { net().upAvatarStar(hero()->getId()); }},
        {"garment's level", [=] { return clothes()->isCanUpgradeLevel(); },
         [=] { net().avatarUpgradeClothes(hero()->getId(), clothes()->getTmplId()); }},
        {"garment's rank", [=] { return clothes()->isCanUpgradeStep(); },
         [=] { net().avatarUpstepClothes(hero()->getId(), clothes()->getTmplId()); }},
        {"hero's skill", [=] { return skill(hero())->canUpLevel(); },
         [=] { net().upgradeAvatarSpell(hero()->getId(), skill(hero())->getTmplId()); }},
        {"hero's talisman's place", [=] { return hero()->getGameGene()->canEquip(place(hero())); },
         [=] { net().addGeneEquip(hero()->getId(), place(hero()), 0); }},
        {"hero's talisman", [=] { return hero()->getGameGene()->canUpRank(); },
         [=] { net().upGeneRank(hero()->getId()); }},
        {"weapon's level", weaponCheck(&qd::GameWeapon::checkLevelUp), [=] { net().upgradeWeapon(weapon()); }},
        {"weapon's rank", weaponCheck(&qd::GameWeapon::checkRankUp), [=] { net().uprankWeapon(weapon()); }},
        {"weapon's star", weaponCheck(&qd::GameWeapon::checkStarUp), [=] { net().upstarWeapon(weapon()); }},
        {"partner's star", [=] { return partner()->canUpStar(); }, [=] { net().upPartnerStar(partner()->getId()); }},
        {"equipment's level", [=] { return equipment()->canUpLevel(); },
         [=] { net().upgradePartnerEquip(partner()->getId(), equipment()->getTmplId()); }},
        {"equipment's rank", [=] { return equipment()->canUpRank(); },
         [=] { net().uprankPartnerEquip(partner()->getId(), equipment()->getTmplId()); }},
        {"partner's talisman's place", [=] { return partner()->getGameGene()->canEquip(place(partner())); },
         [=] { net().addGeneEquip(partner()->getId(), place(partner()), 0); }},
        {"partner's talisman", [=] { return partner()->getGameGene()->canUpRank(); },
         [=] { net().upGeneRank(partner()->getId()); }},
        {"partner's weapon's level", [=] { return partner()->getWeapon()->canUpLevel(); },
         [=] { net().upgradePartnerWeapon(partner()->getId(), partner()->getWeapon()->getTmplId()); }},
        {"partner's weapon's rank", [=] { return partner()->getWeapon()->canUpRank(); },
         [=] { net().uprankPartnerWeapon(partner()->getId(), partner()->getWeapon()->getTmplId()); }},
        {"partner's weapon's star", [=] { return partner()->getWeapon()->canUpStar(); },
         [=] { net().upstarPartnerWeapon(partner()->getId(), partner()->getWeapon()->getTmplId()); }},
        {"new partner", [] { return int(!account().isGamePartnerCanCompose(finch)); },
         [] {
             const auto badges = account().findGameItem(finchsBadge);
             net().useItem(account().getId(), badges.empty() ? 0 : badges[0]->getId(), 10);
         }},
        {"steam valve", [] { return account().isCanCompose(1); }, [] { net().itemCompose(1); }},
    };
    Json plenty = {{"5001", 1}};
    for (const int item : {1001, 1011, 1016, 2001, 2002, 2003, 2004, 2005, 2101, 4001, 4002, 4003, 4004, 4005})
        plenty[std::to_string(item)] = 999;
    const struct {
        const char* who;
        int accountLevel, fighterLevel;
        int64_t gold;
        Json items;
    } players[] = {{"Rich", 20, 12, 9'000'000, plenty},
                   {"Poor", 20, 12, 0, plenty},
                   {"Alone", 20, 12, 9'000'000, Json::object()},
                   {"New", 1, 12, 9'000'000, plenty}};
    for (const auto& [who, accountLevel, fighterLevel, gold, items] : players) {
        give({{"account", {{"level", accountLevel}}},
              {"fighterLevel", fighterLevel},
              {"money", {{"gold", gold}, {"superMoney", 0}}},
              {"items", items}});
        enter(who);
        for (const auto& [what, check, ask] : upgrades) {
            int granted = 0;
            for (bool isLit = true; isLit && granted < enough; granted += isLit) {
                isLit = check() == 0;
                client.complaints.clear();
                ask();
                client.settle();
                ASSERT_EQ(isLit, client.complaints.empty()) << who << ", " << what << ", after " << granted;
            }
            EXPECT_TRUE(granted > 0 || who != players[0].who) << what;
        }
    }
}

}  // namespace
