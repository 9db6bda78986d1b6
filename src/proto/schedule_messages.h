// Activities that last for a time: how they stand, their rewards, and the ranking of each.
#pragma once
#include "account/schedules/LimitActivityScheduleStatus.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessageLimitActivityGetInfo : Message<MessageLimitActivityGetInfo, 311> {
    using Schedule = LimitActivityScheduleStatus;

    std::vector<Schedule> openList;
    std::vector<Schedule> limitList;
    std::vector<uint32_t> deleteList;  // ids of those that are no longer shown

    // Both lists go through readSchedule(), which marks a schedule with the list it came from.
    // totalScore is read for the openList alone, into the schedule just pushed.
    void read(In in) {
        for (const In schedule : in.items("openList")) {
            openList.push_back(readSchedule(schedule, Schedule::openServer));
            openList.back().totalScore = schedule.at("totalScore").num<uint32_t>();
        }
        for (const In schedule : in.items("limitList")) limitList.push_back(readSchedule(schedule, Schedule::dated));
        for (const In id : in.items("deleteList")) deleteList.push_back(id.num<uint32_t>());
    }

 private:
    static Schedule readSchedule(In in, uint8_t kind) {
        Schedule schedule{.kind = kind};
        in.REQUIRED(schedule.scheduleId, schedule.status);
        schedule.score = in.at("score").num<uint32_t>();
        schedule.currentRank = in.at("currentRank").num<uint32_t>();
        for (const In content : in.items("contentList")) {  // of an id listed twice the first counts stay
            // The id is the key of the map and not part of Content, so it is read apart from the
            // counts. If id 7 comes with times 1 and later again with times 2, the entry keeps 1.
            uint32_t id = 0;
            Schedule::Content counts;
            content.required("contentId", id);
            content.REQUIRED(counts.maxTimes, counts.times);
            schedule.contents.try_emplace(id, counts);
        }
        return schedule;
    }
};

// Collects what one content row gives.
struct MessageLimitActivityGetReward : Message<MessageLimitActivityGetReward, 312> {
    uint32_t scheduleId = 0;
    uint32_t actId = 0;
    uint32_t contentId = 0;
    RewardData reward;

    // The three ids go out with the request; read() leaves them alone and fills just the reward.
    void write(Body& body) const { body.FIELDS(scheduleId, actId, contentId); }
    void read(In in) {
        readRewardList(in.at("itemList"), reward);
        readFinanceList(in.at("currencyList"), reward);
    }
};

// The part that the two ranking messages share. It is no message itself: each of them inherits it
// beside its Message base and calls readRanking() from its own read(). scheduleId serves both
// ways, sent by write() and taken from the reply if told.
struct ScheduleRanking {
    uint32_t scheduleId = 0;
    std::vector<LimitActivityRankInfo> rankList;
    uint32_t myRank = 0;  // 0: none
    int64_t myScore = 0;
    bool canReceived = false;  // the reward of one's place waits
    int64_t updateTime = 0;    // seconds

    void readRanking(In in) {
        in.OPTIONAL(scheduleId);
        // Lines are appended in the order of the reply and the list isn't cleared, so reading
        // twice into one object would double it.
        for (const In line : in.items("list")) rankList.push_back(getLimitActivityRankInfo(line));
        // The list has to be read before this test. One's own place counts only on a board that
        // has lines: with an empty "list" and an "info" of rank 5, myRank stays 0 and canReceived
        // false.
        if (const In own = in.at("info"); own && !rankList.empty()) {
            own.optional("rank", myRank);
            own.optional("score", myScore);
            own.flagOrFalse("canReceived", canReceived);
        }
        in.optional<int64_t>("updateTime", updateTime);
    }
};

struct MessageLimitActivityGetRank : Message<MessageLimitActivityGetRank, 313>, ScheduleRanking {
    void write(Body& body) const { body.FIELDS(scheduleId); }
    void read(In in) { readRanking(in); }
};

// Same body and same reading as MessageLimitActivityGetRank; the op and the type differ, so that
// each can have a handler of its own.
struct MessageGetCrossServersRank : Message<MessageGetCrossServersRank, 2048>, ScheduleRanking {
    void write(Body& body) const { body.FIELDS(scheduleId); }
    void read(In in) { readRanking(in); }
};

// What one's place in it has won.
struct ScheduleRankReward {
    uint32_t scheduleId = 0;
    RewardData reward;

    // The two list readers clear only their own part of the reward, so superMoney, read before
    // them, is kept, and their order among themselves doesn't matter.
    void readReward(In in) {
        in.OPTIONAL(scheduleId);
        in.optional<int64_t>("superMoney", reward.superMoney);
        readFinanceList(in.at("finance"), reward);
        readRewardList(in.at("itemList"), reward);
    }
};

struct MessageLimitActivityGetRankReward : Message<MessageLimitActivityGetRankReward, 314>, ScheduleRankReward {
    void write(Body& body) const { body.FIELDS(scheduleId); }
    void read(In in) { readReward(in); }
};

// Differs from MessageLimitActivityGetRankReward in its op alone. A change to readReward()
// therefore reaches both.
struct MessageGetCrossServersRankReward : Message<MessageGetCrossServersRankReward, 326>, ScheduleRankReward {
    void write(Body& body) const { body.FIELDS(scheduleId); }
    void read(In in) { readReward(in); }
};

}  // namespace qd
