// Adventures.
#include "net/send.h"
#include "proto/adventure_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"

using namespace qd;

void NetHandler::getAdventureInfo() { send<MessageGetAdventureInfo>(); }

void NetHandler::getTypeCount(int type) {
    send<MessageGetTypeCount>({.wait = false}, [&](auto& m) { m.type = type; });
}

void NetHandler::openAdventure(uint32_t adventureId, uint32_t difficultyId) {
    send<MessageOpenAdventure>({}, [&](auto& m) {
        m.info.adventureId = adventureId;
        m.info.difficultyId = difficultyId;
    });
}

void NetHandler::closeAdventure(uint32_t adventureId) {
    send<MessageCloseAdventure>({}, [&](auto& m) { m.adventureId = adventureId; });
}

void NetHandler::monsterAdventure(uint32_t adventureId, uint32_t stageId) {
    send<MessageMonsterAdventure>({.needsAvatar = true}, [&](auto& m) {
        m.adventureId = adventureId;
        m.stageId = stageId;
        m.avatarId = getCurrentGameAccount()->getCurrentGameAvatar()->getId();
    });
}

void NetHandler::bossAdventure(uint32_t adventureId) {
    send<MessageBossAdventure>({.needsAvatar = true}, [&](auto& m) {
        m.adventureId = adventureId;
        m.avatarId = getCurrentGameAccount()->getCurrentGameAvatar()->getId();
    });
}

void NetHandler::endAdventure(const BattleEntranceData& battle) {
    send<MessageAdventureEnd>({}, [&](auto& m) {
        m.localCount = battle.localCount;
        m.adventureId = battle.adventureId;
        m.monsterList = battle.monsterList;
    });
}
