// What the page about patrons promises, taken at its word: each line is made to happen at its VIP level.
#include <regex>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "InTown.h"

namespace server {
namespace {

struct Patrons : InTown {
    using Numbers = std::vector<int>;

    void becomePatron(int level) {
        me = town->addPlayer("Patron " + std::to_string(level));
        act([level](Turn& turn) {
            turn.me.account.vipLevel = level;
            for (const char* money : {"superMoney", "gold", "energy"}) turn.me.earn(money, 100'000);
        });
    }

    // How often it is granted, and that it ends because that is enough.
    int timesADay(int op, const std::string& keys, const std::function<void()>& before = [] {}) {
        int times = 0, refused = 0;
        while (before(), refused = refusal(op, keys), refused == 0 && times < 100) ++times;
        EXPECT_EQ(refused, Refused::enoughForToday) << op;
        return times;
    }
    int purchasesADay(const char* currency) {
        return timesADay(240, Json{{"type", qd::getMoneyTmplByTypeName(currency)->tmplId}}.dump());
    }

    void expectGift(int passes) {
        const int before = count(5020);
        EXPECT_EQ(refusal(257, R"({"taskLineId": 15})"), 0);
        EXPECT_EQ(count(5020), before + passes);
    }
    void expectMoreGold() {
        constexpr int forAnybody = 5000;
        const Json first = ask(240, R"({"type": 1})")["buyList"][0];
        EXPECT_GT(first["addMoney"].get<int>() / first["ratio"].get<int>(), forAnybody);
        passHours(24);
    }
    int midnightPurchases() {
        return timesADay(248, R"({"stageId": 1103})",
                         [this] { act([](Turn& turn) { turn.me.stage(1103).todayTimes.set(3); }); });
    }
    int climbs() {
        return 1 + timesADay(263, "{}", [this] {
                   ask(259, R"({"avatarId": "$hero", "hp": 10000})");
                   ask(260, R"({"avatarId": "$hero", "hp": 0, "reviveCount": 0, "isWin": false})");
               });
    }
    int goldenOfferings() {
        const Json theirs = ask(2005, R"({"guildList": ["Wick Trimmers"], "guildIdList": []})")["list"];
        EXPECT_EQ(refusal(2010, Json{{"guildId", theirs[0]["gId"]}}.dump()), 0);
        const Json members = ask(2008)["list"];
        const auto leader =
            std::ranges::find(members, 1, [](const Json& mate) { return mate["authority"].get<int>(); });
        return timesADay(2018, Json{{"type", 3}, {"destId", (*leader)["accountId"]}}.dump());
    }
    void expectDoublePay() {
        for (int day = 1; day <= 3; ++day, passHours(24)) ask(275);
        const int logs = count(5002);
        ask(275);
        EXPECT_EQ(count(5002), logs + 2);
    }
};

TEST_F(Patrons, getWhatTheirPagePromises) {
    const std::pair<const char*, std::function<void(const Numbers&)>> promises[] = {
        {"Daily gift: (\\d+) patrol passes", [this](auto& number) { expectGift(number[0]); }},
        {"Daily gift: (\\d+) passes, many patrols at once",
         [this](auto& number) {
             expectGift(number[0]);
             EXPECT_EQ(refusal(255, R"({"stageId": 101, "type": 2, "isCost": true})"), 0);
         }},
        {"Change gems into more gold (\\d+) times a day",
         [this](auto& number) {
             expectMoreGold();
             EXPECT_EQ(purchasesADay("gold"), number[0]);
         }},
        {"Buy energy (\\d+) times and vigour (\\d+) times a day",
         [this](auto& number) {
             EXPECT_EQ(purchasesADay("energy"), number[0]);
             EXPECT_EQ(purchasesADay("vigour"), number[1]);
         }},
        {"Climb the tower (\\d+) times a day", [this](auto& number) { EXPECT_EQ(climbs(), number[0]); }},
        {"Buy each midnight stage anew once a day", [this](auto&) { EXPECT_EQ(midnightPurchases(), 1); }},
        {"Buy each midnight stage anew (\\d+) times a day",
         [this](auto& number) { EXPECT_EQ(midnightPurchases(), number[0]); }},
        {"(\\d+) offerings a day in the guild, also golden ones",
         [this](auto& number) { EXPECT_EQ(goldenOfferings(), number[0]); }},
        {"Join the growth fund.*", [this](auto&) { EXPECT_EQ(refusal(330, R"({"investTmplId": 1})"), 0); }},
        {".* and buy Admiral's boxes",
         [this](auto&) {
             EXPECT_EQ(refusal(329, R"({"goodsId": 1014, "goodsNum": 1, "shelfType": 0, "shelfId": 3})"), 0);
         }},
        {"Double pay on marked days of the watch book", [this](auto&) { expectDoublePay(); }},
    };
    const std::string tick = "<image>ui/pay/tick.png</image> ";
    for (const auto& [level, patron] : *qd::TemplateManager<qd::VipTemplate>::getInstance()) {
        if (level == 0) continue;  // the page begins with the first patrons
        becomePatron(int(level));
        for (const std::string& line : patron->privilegeDescList) {
            SCOPED_TRACE("VIP" + std::to_string(level) + ": " + line);
            bool isKept = false;
            for (const auto& [words, keep] : promises) {
                std::smatch found;
                if (!std::regex_match(line, found, std::regex(tick + words))) continue;
                Numbers numbers;
                for (size_t i = 1; i < found.size(); ++i) numbers.push_back(std::stoi(found[i]));
                keep(numbers);
                isKept = true;
            }
            EXPECT_TRUE(isKept) << "nobody knows how";
        }
    }
}

}  // namespace
}  // namespace server
