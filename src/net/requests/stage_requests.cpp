// Battles and who goes into them.
#include "net/send.h"
#include "proto/counter_messages.h"
#include "proto/formation_messages.h"
#include "proto/stage_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"

using namespace qd;

namespace {

Id currentAvatar() { return getCurrentGameAccount()->getCurrentGameAvatar()->getId(); }

}  // namespace

void NetHandler::startStage(uint32_t stageId, uint32_t actId, int actType) {
    send<MessageGameInstance>({.target = 0, .needsAvatar = true}, [&](auto& m) {
        m.destId = GameWorld::getInstance()->accountId;
        m.stageId = stageId;
        m.avatarId = currentAvatar();
        m.actId = actId;
        m.actType = actType;
    });
}

void NetHandler::endStage(const BattleEntranceData& battle) {
    send<MessageGameInstanceEnd>({.target = 0, .needsAvatar = true}, [&](auto& m) {
        m.destId = GameWorld::getInstance()->accountId;
        m.avatarId = currentAvatar();
        m.reward.stageId = battle.stageId;
        m.reward.star = battle.star;
        m.reward.starMarks = battle.starMarks;
        m.isWin = battle.isWin;
        m.cancel = battle.cancel;
        m.localCount = battle.localCount;
        m.fightTime = battle.fightTime;
        m.actId = battle.actId;
        m.attacked = battle.attacked;
        m.combo = battle.combo;
        m.score = battle.score;
        m.limitMonsterIds.assign(battle.limit.begin(), battle.limit.end());
        m.partnerIds = battle.partnerIds;
        m.wishItemId = getCurrentGameAccount()->takeWishItem(battle.stageId);
        m.killedFleeMonsters = battle.monsterList;
    });
}

void NetHandler::sweepStage(uint32_t stageId, uint32_t type, bool isCost) {
    send<MessageSweepStage>({.needsAvatar = true}, [&](auto& m) {
        m.avatarId = currentAvatar();
        m.stageId = stageId;
        m.type = type;
        m.isCost = isCost;
        m.wishItemId = getCurrentGameAccount()->takeWishItem(stageId);
    });
}

void NetHandler::reqStageCostCount(uint32_t stageId) {
    send<MessageStageCostCount>({}, [&](auto& m) { m.stageId = stageId; });
}

void NetHandler::setBattleFormation(const std::string& avatarId, const std::vector<std::string>& partners,
                                    int chipGroupId) {
    send<MessageSetBattleFormation>({}, [&](auto& m) {
        m.avatarId = avatarId;
        m.partnerIds = partners;
        m.chipGroupId = chipGroupId;
    });
}

void NetHandler::exBattleFormation(uint32_t number, const std::string& avatarId,
                                   const std::vector<std::string>& partnerIds, int chipGroupId) {
    send<MessageBattleFormation>({}, [&](auto& m) {
        m.number = number;
        m.avatarId = avatarId;
        m.partnerIds = partnerIds;
        m.chipGroupId = chipGroupId;
    });
}

void NetHandler::sendFightHeartBeat() { send<MessageFightHeartBeat>({.wait = false, .target = 0}); }
