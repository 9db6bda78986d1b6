// Activities that last for a time.
#include "net/send.h"
#include "proto/schedule_messages.h"

using namespace qd;

void NetHandler::getLimitActivityInfo(bool wait) { send<MessageLimitActivityGetInfo>({.wait = wait}); }

void NetHandler::getLimitActivityReward(uint32_t scheduleId, uint32_t actId, uint32_t contentId) {
    send<MessageLimitActivityGetReward>({}, [&](auto& request) {
        request.scheduleId = scheduleId;
        request.actId = actId;
        request.contentId = contentId;
    });
}

void NetHandler::getLimitActivityRank(uint32_t scheduleId) {
    send<MessageLimitActivityGetRank>({}, [&](auto& request) { request.scheduleId = scheduleId; });
}

void NetHandler::getLimitActivityRankReward(uint32_t scheduleId) {
    send<MessageLimitActivityGetRankReward>({}, [&](auto& request) { request.scheduleId = scheduleId; });
}

void NetHandler::getCrossServersRankReward(uint32_t scheduleId) {
    send<MessageGetCrossServersRankReward>({}, [&](auto& request) { request.scheduleId = scheduleId; });
}

void NetHandler::getCrossServersRank(uint32_t scheduleId) {
    send<MessageGetCrossServersRank>({}, [&](auto& request) { request.scheduleId = scheduleId; });
}
