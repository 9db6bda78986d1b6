#pragma once

#include <cstdint>
#include <unordered_map>

#include "Classes/Template/LimitActivityTemplate.h"

namespace qd {

// What an activity may double.
enum class DoubleRewardType { ordinaryStage = 1, eliteStage, adventure };

// One run of an activity that lasts for a time, as the server last told it.
struct LimitActivityScheduleStatus {
    enum Kind : uint8_t { openServer = 1, dated = 2 };  // counted from the server's first day, or between two dates
    enum Status { running, announced, over };           // an unknown one counts as over

    struct Content {
        uint32_t maxTimes = 0;  // how often its reward has been earned
        uint32_t times = 0;     // and how often it was collected
    };

    uint8_t kind = 0;
    uint32_t scheduleId = 0;
    int status = running;
    uint32_t score = 0;
    uint32_t totalScore = 0;  // of all players together
    uint32_t currentRank = 0;
    std::unordered_map<uint32_t, Content> contents;

    // Null when the tables lack it, or for the other kind.
    const OpenServerScheduleTemplate* getOpenServerScheduleTmpl() const;
    const LimitActivityScheduleTemplate* getLimitActivityScheduleTmpl() const;
    const LimitActivityTemplate* getActTmpl() const;
    uint32_t getIndex() const;

    int64_t getShowTime() const;  // milliseconds until it ends or, announced, begins; else -1

    bool canReward() const;  // anything
    bool canReward(uint32_t contentId) const;
    bool isFinish(uint32_t contentId) const;

    bool operator<(const LimitActivityScheduleStatus& other) const;  // the order on the screen
};

}  // namespace qd
