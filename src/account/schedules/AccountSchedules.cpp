/*
 * Keeps two lists of timed activities, those counted from the server's opening and the dated ones,
 * in step with the server. An information reply first removes entries, then merges the told ones
 * and announces what happened to each list; the getters sort or search the same lists for the
 * screen. Reward replies all pass through take, which books the reward before the event of the
 * particular reply follows.
 */
#include "account/schedules/AccountSchedules.h"

#include <algorithm>

#include "account/GameAccount.h"
#include "account/events.h"
#include "account/schedules/events.h"
#include "proto/replies.h"
#include "proto/schedule_messages.h"
#include "world/GameWorld.h"

namespace qd {
namespace {

using Schedule = LimitActivityScheduleStatus;
using Schedules = AccountSchedules::Schedules;

struct News {
    bool opened = false;
    bool changed = false;
    bool closed = false;
};

// Sorts the member list in place and returns that very list, so the show getters can't be const
// and a caller's reference sees later changes.
const Schedules& sorted(Schedules& list) {
    std::ranges::sort(list, [](const Schedule& a, const Schedule& b) { return a < b; });
    return list;
}

bool hasReward(const Schedules& list) {
    return std::ranges::any_of(list, [](const Schedule& schedule) { return schedule.canReward(); });
}

bool removeFirst(Schedules& list, uint32_t scheduleId) {
    const auto found = std::ranges::find(list, scheduleId, &Schedule::scheduleId);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

// Only contents already known get new counts. Ids that are new in the reply are ignored, and known
// ones it leaves out keep their counts.
void update(Schedule& known, const Schedule& told) {
    known.status = told.status;
    known.score = told.score;
    known.totalScore = told.totalScore;
    known.currentRank = told.currentRank;
    for (const auto& [id, counts] : told.contents)
        if (const auto content = known.contents.find(id); content != known.contents.end()) content->second = counts;
}

void merge(Schedules& list, const Schedules& toldList, News& news) {
    for (const Schedule& told : toldList) {
        // Looked up anew for each told entry, because push_back below may move the list and make
        // older iterators invalid. With 5 known and 5 and 9 told, 5 is updated and 9 appended,
        // provided its activity has a template and isn't hidden.
        const auto known = std::ranges::find(list, told.scheduleId, &Schedule::scheduleId);
        if (known != list.end()) {
            update(*known, told);
            news.changed = true;
        } else if (const auto* activity = told.getActTmpl(); activity && !activity->isHidden) {
            list.push_back(told);
            news.opened = true;
        }
    }
}

}  // namespace

const Schedules& AccountSchedules::getShowOpenServer() { return sorted(openServer); }
const Schedules& AccountSchedules::getShowLimitActivity() { return sorted(limited); }
bool AccountSchedules::canGetOpenServerReward() const { return hasReward(openServer); }
bool AccountSchedules::canGetLimitActivityReward() const { return hasReward(limited); }

// The pointer leads into one of the lists, so don't keep it: a later reply may remove or move
// entries, and so does the sorting in the show getters.
const Schedule* AccountSchedules::getScheduleStatusById(uint32_t scheduleId) const {
    for (const Schedules* list : {&openServer, &limited})
        if (const auto found = std::ranges::find(*list, scheduleId, &Schedule::scheduleId); found != list->end())
            return &*found;
    return nullptr;
}

const LimitActivityContent* AccountSchedules::getActContentTmplByStageId(DoubleRewardType type) const {
    for (const Schedule& schedule : limited) {
        const auto* activity = schedule.getActTmpl();
        if (schedule.status != Schedule::running || !activity || activity->showType != "EnterLimitActivityDoubleReward")
            continue;
        // The enum's number is matched with intParam1, so eliteStage looks for a 2. An activity
        // without such a row doesn't end the search; the next running one is tried.
        const auto row = std::ranges::find(activity->contentList, int(type), &LimitActivityContent::intParam1);
        if (row != activity->contentList.end()) return &*row;
    }
    return nullptr;
}

// --- Replies ---

void AccountSchedules::handle_getLimitActivityInfo(MessageLimitActivityGetInfo& reply) {
    News ofOpenServer, ofLimited;
    for (const uint32_t id : reply.deleteList) {
        // The |= always calls removeFirst, whereas a short-circuiting || would stop removing after
        // the first hit. An id may be in either list, so both are tried.
        ofOpenServer.closed |= removeFirst(openServer, id);
        ofLimited.closed |= removeFirst(limited, id);
    }
    // Merging follows the removal, so an id that is both deleted and told again starts as a fresh
    // entry and may count as closed and opened.
    merge(limited, reply.limitList, ofLimited);
    merge(openServer, reply.openList, ofOpenServer);
    const std::pair<bool, Ev<None>> announcements[] = {
        {ofLimited.changed, ev::LimitActivityChanged},       {ofOpenServer.changed, ev::OpenServerActivityChanged},
        {ofOpenServer.closed, ev::OpenServerActivityColsed}, {ofLimited.closed, ev::LimitActivityColsed},
        {ofOpenServer.opened, ev::OpenServerActivityOpen},   {ofLimited.opened, ev::LimitActivityOpen},
    };
    // Events go out only after both lists are final, each at most once per reply, however many
    // entries it touched.
    for (const auto& [happened, event] : announcements)
        if (happened) emit(account, event);
}

// The account takes the reward first, so listeners to the event find it already booked.
void AccountSchedules::take(RewardData& reward) {
    account.takeReward(reward);
    emit(account, ev::GetRewardUnityMessage, reward);
}

void AccountSchedules::handle_getLimitActivityReward(MessageLimitActivityGetReward& reply) {
    take(reply.reward);
    emit(account, ev::MessageLimitActivityGetReward);
}

void AccountSchedules::handle_getLimitActivityGetRankReward(MessageLimitActivityGetRankReward& reply) {
    take(reply.reward);
    emit(account, ev::GetLimitActivityGetRankRewardFinished, reply);
}

void AccountSchedules::handle_getCrossServersRankReward(MessageGetCrossServersRankReward& reply) {
    take(reply.reward);
    emit(account, ev::GetCrossServersRankRewardFinished, reply);
}

void AccountSchedules::addReplies(Replies& replies) {
    replies.on(&AccountSchedules::handle_getLimitActivityInfo);
    replies.on(&AccountSchedules::handle_getLimitActivityReward);
    replies.on(&AccountSchedules::handle_getLimitActivityGetRankReward);
    replies.on(&AccountSchedules::handle_getCrossServersRankReward);
    // These two rankings have no handler and leave nothing in the lists; the replies are tied
    // straight to their events.
    replies.say<MessageLimitActivityGetRank>(ev::GetLimitActivityGetRankFinished);
    replies.say<MessageGetCrossServersRank>(ev::GetCrossServersRankFinished);
}

}  // namespace qd
