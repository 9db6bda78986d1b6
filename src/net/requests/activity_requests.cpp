// Daily activities and competitions.
#include "net/send.h"
#include "proto/activity_messages.h"

using namespace qd;

void NetHandler::getActZone() { send<MessageActZone>(); }
void NetHandler::getActExtraInfo() { send<MessageActExtraInfo>(); }
void NetHandler::getActScoreRewardInfo() { send<MessageActScoreRewardInfo>(); }
void NetHandler::getActCompetition() { send<MessageActCompetition>(); }

void NetHandler::getActScoreReward(uint32_t actId, uint32_t rewardId) {
    send<MessageActGetScoreReward>({}, [&](auto& m) {
        m.actId = actId;
        m.rewardId = rewardId;
    });
}

void NetHandler::getActBoard(uint32_t actId, uint32_t min, uint32_t max) {
    send<MessageActBoard>({}, [&](auto& m) {
        m.actId = actId;
        m.min = min;
        m.max = max;
    });
}

void NetHandler::getActMyInfo(uint32_t actId) {
    send<MessageActMyInfo>({}, [&](auto& m) { m.actId = actId; });
}
