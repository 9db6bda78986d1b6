// What the town keeps, whatever happens to its program, its disk and its files.
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "FullDisk.h"
#include "InTown.h"
#include "frame/Accounts.h"
#include "frame/Database.h"

namespace server {
namespace {

using testing::AnyOf;
using testing::ElementsAre;

std::string contentOf(const std::string& file) {
    std::ifstream stream(file);
    return {std::istreambuf_iterator(stream), {}};
}
void replace(const std::string& file, const std::string& content) { std::ofstream(file) << content; }

// In each round a child of this process plays without pause, tells each answer that it has got, and is killed. Turn by
// turn it wins a stage, and hands a punch card to the other player.
TEST_F(InTown, aKillAtAnyMomentLosesNothingThatWasAnsweredAndLeavesNothingHalfDone) {
    act([](Turn& turn) { turn.me.earn("energy", 1'000'000); });
    const auto play = [&](int64_t step) {
        if (step % 2 == 0) return win(101) == 0;
        act([&](Turn& turn) {
            turn.me.pay("code", 1);
            turn.save();
            turn.player(other).earn("code", 1);
        });
        return true;
    };
    const auto stepsInStore = [&] {  // -1: one is half done
        int64_t steps = -1;
        act([&](Turn& turn) {
            const int64_t wins = turn.me.tally(Deed::stageWon).ever, handed = turn.player(other).money("code") - 240;
            if (turn.me.stage(101).totalTimes == 3 + wins && turn.me.tally(Deed::energySpent).ever == 6 * wins &&
                turn.me.money("code") == 100'240 - handed && town->mishap().empty())
                steps = wins + handed;
        });
        return steps;
    };
    act([](Turn& turn) { turn.me.earn("code", 100'000); });
    town.reset();

    int64_t answered = 0;
    for (int kills = 0; kills <= 200 && !HasFailure(); ++kills) {
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        const pid_t child = fork();
        if (child == 0) {
            town.emplace(folder);
            for (int64_t steps = stepsInStore(); write(told[1], &steps, sizeof steps) > 0 && play(steps);) ++steps;
            _exit(1);
        }
        close(told[1]);
        int64_t found = -1;
        EXPECT_GT(read(told[0], &found, sizeof found), 0);
        EXPECT_THAT(found - answered, AnyOf(0, 1)) << kills;  // the last may not have been told any more
        const auto began = std::chrono::steady_clock::now();  // one step tells how fast this computer is
        EXPECT_GT(read(told[0], &found, sizeof found), 0);
        std::this_thread::sleep_for((std::chrono::steady_clock::now() - began) * (std::rand() % 200) / 100);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        for (answered = found; read(told[0], &answered, sizeof answered) > 0;) {
        }
        close(told[0]);
    }
    EXPECT_GT(answered, 20);
}

TEST_F(InTown, sessionBattleAndLastReplyOutliveTheServer) {
    std::string sid;
    {
        Accounts accounts(*town);
        sid = accounts.enter("Pearl", accounts.logIn("Pearl", "secret"));
        me = accounts.accountOf("Pearl", sid);
    }
    const Json end = request(me, 210, R"({"stageId": 101, "isWin": true, "star": 3})");
    ASSERT_EQ(refusal(204, R"({"stageId": 101})"), 0);
    town.emplace(folder);
    EXPECT_EQ(Accounts(*town).accountOf("Pearl", sid), me);
    const Json reward = town->answer(me, end, 7);
    EXPECT_EQ(reward["err"], 0);

    town.emplace(folder);
    const std::string before = stored();
    EXPECT_EQ(town->answer(me, end, 7), reward);
    EXPECT_EQ(town->answer(me, end, 8)["err"], -Refused::stageClosed);
    EXPECT_TRUE(stored() == before);
}

TEST_F(InTown, aRequestThatIsSentAgainIsNeverDoneTwice) {
    const Json buy = request(me, 240, R"({"type": 3})");
    const Json bought = town->answer(me, buy, 1);
    for (int64_t number = 2; number <= 40; ++number) {
        const int64_t gems = money("superMoney");
        const Json again = town->answer(me, buy, 1);
        EXPECT_TRUE(again == bought || again["err"] == -Refused::loginAgain) << number << again;
        EXPECT_EQ(money("superMoney"), gems);
        const Json other = request(me, 204, Json{{"stageId", 101 + number % 2}}.dump());
        EXPECT_EQ(town->answer(me, other, number)["err"], 0);
    }
}

TEST_F(InTown, ANewLoginCountsItsRequestsAnew) {
    Accounts accounts(*town);
    const std::string pass = accounts.logIn("Pearl", "secret");
    for (const bool isOpen : {false, true}) {
        me = accounts.accountOf("Pearl", accounts.enter("Pearl", pass));
        EXPECT_EQ(town->answer(me, {{"op", 300}, {"isOpen", isOpen}}, 1)["err"], 0);
        EXPECT_EQ(ask(202)["data"]["account"]["isOpenBarrage"], isOpen);
    }
}

TEST_F(InTown, pollsWriteNothingAndAreAnsweredOnAFullDisk) {
    const auto rowsWritten = [&] {
        int64_t rows = 0;
        town->transact([&](Store& store) { rows = store.database().rowsWritten(); });
        return rows;
    };
    ask(202);
    for (const int op : {254, 245, 7002}) ask(op);  // a feature may have something to set up
    const int64_t before = rowsWritten();
    passHours(0.001);
    for (const int op : {1009, 1010, 254, 2045, 302, 12345}) EXPECT_EQ(town->answer(me, {{"op", op}}, op)["err"], 0);
    EXPECT_EQ(rowsWritten(), before);

    const int64_t energy = money("energy"), gems = money("superMoney");
    passHours(1);
    Json polled, bought;
    {
        const FullDisk fullDisk;
        polled = ask(1010);
        bought = ask(240, R"({"type": 3})");
    }
    EXPECT_GT(polled["energy"], energy);
    EXPECT_EQ(bought["err"], -Refused::cannotSave);
    EXPECT_EQ(money("superMoney"), gems);
    EXPECT_EQ(refusal(240, R"({"type": 3})"), 0);
}

TEST_F(InTown, aDamagedStoreGivesWayToItsLastGoodCopy) {
    const std::string file = folder + "/town.db", before = stored();
    const std::function<void()> damages[] = {
        [&] { std::filesystem::resize_file(file, 0); },
        [&] { std::filesystem::resize_file(file, 10'000); },
        [&] { std::ofstream(file) << std::string(5000, 'x'); },
        [&] { std::fstream(file).seekp(4096) << std::string(20'000, 'x'); },
        [&] { std::filesystem::remove(file); },
    };
    for (const auto& damage : damages) {
        town.reset();
        damage();
        const std::string damaged = contentOf(file), copy = contentOf(folder + "/town.good.db");
        {
            const FullDisk fullDisk;
            EXPECT_THROW(town.emplace(folder), Refused);
        }
        EXPECT_TRUE(contentOf(file) == damaged && contentOf(folder + "/town.good.db") == copy);
        EXPECT_EQ(town.emplace(folder).mishap(), "restored");
        EXPECT_TRUE(stored() == before);
    }

    town.reset();
    for (const char* name : {"/town.db", "/town.good.db"}) std::filesystem::resize_file(folder + name, 0);
    EXPECT_EQ(town.emplace(folder).mishap(), "lost");
    me = town->addPlayer("Mara");
    EXPECT_EQ(refusal(202), 0);
}

TEST_F(InTown, aStoreOfTheFirstVersionIsBroughtAlong) {
    town->transact([this](Store& store) {  // it only counted what was claimed
        const std::string book = R"({"claimed": [[1, {"count": 2, "day": 1}], [2, {"count": 5, "day": 1}]]})";
        store.database().run("INSERT OR REPLACE INTO doc(kind, id, json) VALUES('tasks', ?, ?)", {me, book});
    });
    const std::string before = stored();
    town.reset();
    for (const char* file : {"/town.db", "/town.good.db"}) {
        Database database(folder + file);
        for (const char* table : {"login", "pass", "reply", "doc", "line", "score", "name", "counter"})
            database.runScript(("ALTER TABLE " + std::string(table) + " DROP COLUMN sum").c_str());
        database.runScript("PRAGMA user_version = 1");
    }
    EXPECT_EQ(town.emplace(folder).mishap(), "");
    EXPECT_TRUE(stored() == before);
    EXPECT_EQ(win(101), 0);
    constexpr int tasks = 256;
    const Json open = ask(tasks, R"({"type": 1})")["list"];
    EXPECT_EQ(open[0]["taskId"], 103);
    EXPECT_EQ(open[1]["taskId"], 206) << "it stands before 205 since";
}

// As a kill leaves the files, with one bit wrong in what was written last: SQLite forgets all that follows it.
TEST_F(InTown, aDamagedLogCostsTheLastMinutesAndWhoeverPlaysIsTold) {
    const auto wins = [this] {
        int64_t won = 0;
        act([&](Turn& turn) { won = turn.me.tally(Deed::stageWon).ever; });
        return won;
    };
    const auto logIn = [this] {
        Accounts accounts(*town);
        return accounts.enter("Pearl", accounts.logIn("Pearl", "secret"));
    };
    const std::string sid = logIn();
    for (int won = 0; won < 12; ++won) {
        ASSERT_EQ(win(101), 0);
        if (won < 9) passHours(1.0 / 60);
    }
    const char* names[] = {"/town.db", "/town.db-wal", "/town.good.db"};
    std::vector<std::string> killed;
    for (const char* name : names) killed.push_back(contentOf(folder + name));
    const auto openAfterKill = [&](size_t damagedByte) {
        town.reset();
        std::filesystem::remove(folder + "/town.mishap");
        for (size_t i = 0; i < std::size(names); ++i) replace(folder + names[i], killed[i]);
        if (damagedByte > 0) std::fstream(folder + names[1]).seekp(damagedByte) << char(killed[1][damagedByte] ^ 4);
        town.emplace(folder);
    };
    openAfterKill(0);
    EXPECT_EQ(std::pair(wins(), town->mishap()), std::pair(int64_t(12), std::string()));
    EXPECT_NO_THROW(Accounts(*town).accountOf("Pearl", sid));

    const size_t size = killed[1].size();
    const struct {
        const char* what;
        size_t byte;
        int64_t winsLeft;
    } damages[] = {{"the log's header", 20, 9},  {"the first page's salt", 32 + 9, 9}, {"its sum", 32 + 20, 9},
                   {"its content", 32 + 500, 9}, {"a page on the way", size / 2, 9},   {"the last page", size - 9, 11}};
    for (const auto& [what, byte, winsLeft] : damages) {
        SCOPED_TRACE(what);
        openAfterKill(byte);
        EXPECT_EQ(town->mishap(), "cut");
        EXPECT_THAT(wins(), testing::AllOf(testing::Ge(winsLeft), testing::Lt(12)));
        EXPECT_THROW(Accounts(*town).accountOf("Pearl", sid), Refused) << "her game still shows what is lost";
        logIn();
    }
    EXPECT_EQ(town.emplace(folder).mishap(), "cut") << "for those who come tomorrow";
    passHours(24 * 8);
    EXPECT_EQ(town.emplace(folder).mishap(), "");
}

// Each document of a player, of her guild and of the whole town, with one bit wrong, cut off or emptied.
TEST_F(InTown, aDamagedDocumentCostsNobodyButItsOwnerAnything) {
    const std::string file = folder + "/town.db", copy = folder + "/town.good.db";
    const auto snapshotOf = [&](const std::string& account) {
        Json data = askAs(account, 202)["data"];
        for (const char* changing : {"systemNotice", "revolvingLantern"}) data.erase(changing);
        return data;
    };
    town.emplace(folder);  // which makes the copy
    const Json before = snapshotOf(me);
    const std::string keptCopy = contentOf(copy);
    ASSERT_EQ(win(101), 0);
    ASSERT_EQ(refusal(240, R"({"type": 3})"), 0);
    const Json mine = snapshotOf(me), others = snapshotOf(other);

    struct Document {
        std::string id, text;
    };
    std::vector<Document> documents;
    town->transact([&](Store& store) {
        for (const auto& row : store.database().run("SELECT kind, id, json FROM doc"))
            if ((row[1].empty() || row[1] == me || row[0] == "guild") &&
                keptCopy.find(row[0] + row[1] + "{") != keptCopy.npos)
                documents.push_back({row[1], row[0] + row[1] + row[2]});
    });
    town.reset();
    const std::string keptFile = contentOf(file);
    const std::function<void(char*, size_t)> damages[] = {
        [](char* text, size_t size) { text[size - 1] ^= 1; },
        [](char* text, size_t size) { std::fill(text + size / 2, text + size, '\0'); },
        [](char* text, size_t size) { std::fill(text, text + size, '\0'); },
    };
    for (const Document& document : documents)
        for (const auto& damage : damages) {
            SCOPED_TRACE(document.text.substr(0, 60));
            const std::string start = document.text.substr(0, 200);  // what is longer goes on elsewhere
            std::string damaged = keptFile;
            size_t found = 0;
            for (size_t at = 0; (at = damaged.find(start, at)) != damaged.npos; ++at, ++found)
                damage(&damaged[at], start.size());
            ASSERT_GT(found, 0u);
            replace(file, damaged);
            replace(copy, keptCopy);
            {
                const FullDisk fullDisk;
                EXPECT_THROW(town.emplace(folder), Refused);
            }
            town.emplace(folder);
            EXPECT_EQ(town->mishap(), "mended");
            EXPECT_EQ(Json::diff(snapshotOf(other), others), Json::array());
            EXPECT_EQ(Json::diff(snapshotOf(me), document.id == me ? before : mine), Json::array());
            town.reset();
        }
}

// The next copy finds it, while the last one is young.
TEST_F(InTown, aPartThatIsDamagedDuringPlayIsMendedThen) {
    const std::string file = folder + "/town.db";
    ASSERT_EQ(win(101), 0);
    town->keepCopy();
    town->transact([](Store& store) { store.database().run("PRAGMA cache_size = 1"); });  // so that it reads the file
    ask(202);
    const size_t mine = contentOf(file).find("progress" + me);
    ASSERT_NE(mine, std::string::npos);
    std::fstream(file).seekp(mine + 60) << '~';
    passHours(0.1);
    ASSERT_EQ(win(102), 0);
    EXPECT_EQ(town->mishap(), "mended");
    act([](Turn& turn) {
        for (const int stage : {101, 102}) EXPECT_EQ(turn.me.stage(stage).totalTimes, 4);
    });
}

TEST_F(InTown, aDamagedLoginLineOrNumberIsTakenFromTheCopy) {
    const std::string file = folder + "/town.db";
    const auto logIn = [&] {
        Accounts accounts(*town);
        return accounts.accountOfPlatformSession(accounts.logIn("Pearl", "secret"));
    };
    const std::string pearl = logIn();
    town->transact([](Store& store) { store.addLine("quay", "Who has seen my lamp?", 9); });
    town.emplace(folder);
    const auto nextObject = [&] {
        int64_t number = 0;
        town->transact([&](Store& store) { number = store.next("object"); });
        return number;
    };
    const int64_t given = nextObject();
    for (const std::string& row : {"Pearl" + pearl, std::string("\"Who has seen my lamp?\""), std::string("object")}) {
        SCOPED_TRACE(row);
        town.reset();
        std::string damaged = contentOf(file);
        for (size_t at = 0; (at = damaged.find(row, at)) != damaged.npos;) damaged[at + 2] ^= 4;
        replace(file, damaged);
        EXPECT_EQ(town.emplace(folder).mishap(), "mended");
        EXPECT_EQ(logIn(), pearl);
        town->transact([](Store& store) { EXPECT_EQ(store.linesAfter("quay", 0, 9).size(), 1u); });
        EXPECT_GT(nextObject(), given);
    }
}

TEST_F(InTown, aNewPlayersNameIsALineOfText) {
    Accounts accounts(*town);
    for (const char* broken : {"Two\nlines", "Zo\xC3"}) EXPECT_ANY_THROW(accounts.logIn(broken, "secret"));
    EXPECT_NO_THROW(accounts.logIn("<b>中文%s", "secret"));
    EXPECT_NO_THROW(accounts.logIn("Господин смотритель маяка на Старой пристани", "secret")) << "44 letters";
}

int refusalOf(Accounts& accounts, const std::string& user, const char* password, bool isAtHome) {
    try {
        accounts.logIn(user, password, isAtHome);
        return 0;
    } catch (const Refused& refused) {
        return refused.error;
    }
}

TEST_F(InTown, namesThatNobodyCanTellApartAreOne) {
    Accounts accounts(*town);
    const auto userOf = [&](const char* typed, const char* password) {
        return accounts.userOfPlatformSession(accounts.logIn(typed, password, true));
    };
    userOf("Zo\u00eb Stra\u00dfe", "secret");
    for (const char* typed : {"zo\u00eb stra\u00dfe", "ZOE\u0308 STRASSE", " Zo\u00eb Stra\u00dfe\u00a0",
                              "Zo\u200b\u00eb\ufeff Stra\u00dfe", "Zo\u2028\u00eb\u2029 Stra\ufff9\ufffb\u00dfe"}) {
        EXPECT_EQ(userOf(typed, "secret"), "Zo\u00eb Stra\u00dfe") << typed;
        EXPECT_ANY_THROW(userOf(typed, "another")) << typed;
    }
    EXPECT_EQ(userOf("Zoe Strasse", "another"), "Zoe Strasse");
    const char* unreadable[] = {"", " ", "\u200b", "\u00a0", "\u3164", "\u2800", "\u2028"};
    for (const char* typed : unreadable) EXPECT_EQ(refusalOf(accounts, typed, "secret", true), Refused::noName);
}

TEST_F(InTown, strangersDoNotFillTheStoreWithPlayers) {
    Accounts accounts(*town);
    int joined = 0;
    while (joined < 30 && refusalOf(accounts, "Crab " + std::to_string(joined), "x", false) == 0) ++joined;
    EXPECT_LT(joined, 30);
    EXPECT_EQ(refusalOf(accounts, "Pearl", "secret", true), 0);
    for (const char* known : {"Crab 0", "Pearl"})
        EXPECT_EQ(refusalOf(accounts, known, "guessed", false), Refused::wrongPassword);
}

TEST_F(InTown, wrongGuessesMakeStrangersWaitAndNobodyAtHome) {
    Accounts accounts(*town);
    accounts.logIn("Pearl", "secret");
    const auto refusalOf = [&](const char* password, bool isAtHome) {
        return server::refusalOf(accounts, "Pearl", password, isAtHome);
    };
    for (int guess = 0; guess < 5; ++guess) EXPECT_EQ(refusalOf("guessed", false), Refused::wrongPassword);
    for (const double seconds : {1, 2, 4, 8}) {
        EXPECT_EQ(refusalOf("secret", false), Refused::guessedTooOften);
        EXPECT_EQ(refusalOf("secret", true), 0);
        passHours(seconds / secondsAnHour);
        EXPECT_EQ(refusalOf("guessed", false), Refused::wrongPassword);
    }
    passHours(16.0 / secondsAnHour);
    EXPECT_EQ(refusalOf("secret", false), 0);
    EXPECT_EQ(refusalOf("guessed", false), Refused::wrongPassword);
    EXPECT_EQ(refusalOf("secret", false), 0);
}

TEST_F(InTown, sixtyTownsfolkHaveNamesOfTheirOwnAndTeamsToMatch) {
    std::set<std::string> names;
    act([&](Turn& turn) {
        for (const std::string& id : turn.townsfolk()) names.insert(turn.player(id).account.name);
        Player &lowest = turn.player(turn.townsfolk().front()), &highest = turn.player(turn.townsfolk().back());
        EXPECT_EQ(lowest.account.level, 2);
        EXPECT_EQ(highest.account.level, 36);
        EXPECT_GT(highest.teamPower(), 5 * lowest.teamPower());
    });
    EXPECT_EQ(names.size(), 60u);
    me = town->addPlayer(*names.begin());
    EXPECT_EQ(ask(202)["data"]["account"]["name"], *names.begin() + " 2");
}

TEST_F(InTown, aBoardRanksByScoreThenByTimeAndAChannelKeepsItsNewestLines) {
    town->transact([](Store& store) {
        for (const auto& [who, score] : {std::pair{"b", 5}, {"c", 9}, {"a", 5}, {"b", 5}, {"d", 1}})
            store.setScore("tower", who, score);
        const auto named = [](const char* who) { return testing::Field(&Store::Place::who, who); };
        EXPECT_THAT(store.places("tower", 2, 2), ElementsAre(named("b"), named("a")));
        EXPECT_EQ(store.placeOf("tower", "a")->rank, 3);
        EXPECT_FALSE(store.placeOf("pier", "a"));

        for (int line = 1; line <= 5; ++line) store.addLine("chat", line, 3);
        const auto numbered = [](int number) { return testing::Field(&Store::Line::number, number); };
        EXPECT_THAT(store.linesAfter("chat", 0, 9), ElementsAre(numbered(3), numbered(4), numbered(5)));
        EXPECT_THAT(store.linesAfter("chat", 3, 1), ElementsAre(numbered(5)));
    });
}

}  // namespace
}  // namespace server
