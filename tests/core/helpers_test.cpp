/*
 * Checks small helpers for times, random numbers, geometry and texts, mostly at their edges, where
 * a limit counts as inside or outside. Most clock tests put a ManualClock in place of the real one
 * and move it by hand. That clock lives on the stack, so each of them sets the clock back to null
 * before it returns. Server time, battle time and the random generator are shared state, so tests
 * set them or measure from a starting value.
 */
#include <gmock/gmock.h>

#include <set>

#include "base/clock.h"
#include "core/clock.h"
#include "core/geometry.h"
#include "core/random.h"
#include "core/text.h"

namespace qd {
namespace {

TEST(Clock, DailyReset) {
    struct Case {
        const char* stored;
        const char* now;
        bool expired;
    };
    // A stored time expires at the first 05:00 after it. One stored at 04:00 therefore ends an
    // hour later on the same day, and one stored at 06:00 lasts until 05:00 the next day. The turn
    // of a month or year makes no difference.
    const Case cases[] = {
        {"2026-03-01 04:00:00", "2026-03-01 04:30:00", false}, {"2026-03-01 04:00:00", "2026-03-01 06:00:00", true},
        {"2026-03-01 04:00:00", "2026-03-02 04:59:00", true},  {"2026-03-01 06:00:00", "2026-03-01 23:00:00", false},
        {"2026-03-01 06:00:00", "2026-03-02 04:59:00", false}, {"2026-03-01 06:00:00", "2026-03-02 05:00:00", true},
        {"2026-03-01 06:00:00", "2026-03-03 00:00:00", true},  {"2026-03-01 06:00:00", "2026-04-01 00:00:00", true},
        {"2026-03-31 06:00:00", "2026-04-01 00:00:00", false}, {"2025-12-31 06:00:00", "2026-01-01 05:00:00", true},
    };
    for (const auto& c : cases) {
        // strToTime gives seconds, while the server time is set in milliseconds.
        SetServerTime(strToTime(c.now) * int64_t{1000});
        EXPECT_EQ(checkExpireTime(strToTime(c.stored), 5), c.expired) << c.stored << " to " << c.now;
    }
}

TEST(Clock, ServerTimes) {
    base::ManualClock clock(5000);
    base::Clock::set(&clock);
    setDeltaServerTime(100);
    clock.advance(2);
    EXPECT_EQ(GetCurrentTime(), 7000);
    // The delta is given in seconds and the time read in milliseconds: 100 s plus the 2 s that
    // have passed since it was set.
    EXPECT_EQ(getServerTime(), 102000);
    base::Clock::set(nullptr);

    SetServerTime(10);
    // This server time doesn't run on with the clock. It stands still until it is set, added to or
    // caught up.
    EXPECT_EQ(AddServerTime(5), 15);
    EXPECT_EQ(GetCurrentServerTime(), 15);
}

TEST(Clock, TheServersGoesOnByWhatTheComputerHasSlept) {
    base::ManualClock clock(5000);
    base::Clock::set(&clock);
    SetServerTime(1'000'000);
    clock.advance(3);
    EXPECT_EQ(catchUpServerTime(), 0) << "a hitch";
    EXPECT_EQ(GetCurrentServerTime(), 1'000'000);
    clock.advance(3600);
    // The 3 s passed over as a hitch are not lost: the gap counts from when the time was set, so
    // it is 3 + 3600 s. The time then moves by that amount, and asking again finds nothing to
    // catch up.
    EXPECT_EQ(catchUpServerTime(), 3'603'000);
    EXPECT_EQ(GetCurrentServerTime(), 4'603'000);
    EXPECT_EQ(catchUpServerTime(), 0);
    base::Clock::set(nullptr);
}

TEST(Clock, DaysTurnAtTheTownsHour) {
    // Days begin at 05:00, so 04:59:59 still belongs to the day before.
    const auto day = [](const char* time) { return dayNumber(strToTime(time), 5); };
    EXPECT_EQ(day("2026-03-01 05:00:00"), day("2026-03-02 04:59:59"));
    EXPECT_EQ(day("2026-03-01 05:00:00") + 1, day("2026-03-02 05:00:00"));
}

TEST(Clock, ABattlesTimeStandsStillInEachOfItsPauses) {
    base::ManualClock clock(5000);
    base::Clock::set(&clock);
    // Battle time is shared and need not start at 0, so only differences from here are compared.
    const int64_t start = GetBattleTime();
    for (const int fought : {2, 4, 6}) {
        clock.advance(2);
        HoldBattleTime(true);
        clock.advance(30);
        // Holding what is already held must change nothing. If it began the pause anew, the 30 s
        // before it would count as fought.
        HoldBattleTime(true);
        EXPECT_EQ(GetBattleTime() - start, fought * 1000);
        HoldBattleTime(false);
        // Letting go must not make the time jump either. Three rounds show that the pauses add up:
        // after the last one 96 s have passed on the clock, but only 6 s of battle.
        EXPECT_EQ(GetBattleTime() - start, fought * 1000);
    }
    base::Clock::set(nullptr);
}

TEST(Clock, Texts) {
    EXPECT_EQ(getTimeString(strToTime("2026-01-05 07:08:09"), "%Y/%m/%d %H:%M:%S"), "2026/01/05 07:08:09");
    EXPECT_EQ(TimeFormatToSecond("01:02:03"), 3723);
    // Fields are read from the left, so a lone number means hours.
    EXPECT_EQ(TimeFormatToSecond("1"), 3600);
    EXPECT_EQ(TimeFormatToSecond(""), 0);
}

TEST(Random, Ranges) {
    base::Random::get().seed(3);
    std::set<int> seen;
    // Both ends can be drawn. With 200 draws, missing one of six numbers is next to impossible,
    // and the seed makes the outcome the same each time.
    for (int i = 0; i < 200; ++i) seen.insert(random_between(1, 6));
    EXPECT_THAT(seen, testing::ElementsAre(1, 2, 3, 4, 5, 6));
    EXPECT_EQ(random_between(3, 3), 3);
    EXPECT_FALSE(dice(0));
    EXPECT_TRUE(dice(1));
    EXPECT_FALSE(dice(-0.5));
    // Four different numbers can't come from three, so the result is empty rather than short. When
    // it succeeds, the map holds each number under itself.
    EXPECT_TRUE(RandomIntNWithoutRepeat(1, 3, 4).empty());
    EXPECT_EQ(RandomIntNWithoutRepeat(1, 3, 3), (std::unordered_map<int, int>{{1, 1}, {2, 2}, {3, 3}}));
    EXPECT_THAT(RandomIntN(4, 4, 3), testing::ElementsAre(4, 4, 4));
}

TEST(Geometry, SegmentsOverlap) {
    struct Case {
        float a1, a2, b1, b2;
        bool overlap;
        float from, to;
    };
    // Touching in one point counts as an overlap of no length, and the ends of a segment may come
    // in either order.
    for (const auto& c : {Case{0, 2, 2, 5, true, 2, 2}, Case{0, 2, 2.5f, 5, false, -1, -1},
                          Case{5, 0, 1, 2, true, 1, 2}, Case{1, 2, 5, 0, true, 1, 2}, Case{1, 4, 3, 9, true, 3, 4}}) {
        // Without an overlap the results are left alone, which the -1 shows.
        float from = -1, to = -1;
        EXPECT_EQ(isOneDimensionSegmentOverlap(c.a1, c.a2, c.b1, c.b2, &from, &to), c.overlap);
        EXPECT_EQ(from, c.from);
        EXPECT_EQ(to, c.to);
    }
}

TEST(Geometry, Near) {
    EXPECT_FALSE(checkPoint(Point2D{0, 0}, Point2D{3, 4}, 5)) << "exactly the distance apart";
    // One near point in the list is enough: (9, 9) is too far away, (3, 4) is not.
    EXPECT_TRUE(checkPoint(Point2D{0, 0}, {{9, 9}, {3, 4}}, 5.01f));
    EXPECT_TRUE(checkPoint(GamePosition{0, 100, 0}, GamePosition{3, 0, 4}, 5.01f)) << "height doesn't count";
}

TEST(Geometry, BandAroundALine) {
    struct Case {
        Point2D a, b, point;
        bool inside;
    };
    // A width of 2 reaches 1 to either side, edge included for the level line, and the band ends
    // with the line. On the slanted line the distance is taken along y: at x = 5 the line is at 5,
    // so 5.9 is inside and 6.1 is not, although its shortest distance is only about 0.78.
    for (const auto& c : {
             Case{{0, 0}, {10, 0}, {5, 1}, true},
             Case{{0, 0}, {10, 0}, {5, 1.5f}, false},
             Case{{0, 0}, {10, 0}, {11, 0}, false},
             Case{{0, 0}, {10, 0}, {0, -1}, true},
             Case{{10, 10}, {0, 0}, {5, 5.9f}, true},
             Case{{10, 10}, {0, 0}, {5, 6.1f}, false},
             Case{{0, 5}, {0, 0}, {99, 5.9f}, true},
             Case{{0, 5}, {0, 0}, {0, 6}, false},
             Case{{1, 1}, {1, 1}, {1, 1.9f}, true},
             Case{{1, 1}, {1, 1}, {1, 2}, false},
         }) {
        EXPECT_EQ(checkPointInFourSides(c.a, c.b, c.point, 2), c.inside) << c.point.x << " " << c.point.y;
        // The plane's y becomes z on the ground, so the same cases must come out alike whatever
        // the height.
        const auto ground = [](const Point2D& p) { return GamePosition{p.x, 50, p.y}; };
        EXPECT_EQ(checkPointInFourSides(ground(c.a), ground(c.b), ground(c.point), 2), c.inside);
    }
}

TEST(Text, Helpers) {
    std::vector<std::string> pieces;
    split("a-b--c", "-", pieces);
    // split adds to the list without clearing it, and an empty text adds one empty piece, the last
    // one below. Two separators in a row give an empty piece too.
    split("", "-", pieces);
    EXPECT_THAT(pieces, testing::ElementsAre("a", "b", "", "c", ""));
    for (const auto& [text, trimmed] : {std::pair{"  a b\t ", "a b\t"}, {"   ", ""}, {"", ""}}) {
        std::string copy = text;
        // Only spaces at the ends go, so the tab stays once the space behind it is gone.
        EXPECT_EQ(trim(copy), trimmed);
    }
    EXPECT_EQ(transformColorForInt("#FF8000"), 0xFF8000);
}

}  // namespace
}  // namespace qd
