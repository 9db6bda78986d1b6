// Matches between players, over real connections: nobody loses a stake, and whatever goes wrong is told.
#include "PierPeer.h"
#include "Road.h"
#include "account/names.h"
#include "base/md5.h"
#include "frame/Town.h"
#include "wire/settings.h"

using namespace qd;

namespace {

constexpr int logIn = 5000, stake = 5001, found = 5002, begin = 5003, condition = 5004, over = 5005, cancel = 5006;
constexpr int visit = 5008, loading = 5010, loaded = 5011, heartbeat = 5013, calledOff = 5014;
constexpr int price = 500, prize = 900, consolation = 50, purse = 5000;

struct Pier : Road {
    // A player without a game.
    struct Player {
        std::string name, account, sid;
        Json team = {{"costTplId", 1},
                     {"passportId", name},
                     {"avatarTmplId", 1},
                     {"partnerOneTmplId", 0},
                     {"partnerTwoTmplId", 0}};
        Json pass() const { return {{"passportId", name}, {"httpSid", sid}}; }
        Json ticket() const { return {{"accountId", account}, {"httpSid", sid}}; }
    };

    Pier() {
        give({{"account", {{"level", 20}}}, {"money", {{"gold", purse}, {"vigour", 20}}}, {"avatars", {1}}});
        server.start();
    }

    Json post(const Json& request, const std::string& platformSid = "") {
        std::string text;
        unpackText(server.answer("/game", packTextLoosely(request.dump()), {platformSid}).substr(packedHeaderSize),
                   text);
        return Json::parse(text);
    }

    Player join(const std::string& name) {
        const Json platform = Json::parse(server.answer("/platform", "user=" + name + "&password=x"));
        const Json passport = {
            {"passportId", name}, {"time", 5}, {"key", base::md5(NetSettings::get().loginSalt + name + "5")}};
        Player player{name};
        player.sid = post({{"op", 201}, {"passport", passport}}, platform["sid"])["passport"]["sid"];
        player.account = ask(player, 202)["data"]["account"]["gId"];
        return player;
    }
    Json ask(const Player& player, int op) {
        return post({{"op", op}, {"passportId", player.name}, {"sid", player.sid}});
    }
    int64_t goldOf(const Player& player) { return ask(player, visit)["financeData"][0]; }

    int port() {
        return std::stoi(Json::parse(server.answer("/servers", "sid=" + platformSid()))["serverList"][0]["socketPort"]
                             .get<std::string>());
    }
    std::string platformSid() { return Json::parse(server.answer("/platform", "user=Porter&password=x"))["sid"]; }

    std::unique_ptr<PierPeer> greet() {
        auto peer = std::make_unique<PierPeer>(pierPort);
        peer->send(PierPeer::greeting());
        EXPECT_EQ(peer->hear()[0], "connect");
        return peer;
    }
    // Pays and waits.
    std::unique_ptr<PierPeer> look(const Player& player) {
        auto peer = greet();
        peer->ask(logIn, player.pass());
        EXPECT_EQ(peer->hear(logIn)["err"], 0);
        peer->ask(stake, player.team);
        EXPECT_EQ(peer->hear(stake)["err"], 0);
        return peer;
    }

    int pierPort = port();
};

struct Match : Pier {
    Player mara = join("Mara"), corin = join("Corin");
    std::unique_ptr<PierPeer> one, other;
    int64_t id = 0;

    void meet() {
        one = look(mara);
        other = look(corin);
        const Json start = one->hear(found);
        id = start["matchId"];
        EXPECT_EQ(start["oppInfo"]["name"], "Corin");
        EXPECT_EQ(other->hear(found)["oppInfo"]["name"], "Mara");
    }
    std::unique_ptr<PierPeer> enter(const Player& player) {
        auto peer = greet();
        peer->ask(begin, player.ticket());
        EXPECT_EQ(peer->hear(begin)["interval"], 10);
        return peer;
    }
    void load() {
        meet();
        one = enter(mara);
        other = enter(corin);
    }
    void fight() {
        load();
        for (PierPeer* peer : {one.get(), other.get()}) peer->ask(loading, {{"matchId", id}, {"loadingPer", 100}});
        client.passTime(3);  // they look at each other
        for (PierPeer* peer : {one.get(), other.get()}) EXPECT_EQ(peer->hear(loaded)["err"], 0);
    }
    Json stand(double base, int skill = -1) const {
        return {
            {"avatarRemaingHp", 90}, {"avatarAllHp", 100},  {"baseRemaingHp", base}, {"baseAllHp", base > 0 ? 200 : 0},
            {"killedMonsterNum", 3}, {"skillTplId", skill}, {"matchId", id}};
    }
    void expectPurses(int64_t maras, int64_t corins) {
        EXPECT_EQ(goldOf(mara), maras);
        EXPECT_EQ(goldOf(corin), corins);
    }
};

TEST_F(Match, isWonByWhoStandsLonger) {
    fight();
    expectPurses(purse - price, purse - price);
    other->ask(condition, stand(150, 2));
    const Json seen = one->hear(condition);
    EXPECT_EQ(seen["baseRemaingHp"], 150);
    EXPECT_EQ(seen["skillTplId"], 2);
    other->ask(condition, stand(150, 1));  // that one is for oneself
    EXPECT_EQ(one->hear(condition)["skillTplId"], -1);
    one->ask(heartbeat, {{"curCount", 1}});
    EXPECT_EQ(one->hear(heartbeat)["err"], 0);

    other->ask(condition, stand(0));
    for (PierPeer* peer : {one.get(), other.get()}) {
        const Json end = peer->hear(over);
        EXPECT_EQ(end["winnerId"], mara.account);
        EXPECT_EQ(end["type"], 0);
    }
    one.reset();
    other.reset();
    expectPurses(purse - price + prize, purse - price + consolation);
    const Json standing = ask(mara, visit)["survival"];
    EXPECT_EQ(standing["star"], 1);
    EXPECT_EQ(standing["lastMatchId"], id);
    EXPECT_EQ(standing["lastConfirmMatchId"], 0);
}

// Whoever leaves has lost, however far the match has come; before it, nothing has been lost.
TEST_F(Match, someoneLeaves) {
    one = look(mara);
    one.reset();
    while (goldOf(mara) != purse) std::this_thread::yield();

    meet();
    one.reset();  // that connection is of no more use
    one = enter(mara);
    other.reset();
    one.reset();  // before the other one is there
    other = greet();
    other->ask(begin, corin.ticket());
    EXPECT_EQ(other->hear(over)["winnerId"], corin.account);
    expectPurses(purse - price + consolation, purse - price + prize);

    for (void (Match::*reach)() : {&Match::load, &Match::fight}) {
        const int64_t maras = goldOf(mara), corins = goldOf(corin);
        (this->*reach)();
        other.reset();
        const Json end = one->hear(over);
        EXPECT_EQ(end["winnerId"], mara.account);
        EXPECT_EQ(end["type"], 1);
        expectPurses(maras - price + prize, corins - price + consolation);
        one.reset();
    }
}

// The lying side never loads; neither does; one sends elites as fast as it can; one talks without end.
TEST_F(Match, aLyingRivalWinsNothing) {
    load();
    one->ask(loading, {{"matchId", id}, {"loadingPer", 100}});
    const auto waitAMinute = [&] {
        for (const int seconds : {20, 20, 25}) {
            for (PierPeer* peer : {one.get(), other.get()})
                peer->ask(heartbeat, {{"curCount", 1}}), peer->hear(heartbeat);
            client.passTime(seconds);
        }
    };
    waitAMinute();
    EXPECT_EQ(one->hear(over)["winnerId"], mara.account);
    expectPurses(purse - price + prize, purse - price + consolation);

    const int64_t maras = goldOf(mara), corins = goldOf(corin);
    load();
    waitAMinute();
    EXPECT_EQ(one->hear(calledOff)["err"], 0);
    EXPECT_EQ(other->hear(calledOff)["err"], 0);
    expectPurses(maras, corins);

    fight();
    client.passTime(5);
    const auto elitesOf = [&](int times) {
        int seen = 0;
        for (int i = 0; i < times; ++i) other->ask(condition, stand(150, 2));
        for (int i = 0; i < times; ++i) seen += one->hear(condition)["skillTplId"] == 2;
        return seen;
    };
    EXPECT_EQ(elitesOf(50), 1);
    client.passTime(15);
    EXPECT_EQ(elitesOf(50), 1);
    for (int i = 0; i < 2000; ++i) other->ask(condition, stand(150));
    EXPECT_EQ(one->hear(over)["winnerId"], mara.account);
    expectPurses(maras - price + prize, corins - price + consolation);
}

TEST_F(Match, isNotDecidedByAComputerThatSlept) {
    fight();
    client.passTime(10 * 3600);
    for (PierPeer* peer : {one.get(), other.get()}) EXPECT_EQ(peer->hear(calledOff)["err"], 0);
    expectPurses(purse, purse);
}

TEST_F(Match, aSearchIsCalledOff) {
    one = look(mara);
    one->ask(cancel, {{"costTplId", 1}});
    EXPECT_EQ(one->hear(cancel)["financeData"][0], purse);
    one->ask(cancel, {{"costTplId", 1}});
    EXPECT_EQ(one->hear(cancel)["financeData"][0], purse);
    one->ask(stake, mara.team);
    EXPECT_EQ(one->hear(stake)["financeData"][0], purse - price);
}

TEST_F(Match, aSessionThatHasEndedSpendsNothing) {
    one = greet();
    one->ask(logIn, mara.pass());
    EXPECT_EQ(one->hear(logIn)["err"], 0);
    mara = join("Mara");  // in another window
    one->ask(stake, mara.team);
    EXPECT_EQ(one->hear(stake)["err"], -server::Refused::loginAgain);
    EXPECT_EQ(goldOf(mara), purse);
}

TEST_F(Match, nobodyIsTheirOwnRival) {
    other = greet();
    other->ask(logIn, mara.pass());
    EXPECT_EQ(other->hear(logIn)["err"], 0);
    one = look(mara);
    EXPECT_TRUE(other->isClosed());
    EXPECT_EQ(goldOf(mara), purse - price);

    std::deque<std::unique_ptr<PierPeer>> crowd;  // one line each leaves room for others
    for (int i = 0; i < 300; ++i) {
        crowd.push_back(greet());
        crowd.back()->ask(logIn, mara.pass());
        EXPECT_EQ(crowd.back()->hear(logIn)["err"], 0);
    }
    EXPECT_EQ(goldOf(mara), purse);
    other = look(corin);
}

TEST_F(Match, nobodyComes) {
    one = look(mara);
    client.passTime(-3600);  // the clock is set back,
    greet();                 // which the pier sees before it answers anybody
    client.passTime(16);
    const Json start = one->hear(found);
    id = start["matchId"];
    EXPECT_NE(start["oppInfo"]["name"], "");
    one = enter(mara);
    one->ask(loading, {{"matchId", id}, {"loadingPer", 100}});
    client.passTime(3);
    EXPECT_EQ(one->hear(loaded)["err"], 0);
    double before = 1001;
    bool hasSentElite = false;
    for (int seconds = 0; seconds < 60; seconds += 10) {
        const Json seen = one->hear(condition);
        EXPECT_LT(seen["baseRemaingHp"], before);
        before = seen["baseRemaingHp"];
        hasSentElite |= seen["skillTplId"] == 2;
        one->ask(condition, stand(100));
        client.passTime(10);
    }
    EXPECT_TRUE(hasSentElite);
    EXPECT_EQ(one->hear(condition)["baseRemaingHp"], 0);  // who has lost it shows no other number
    EXPECT_EQ(one->hear(over)["winnerId"], mara.account);
    EXPECT_EQ(goldOf(mara), purse - price + prize);
}

TEST_F(Match, nobodySpeaksForOthers) {
    fight();
    const Player pearl = join("Pearl");
    const auto stranger = greet();
    stranger->ask(stake, mara.team);
    EXPECT_NE(stranger->hear(stake)["err"], 0);
    stranger->ask(logIn, {{"passportId", "Mara"}, {"httpSid", pearl.sid}});
    EXPECT_NE(stranger->hear(logIn)["err"], 0);
    stranger->ask(begin, {{"accountId", mara.account}, {"httpSid", pearl.sid}});
    EXPECT_NE(stranger->hear(begin)["err"], 0);
    stranger->ask(logIn, pearl.pass());
    EXPECT_EQ(stranger->hear(logIn)["err"], 0);
    for (const int op : {condition, loading}) {
        Json keys = stand(0);
        keys["loadingPer"] = 100;
        stranger->ask(op, keys);
        EXPECT_NE(stranger->hear(op)["err"], 0);
    }
    one->ask(condition, stand(120));
    EXPECT_EQ(other->hear(condition)["baseRemaingHp"], 120);
}

TEST_F(Match, outlivesCrowdsAndNonsense) {
    std::deque<PierPeer> crowd;
    for (int i = 0; i < 300; ++i) crowd.emplace_back(pierPort).send(PierPeer::greeting());
    fight();
    const std::string whole = PierPeer::greeting();
    const std::string deep = Json({condition, "", 1, 0, "", "", std::string(5000, '[')}).dump();
    for (const std::string& bytes : std::initializer_list<std::string>{
             "GET / HTTP/1.1\r\n\r\n", "99999999", "-0000001", "00000000", "00000005hello", PierPeer::frameOf("{}"),
             PierPeer::frameOf("[]"), whole + PierPeer::frameOf("[5000]"), whole + PierPeer::frameOf(deep),
             whole + "00099999"}) {
        PierPeer fool(pierPort);
        fool.send(bytes);
        while (!fool.hear().is_null()) {
        }
        EXPECT_TRUE(fool.isClosed()) << bytes;
    }
    PierPeer silent(pierPort), half(pierPort);
    half.send(whole.substr(0, 5));
    for (const Json& keys : std::initializer_list<Json>{Json::object(), {{"matchId", "x"}}, {{"matchId", id}}}) {
        one->ask(condition, keys);
        EXPECT_NE(one->hear(condition)["err"], 0);
    }
    // Byte by byte, and all at once.
    for (const char byte : PierPeer::request(condition, stand(110))) one->send({&byte, 1});
    one->send(PierPeer::request(condition, stand(100)) + PierPeer::request(condition, stand(90)));
    for (const int base : {110, 100, 90}) EXPECT_EQ(other->hear(condition)["baseRemaingHp"], base);
}

// The next server pays back what the last one took with it, once.
TEST_F(Match, theServerEnds) {
    one = look(mara);
    other = look(corin);
    one->hear(found);
    const std::string players = home.path + "players";
    std::filesystem::copy(players, players + "-killed");
    for (int start = 0; start < 2; ++start) {
        GameServer next({.port = 0, .players = players + "-killed"});
        for (const std::string& account : {mara.account, corin.account})
            next.getTown().act(account, [](server::Turn& turn) { EXPECT_EQ(turn.me.money(FinanceName::gold), purse); });
    }
    const auto third = look(join("Pearl"));
    server.stop();
    EXPECT_EQ(third->hear(calledOff)["reason"], "STR_SURVIVAL_CALLED_OFF");
    EXPECT_TRUE(third->isClosed());
}

}  // namespace
