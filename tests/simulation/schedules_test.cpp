// Rankings and activities that last for a time, as the account keeps them.
#include "Arena.h"
#include "Classes/Template/LimitActivityTemplate.h"
#include "account/rankings/AccountRankings.h"
#include "account/schedules/AccountSchedules.h"
#include "core/clock.h"
#include "proto/ranking_messages.h"
#include "proto/schedule_messages.h"

using namespace qd;
using testing::ElementsAre;

namespace {

// Gives each test an account and four schedules spread over three activities, and records the
// events that a reply sets off. Replies go through the JSON parser and then the account's own
// handler, so both are tested together.
struct Town : Arena {
    Ref<GameAccount> account = GameAccount::create(GameObject::buildGameObjectId(ObjectKind::Account, 1, 1), "", "",
                                                   &record<AccountTemplate>(1));

    Town() {
        SetLoggingLevel(-1);  // one reply here is nonsense
        // Hiding activity 3 also hides schedule 14, the one schedule that belongs to it.
        for (const unsigned id : {1, 2, 3}) record<LimitActivityTemplate>(id).isHidden = id == 3;
        // Each row is schedule id, index, activity. The first names std::tuple so that the element
        // type can be deduced; the others are plain braces.
        for (const auto& [id, index, activity] : {std::tuple(11, 5, 1), {12, 9, 1}, {13, 2, 2}, {14, 1, 3}}) {
            auto& schedule = record<OpenServerScheduleTemplate>(id);
            schedule.index = index;
            schedule.actId = activity;
            schedule.startDay = 3;
            schedule.duration = 2;
        }
        hear({"LimitActivityChanged", "OpenServerActivityChanged", "OpenServerActivityColsed", "LimitActivityColsed",
              "OpenServerActivityOpen", "LimitActivityOpen"});
    }
    // The template managers are singletons and outlive the fixture, so an id added in the
    // constructor has to be removed here too.
    ~Town() override {
        for (const int id : {11, 12, 13, 14})
            TemplateManager<OpenServerScheduleTemplate>::getInstance()->removeTemplate(id);
        for (const int id : {1, 2, 3}) TemplateManager<LimitActivityTemplate>::getInstance()->removeTemplate(id);
    }

    std::vector<std::string> tell(const char* reply) {
        // Only the events are cleared. The account keeps its schedules, so a later reply in the
        // same test builds on the earlier ones.
        heard.clear();
        account->schedules().handle_getLimitActivityInfo(*MessageLimitActivityGetInfo::createFormJson(reply));
        return heard;
    }
    std::vector<uint32_t> shown() {
        std::vector<uint32_t> ids;
        for (const auto& schedule : account->schedules().getShowOpenServer()) ids.push_back(schedule.scheduleId);
        return ids;
    }
};

}  // namespace

TEST_F(Town, ActivitiesOpenChangeAndCloseAsTheServerTells) {
    // Four schedules opened by one reply raise a single event.
    EXPECT_THAT(tell(R"({"openList": [{"scheduleId": 11, "status": 1}, {"scheduleId": 12, "status": 0, "contentList":
                         [{"contentId": 1, "maxTimes": 1, "times": 0}, {"contentId": 1, "maxTimes": 0, "times": 0}]},
                         {"scheduleId": 13, "status": 0}, {"scheduleId": 14, "status": 0}]})"),
                ElementsAre("OpenServerActivityOpen"));
    // Status 0 is running. 13 with index 2 precedes 12 with index 9, and 11 comes last despite its
    // index 5 because its status is 1.
    EXPECT_THAT(shown(), ElementsAre(13, 12, 11)) << "running ones first, by their index, and none that is hidden";
    // The reward is step 1 of schedule 12, taken 0 times out of 1.
    EXPECT_TRUE(account->schedules().canGetOpenServerReward());

    // 12 is already known, so this counts as a change and not as an opening. Step 2 would have a
    // reward left, but the first reply never named it.
    EXPECT_THAT(tell(R"({"openList": [{"scheduleId": 12, "status": 2, "contentList":
                         [{"contentId": 1, "maxTimes": 1, "times": 1}, {"contentId": 2, "maxTimes": 1, "times": 0}]}]})"),
                ElementsAre("OpenServerActivityChanged"));
    const auto* over = account->schedules().getScheduleStatusById(12);
    EXPECT_TRUE(over->isFinish(1));
    EXPECT_FALSE(over->canReward(2)) << "a step that it didn't have isn't added";
    EXPECT_EQ(over->getShowTime(), -1);

    // Deletions are handled before openings: 13 is closed and then opened anew, so it survives the
    // reply. The unknown 99 raises nothing.
    EXPECT_THAT(tell(R"({"openList": [{"scheduleId": 13, "status": 0}], "deleteList": [13, 99]})"),
                ElementsAre("OpenServerActivityColsed", "OpenServerActivityOpen"));
    // Lists of the wrong type are passed over without an event.
    EXPECT_THAT(tell(R"({"openList": 7, "deleteList": {}})"), ElementsAre());
}

TEST_F(Town, AnActivityCountsItsDaysFromTheServersFirst) {
    constexpr int64_t day = 86'400'000;
    setOpenServerTime(100 * day);
    SetServerTime(101 * day);
    tell(R"({"openList": [{"scheduleId": 11, "status": 1}, {"scheduleId": 12, "status": 0}]})");
    // The start is day 100 + 3 = 103. Status 1 counts down to it, 103 - 101 = 2; status 0 counts
    // to the end, 103 + 2 - 101 = 4.
    EXPECT_EQ(account->schedules().getScheduleStatusById(11)->getShowTime(), 2 * day);
    EXPECT_EQ(account->schedules().getScheduleStatusById(12)->getShowTime(), 4 * day);
}

TEST_F(Town, ARankingReplacesTheOneBefore) {
    const auto tellRanking = [this](const char* reply) {
        account->rankings().handle_rank(*MessageTeamPowerRank::createFormJson(reply));
        std::vector<uint32_t> ranks;
        for (const auto& row : account->rankings().getRankBoard().getRankList()) ranks.push_back(row->rank);
        return ranks;
    };
    // This must stay a reference: it is taken before the first reply and has to show what each
    // later one does to the board.
    const auto& own = account->rankings().getRankBoard().getMyRank();
    EXPECT_THAT(tellRanking(R"({"rank": [{"rank": 3, "name": "c", "level": 1, "iconId": 1, "value": 1},
                                         {"rank": 1, "name": "a", "level": 1, "iconId": 1, "value": 9, "change": 5},
                                         {"rank": 2, "name": "b", "level": 1, "iconId": 1, "value": 4}],
                                "self": {"rank": 7, "name": "me", "level": 1, "iconId": 1, "value": 0, "change": -3}})"),
                ElementsAre(1, 2, 3));
    // The row with rank 1 was sent with change 5, yet listed rows stay at 0; only the player's own
    // row takes its change.
    EXPECT_EQ(account->rankings().getRankBoard().getRankList()[0]->change, 0);
    EXPECT_EQ(own->change, -3);
    // An empty list clears the board, and a self with nothing but a rank leaves no own row, not
    // even the earlier one.
    EXPECT_THAT(tellRanking(R"({"rank": [], "self": {"rank": 7}})"), ElementsAre());
    EXPECT_FALSE(own);
}
