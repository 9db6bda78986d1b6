/*
 * Answers questions about one run of an activity from its kind, status and reward counts. The kind
 * decides which schedule table is read, and the other getter then gives null; getActTmpl, getIndex
 * and getShowTime build on this by trying one table after the other.
 */
#include "account/schedules/LimitActivityScheduleStatus.h"

#include <algorithm>
#include <tuple>

#include "core/clock.h"

namespace qd {

constexpr int64_t msADay = 86'400'000;

const OpenServerScheduleTemplate* LimitActivityScheduleStatus::getOpenServerScheduleTmpl() const {
    return kind == openServer ? getTemplate<OpenServerScheduleTemplate>(scheduleId) : nullptr;
}

const LimitActivityScheduleTemplate* LimitActivityScheduleStatus::getLimitActivityScheduleTmpl() const {
    return kind == dated ? getTemplate<LimitActivityScheduleTemplate>(scheduleId) : nullptr;
}

const LimitActivityTemplate* LimitActivityScheduleStatus::getActTmpl() const {
    if (const auto* schedule = getOpenServerScheduleTmpl()) return getTemplate<LimitActivityTemplate>(schedule->actId);
    const auto* schedule = getLimitActivityScheduleTmpl();
    return schedule ? getTemplate<LimitActivityTemplate>(schedule->actId) : nullptr;
}

uint32_t LimitActivityScheduleStatus::getIndex() const {
    if (const auto* schedule = getOpenServerScheduleTmpl()) return schedule->index;
    const auto* schedule = getLimitActivityScheduleTmpl();
    return schedule ? schedule->index : 0;
}

int64_t LimitActivityScheduleStatus::getShowTime() const {
    if (status != running && status != announced) return -1;
    if (const auto* schedule = getOpenServerScheduleTmpl()) {
        // A running activity counts to its end, an announced one to its start. With startDay 3 and
        // duration 2, a running one ends five days after the opening time.
        const int64_t day = int64_t{schedule->startDay} + (status == running ? schedule->duration : 0);
        return day * msADay + getOpenServerTime() - GetCurrentServerTime();
    }
    const auto* schedule = getLimitActivityScheduleTmpl();
    if (!schedule) return -1;
    // Widened before the multiplication, since present-day seconds times 1000 don't fit into 32
    // bits.
    return int64_t{strToTime(status == running ? schedule->endTime : schedule->startTime)} * 1000 -
           GetCurrentServerTime();
}

// Something is left to collect when fewer rewards were taken than earned, as with 1 of 3. Any
// status above announced rules it out.
bool LimitActivityScheduleStatus::canReward() const {
    return status <= announced &&
           std::ranges::any_of(contents, [](const auto& entry) { return entry.second.times < entry.second.maxTimes; });
}

bool LimitActivityScheduleStatus::canReward(uint32_t contentId) const {
    const auto content = contents.find(contentId);
    return content != contents.end() && content->second.times < content->second.maxTimes;
}

bool LimitActivityScheduleStatus::isFinish(uint32_t contentId) const {
    const auto content = contents.find(contentId);
    // Without the check for zero, a content with nothing earned yet, 0 of 0, would count as
    // finished.
    return content != contents.end() && content->second.maxTimes != 0 &&
           content->second.times == content->second.maxTimes;
}

bool LimitActivityScheduleStatus::operator<(const LimitActivityScheduleStatus& other) const {
    // Status decides first, then index, and the id breaks ties: (0, 5, 12) comes before (1, 2, 7).
    return std::tuple(status, getIndex(), scheduleId) < std::tuple(other.status, other.getIndex(), other.scheduleId);
}

}  // namespace qd
