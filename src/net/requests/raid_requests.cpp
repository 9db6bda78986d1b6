// The guild's raids.
#include "net/send.h"
#include "proto/raid_messages.h"
#include "world/instance/BattleEntranceData.h"

using namespace qd;

void NetHandler::challengeGuildStage(const std::string& guildId, uint32_t chapterId, uint32_t stageId,
                                     uint8_t stageIndex) {
    send<MessageChallengeGuildStage>({}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
        request.stage.stageId = stageId;
        request.stage.stageIndex = stageIndex;
    });
}

void NetHandler::getGuildChapterInfo(const std::string& guildId, uint32_t chapterId, bool wait) {
    send<MessageGetGuildChapterInfo>({.wait = wait}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
    });
}

void NetHandler::endGuildStage(const BattleEntranceData& battle,
                               const std::unordered_map<uint32_t, GameObjectHp>* monsterHps) {
    send<MessageEndGuildStage>({}, [&](auto& request) {
        request.guildId = battle.guildId;
        request.chapterId = battle.chapterId;
        request.isEnd = battle.isEnd;
        request.localCount = battle.localCount;
        request.stage.stageId = battle.stageId;
        request.stage.stageIndex = uint8_t(battle.stageIndex);
        if (monsterHps) request.stage.monsters = *monsterHps;
    });
}

void NetHandler::openGuildChapter(const std::string& guildId, uint32_t chapterId) {
    send<MessageOpenGuildChapter>({}, [&](auto& request) {
        request.guildId = guildId;
        request.chapter.chapterId = chapterId;
    });
}

void NetHandler::prepareGuildStage(const std::string& guildId, uint32_t chapterId, uint32_t stageId,
                                   uint8_t stageIndex) {
    send<MessagePrepareGuildStage>({}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
        request.stageId = stageId;
        request.stageIndex = stageIndex;
    });
}

void NetHandler::getGuildChapterDamageRankList(const std::string& guildId, uint32_t chapterId, bool wait) {
    send<MessageGuildChapterDamageRank>({.wait = wait}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
    });
}

// The booty.

void NetHandler::getGuildRewardItemsInfo(const std::string& guildId, uint32_t chapterId, bool wait) {
    send<MessageGetGuildRewardItemInfo>({.wait = wait}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
    });
}

void NetHandler::applyGuildRewardItem(const std::string& guildId, uint32_t chapterId, uint32_t itemId) {
    send<MessageApplyGuildRewardItem>({}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
        request.itemId = itemId;
    });
}

void NetHandler::cancelGuildRewardItem(const std::string& guildId, uint32_t chapterId, uint32_t itemId) {
    send<MessageCancelGuildRewardItem>({}, [&](auto& request) {
        request.guildId = guildId;
        request.chapterId = chapterId;
        request.itemId = itemId;
    });
}

void NetHandler::distributeGuildRewardItem(const std::string& guildId, const std::string& accountId, uint32_t itemId) {
    send<MessageDistributeRewardItem>({}, [&](auto& request) {
        request.guildId = guildId;
        request.accountId = accountId;
        request.itemId = itemId;
    });
}
