// The tower and the trials.
#include "net/send.h"
#include "proto/mode_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"

using namespace qd;

void NetHandler::getClimbInfo() { send<MessageGetClimbInfo>({}); }
void NetHandler::climbReceiveReward() { send<MessageClimbReceiveReward>({}); }
void NetHandler::resetClimb() { send<MessageResetClimb>({}); }

void NetHandler::startClimb(Id avatarId, uint32_t hp) {
    send<MessageStartClimb>({}, [&](auto& m) {
        m.avatarId = avatarId;
        m.hp = hp;
    });
}

void NetHandler::endClimb(const BattleEntranceData& battle) {
    send<MessageEndClimb>({}, [&](auto& m) {
        m.avatarId = battle.avatarId;
        m.hp = battle.hp;
        m.reviveCount = battle.reviveCount;
        m.isWin = battle.isWin;
        m.localCount = battle.localCount;
        m.fightTime = battle.fightTime;
    });
}

void NetHandler::getElementInstance() { send<MessageGetElementInstance>({}); }

void NetHandler::startElementInstance(uint32_t stageGroupId, uint32_t index) {
    send<MessageStartElementInstance>({.needsAvatar = true}, [&](auto& m) {
        m.stageGroupId = stageGroupId;
        m.index = index;
        m.avatarId = getCurrentGameAccount()->getCurrentGameAvatar()->getId();
    });
}

void NetHandler::endElementInstance(const BattleEntranceData& battle) {
    send<MessageEndElementInstance>({}, [&](auto& m) {
        m.isWin = battle.isWin;
        m.star = battle.star;
        m.starMarks = battle.starMarks;
        m.localCount = battle.localCount;
        m.monsterList = battle.monsterList;
    });
}

void NetHandler::sweepElementInstance(uint32_t stageGroupId, uint32_t index, uint32_t count, bool isCost) {
    send<MessageSweepElementInstance>({}, [&](auto& m) {
        m.stageGroupId = stageGroupId;
        m.index = index;
        m.count = count;
        m.isCost = isCost;
    });
}
