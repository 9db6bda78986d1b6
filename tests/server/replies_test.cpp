// What the server answers, spoilt on its way to the game: no screen falls over it, and what is missing changes no
// balance.
#include "proto/replies.h"

#include "Classes/Scene/SceneConfig.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/Screen.h"
#include "InTown.h"
#include "app/screens.h"
#include "app/workshop/checks/belongings.h"
#include "core/Platform.h"
#include "net/MessageConvert.h"
#include "net/NetHandler.h"
#include "pier/Arena.h"
#include "proto/op_names.h"
#include "rules/modes/battle_course.h"
#include "rules/registration.h"
#include "world/EngineGameWorld.h"
#include "world/instance/GameInstance.h"

namespace server {
namespace {

using Path = Json::json_pointer;

// What lies open while the replies to an area's good requests come in.
const std::map<std::string, std::vector<const char*>> screensOfArea = {
    {"Activities", {"ActivityCompetitionUI", "RewardPanelUI", "AdventurePageUI", "AdventureMonsterChoosePageUI"}},
    {"Basics", {"StageChooseUI"}},
    {"Boards", {"RankMainUI", "LimitActivityUI", "ScoreActivityUI", "ScoreActivityRankUI"}},
    {"Chat", {"ChatPanelUI", "ChatBlacklistPanelUI", "BarrageUI"}},
    {"Chips", {"ChipPanel", "EquipBagUI", "ChipSmeltUI", "PartnerTaskMainUI", "CollectUI"}},
    {"Growth", {"AvatarPanelUI", "PartnerBookUI", "WeaponLibraryUI", "GeneMainUI", "SpellPanel"}},
    {"Guild", {"GuildMainPanelUI", "GuildManageUI", "GuildMemberManagePanelUI", "GuildLogPanelUI"}},
    {"Market", {"BagPageUI", "MailBoxUI", "MailInfoUI"}},
    {"Modes", {"ClimbMainUI", "TrialMainUI", "SurvivalChallengeMainUI"}},
    {"Payments", {"RechargePanelUI", "VipPanelUI", "GrowthFundUI", "FirstRechargeUI", "SignInUI"}},
    {"Raids", {"GuildStageChooseUI", "GuildStageInfoUI", "GuildStageDamageListUI", "GuildRewardApplicantsUI"}},
    {"Shops", {"ShopWindowUI", "MallMainUI", "VendorMainUI", "PurchaseConfirmUI"}},
    {"Tasks", {"TaskPanelUI"}},
};

// The game beside the server: it hears only what the test tells it.
class Game {
 public:
    // It knows what `me` has been told so far.
    explicit Game(InTown& town) : snapshot(town.ask(202)), told(town.heard) {
        qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
        [[maybe_unused]] static const bool once = (qd::registerAllRules(), registerScreens(), true);
        begin();
    }
    ~Game() {
        NetHandler::destroyInstance();
        qd::GameWorld::getInstance()->removeAllGameObject();
        qd::GameWorld::getInstance()->accountId = 0;
    }

    void begin() const {
        hear(snapshot);
        for (const Json& reply : told) hear(reply);
    }
    static void hear(const Json& reply) {
        const auto message = MessageConvert::convertMessage(reply.dump().c_str());
        if (message && message->errorCode == 0 && !message->lacksAnswer)
            qd::GeneralGameMessageDeliverer().deliver(message);
    }

    static void openScreens(const std::string& area) {
        const auto* screens = base::seek(screensOfArea, area);
        ASSERT_TRUE(screens) << area << " needs a line in screensOfArea";
        if (auto* battle = qd::GameWorld::getInstance()->getRunningInstance()) qd::leaveStage(*battle);
        Director::get().replaceScene(MainScene::createScene({}));
        pass(0.1f);
        for (const char* name : *screens) showScreen(name), pass(0.1f);
    }
    static void closeScreens() {
        MainSceneUIManager::getInstance()->hideAll();
        Director::get().replaceScene(make<Scene>());
        pass(0.1f);
    }
    static void pass(float seconds) {
        for (; seconds > 0; seconds -= 0.05f) Director::get().step(0.05f);
    }

    const Json snapshot;

 private:
    const std::vector<Json> told;
};

struct SpoiltReply {
    Path key;
    Json reply;
    bool isHuge = false;
};

Json hugeValueLike(const Json& good) {
    if (good.is_number()) return UINT64_MAX;
    if (good.is_string()) return std::string(5000, 'x');
    if (good.is_array() && !good.empty()) return Json(1000, good[0]);
    return INT32_MIN;
}

// Of a list, and of records under their ids, the first two stand for all.
void spoilReply(const Json& good, const Path& path, std::vector<SpoiltReply>& all) {
    const Json& value = good[path];
    if (!path.empty()) {
        if (good[path.parent_pointer()].is_object())
            all.emplace_back(SpoiltReply{path, good}).reply[path.parent_pointer()].erase(path.back());
        all.emplace_back(SpoiltReply{path, good}).reply[path] = value.is_string() ? Json(7) : Json("7");
        all.emplace_back(SpoiltReply{path, good, true}).reply[path] = hugeValueLike(value);
    }
    if (!value.is_structured()) return;
    int records = 0;
    for (const auto& [inner, unused] : value.items()) {
        const bool isRecord = value.is_array() || std::isdigit(inner[0]) || inner.find('-') != inner.npos;
        if (inner != "op" && inner != "err" && !(isRecord && ++records > 2)) spoilReply(good, path / inner, all);
    }
}

// A balance stays, or becomes what the whole reply makes of it; a sum may lack a part.
void expectNoOtherBalance(Belongings before, Belongings booked, const SpoiltReply& spoilt) {
    for (const auto& [name, amount] : countBelongings()) {
        const auto [least, most] = std::minmax(before[name], booked[name]);
        const bool isUsedUp = name.starts_with("item ") && amount == 0;  // a reply leaves out what is gone
        if (isUsedUp || name.ends_with("power")) continue;               // the game works out power by itself
        EXPECT_TRUE(least <= amount && amount <= most)
            << spoilt.key << ": " << name << " is " << amount << " after " << spoilt.reply.dump().substr(0, 300);
    }
}

void spoil(const Game& game, const Json& reply, const std::string& area) {
    SCOPED_TRACE(qd::opCodeLogName(reply["op"]));
    std::vector<SpoiltReply> all;
    spoilReply(reply, Path(), all);
    game.begin();
    const Belongings before = countBelongings();
    game.hear(reply);
    const Belongings booked = countBelongings();
    for (const SpoiltReply& spoilt : all) {
        if (spoilt.isHuge) continue;
        if (countBelongings() != before) game.begin();
        game.hear(spoilt.reply);
        expectNoOtherBalance(before, booked, spoilt);
    }

    game.begin();
    game.openScreens(area);
    for (const SpoiltReply& spoilt : all) {
        game.hear(spoilt.reply);
        if (spoilt.isHuge) game.pass(0.05f);
    }
    game.closeScreens();
}

// One match against one of the townsfolk, as the player's connection hears it.
std::vector<Json> playAtThePier(InTown& town) {
    constexpr int logIn = 5000, stake = 5001, begin = 5003, cancel = 5006, loading = 5010, heartbeat = 5013;
    std::vector<Json> heard;
    int64_t match = 0;
    Accounts accounts(*town.town);
    const std::string sid = accounts.enter("Wren", accounts.logIn("Wren", "three brass lamps"));
    const Json pass = {{"passportId", "Wren"}, {"httpSid", sid}, {"accountId", accounts.accountOf("Wren", sid)}};
    const Json team = {{"costTplId", 1}, {"avatarTmplId", 1}, {"partnerOneTmplId", 0}, {"partnerTwoTmplId", 0}};
    Arena arena(*town.town, accounts);
    arena.wire.hangUp = [](Arena::Peer) {};
    arena.wire.say = [&](Arena::Peer, int op, int err, const Json& keys) {
        EXPECT_EQ(err, 0) << op;
        heard.push_back(with(keys, {{"op", op}, {"err", err}}));
        if (keys.contains("matchId")) match = keys["matchId"];
    };
    const auto ask = [&](int op, const Json& keys = {}) { arena.answer(1, op, with({{"matchId", match}}, keys)); };
    const auto wait = [&](int seconds) { town.clock.advance(seconds), arena.passTime(); };

    ask(logIn, pass), ask(stake, team), ask(cancel);
    ask(stake, team), wait(20);
    ask(begin, pass), ask(loading, {{"loadingPer", 100}}), wait(5);
    for (int beats = 0; beats < 13; ++beats) ask(heartbeat, {{"curCount", beats}}), wait(10);
    ask(stake, team), arena.close();
    return heard;
}

std::set<int> opsOfGoodRequests() {
    std::set<int> ops;
    const auto& unit = *testing::UnitTest::GetInstance();
    for (int suite = 0; suite < unit.total_test_suite_count(); ++suite)
        for (int test = 0; test < unit.GetTestSuite(suite)->total_test_count(); ++test)
            if (const char* good = unit.GetTestSuite(suite)->GetTestInfo(test)->value_param())
                ops.insert(std::atoi(good));
    return ops;
}

}  // namespace

void spoilReplyTo(InTown& town, const Json& request, const std::string& area) {
    const Game game(town);
    const Json reply = town.town->answer(town.me, with({{"dest", town.me}}, request));
    ASSERT_EQ(reply["err"], 0);
    spoil(game, reply, area);
}

// Those that no good request brings are asked for without any keys, or come from the pier.
TEST_F(InTown, eachReplyThatTheGameReadsIsSpoilt) {
    const std::map<int, const char*> others = {
        {200, "the platform's login, which is no account's"},      {201, "the game's login, likewise"},
        {202, "makes the account, and has a test of its own"},     {1000, "this server gives no weapon unasked"},
        {1003, "nor does it tell the level of patrons by itself"},
    };
    std::set<int> spoilt = opsOfGoodRequests();
    const Game game(*this);
    for (const Json& reply : playAtThePier(*this))
        if (spoilt.insert(reply["op"].get<int>()).second) spoil(game, reply, "Modes");
    for (int op = 1; op < 20000; ++op) {
        if (!qd::Replies::all().readerOf(op) || spoilt.contains(op) || others.contains(op)) continue;
        const Json reply = ask(op, Json{{"dest", me}}.dump());
        EXPECT_EQ(reply["err"], 0) << qd::opCodeLogName(op) << " needs a line in a table of good requests";
        if (reply["err"] == 0) spoil(game, reply, "Basics");
    }
}

// A login has no balances before it. Whatever it lacks, the town opens, or nobody enters.
TEST_F(InTown, theTownOpensAfterASpoiltLogin) {
    const Game game(*this);
    std::vector<SpoiltReply> all;
    spoilReply(game.snapshot, Path(), all);
    for (const SpoiltReply& spoilt : all) {
        SCOPED_TRACE(spoilt.key);
        game.hear(spoilt.reply);
        Director::get().replaceScene(MainScene::createScene({}));
        game.pass(0.05f);
    }
    game.closeScreens();
}

}  // namespace server
