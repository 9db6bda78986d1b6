/*
 * Applies the server's replies about guild raids to the player's guild and starts raid battles
 * from them. addReplies ties each message type to a handler, which looks up the guild, chapter or
 * stage, drops what no longer fits, and changes the state before any event goes out. A challenge
 * needs the guild's fighting stage to be set beforehand; it fills that stage's monsters and gives
 * the battle a RaidBosses rule that reads them while monsters spawn. A claim arms a timer whose
 * message comes back through the same reply table.
 */
#include "account/raids/AccountRaids.h"

#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/battles.h"
#include "account/guild/AccountGuild.h"
#include "account/raids/events.h"
#include "account/terms/raids.h"
#include "core/clock.h"
#include "proto/replies.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/monster/GameMonster.h"

namespace qd {
namespace {

// Null when the reply is about another one, which the player may have left meanwhile.
GameGuild* guildOf(const GameAccount& account, const std::string& guildId) {
    GameGuild* guild = account.guild().getGameGuild();
    return guild && guild->getStringId() == guildId ? guild : nullptr;
}

// The chapter is filled before the event goes out, so listeners read the new state. An id for
// which the guild has no chapter is dropped without an event.
void setChapter(GameAccount& account, GameGuild& guild, const MsgGuildChapterInfo& info) {
    GameGuildChapter* chapter = guild.getChapterInfoByTmplId(info.chapterId);
    if (!chapter) return;
    chapter->initWithData(info);
    emit(account, ev::GuildChapterOpened, chapter->getChapterId());
}

// Bosses have several times their health and keep the wounds of earlier battles. A beaten one stays away.
struct RaidBosses : SpawnRule {
    // False keeps the monster out: that is a boss without an entry in the fighting stage's
    // monsters. Ordinary monsters pass with their health unchanged, and so does everything once
    // the fighting stage can't be found.
    bool prepare(MonsterRequest& request) const override {
        const auto* monster = getTemplate<MonsterTemplate>(request.templateId);
        const GameGuildStage* stage = fightingStage();
        if (!stage || !monster || monster->type != MONSTER_BOSS) return true;
        if (const auto* chapter = getTemplate<GuildChapterTemplate>(stage->getChapterId()))
            request.hpMultiple = unsigned(raidRules(*chapter).bossBloodRatio);
        return stage->monsters.count(request.templateId);
    }
    void onSpawned(GameMonster& monster) const override {
        GameGuildStage* stage = fightingStage();
        // The count check must come before the operator[] below, which would add an entry for an
        // ordinary monster, and getLastTotalHp would then count it among the bosses.
        if (!stage || !stage->monsters.count(monster.getTmplId())) return;
        // This is a reference, so the spawned mark lands in the stage itself and not in a copy.
        GameObjectHp& left = stage->monsters[monster.getTmplId()];
        left.spawned = true;
        monster.setHp(left.hp, false);
    }

 private:
    // The player may leave the guild, or the game, meanwhile.
    static GameGuildStage* fightingStage() {
        const GameAccount* account = getCurrentGameAccount();
        GameGuild* guild = account ? account->guild().getGameGuild() : nullptr;
        return guild ? guild->getFightingStage() : nullptr;
    }
};

// One template serves the four booty replies, since each brings a guildId and items. The items are
// handed over to the guild before the event, which carries no data itself.
void handle_guildBooty(GameAccount& account, auto& reply) {
    GameGuild* guild = guildOf(account, reply.guildId);
    if (!guild) return;
    guild->setRewardItems(reply.items);
    emit(account, ev::GetGuildRewardItemInfo);
}

}  // namespace

// A running battle knows its bosses' wounds better.
void AccountRaids::handle_getGuildChapterInfo(MessageGetGuildChapterInfo& reply) {
    if (GameWorld::getInstance()->getRunningInstance()) return;
    if (GameGuild* guild = guildOf(account, reply.guildId))
        for (const auto& [id, chapter] : reply.chapters) setChapter(account, *guild, chapter);
}

// Only the counts of battles start again at zero; the bosses' wounds and the claims outlast the
// day.
void AccountRaids::beginDay() {
    if (GameGuild* guild = account.guild().getGameGuild())
        for (GameGuildChapter& chapter : guild->getChapters()) chapter.count = 0;
}

void AccountRaids::handle_openGuildChapter(MessageOpenGuildChapter& reply) {
    GameGuild* guild = guildOf(account, reply.guildId);
    if (!guild) return;
    // Set before setChapter, whose event would otherwise reach listeners while the guild still
    // holds the old value.
    guild->active = reply.active;
    setChapter(account, *guild, reply.chapter);
}

void AccountRaids::handle_prepareGuildStage(MessagePrepareGuildStage& reply) {
    GameGuild* guild = account.guild().getGameGuild();
    GameGuildStage* stage = guild ? guild->findStage(reply.chapterId, reply.stageIndex) : nullptr;
    if (!stage) return;
    stage->claim = reply.claim;
    emit(account, ev::EventGuildStageInfoUI, *stage);

    // The timer's message carries ids and no pointers, because the guild may have changed by the
    // time it arrives. handle_guildStagePrepareEnd looks the stage up again from them.
    const auto end = MessageGuildStagePrepareEnd::create(account.getId(), 0);
    end->guildId = guild->getId();
    end->chapterId = reply.chapterId;
    end->stageIndex = reply.stageIndex;
    // endPrepareTime is in seconds and the server clock in milliseconds. With an end at 1000 and a
    // clock at 970000, the timer gets 30000, which is half a minute.
    preparation.arm(end, reply.claim.endPrepareTime * 1000 - GetCurrentServerTime());
}

void AccountRaids::handle_guildStagePrepareEnd(MessageGuildStagePrepareEnd& message) {
    // The timer is told first, ahead of the checks that may return early, so it learns of the
    // firing even when the guild is gone.
    preparation.fired();
    GameGuild* guild = account.guild().getGameGuild();
    if (!guild || guild->getId() != message.guildId) return;
    if (GameGuildStage* stage = guild->findStage(message.chapterId, message.stageIndex))
        emit(account, ev::GuildStagePrepareEnd, *stage);
}

void AccountRaids::handle_challengeGuildStage(MessageChallengeGuildStage& reply) {
    GameGuild* guild = account.guild().getGameGuild();
    GameGuildStage* stage = guild ? guild->getFightingStage() : nullptr;
    // The reply must fit the stage chosen through setFightingStage, by index and by the stage id
    // of its template. cmp_not_equal compares the ids by value even if one type is signed and the
    // other isn't.
    if (!stage || stage->getIndex() != reply.stage.stageIndex ||
        std::cmp_not_equal(stage->getTemplate().stageId, reply.stage.stageId))
        return;
    // Stored before the battle begins, because RaidBosses takes the bosses still standing and
    // their health from here.
    stage->monsters = reply.stage.monsters;
    stage->endStageTime = reply.stage.endStageTime;

    GameStage* record = account.unlockStage(reply.stage.stageId);
    const auto* place = getTemplate<StageTemplate>(reply.stage.stageId);
    GameInstance* battle = place ? beginBattle(reply, record, place->stageLevel, place->monsterDictLevel, {}) : nullptr;
    if (!battle) return;
    battle->spawnRule = std::make_unique<RaidBosses>();
    // The chapter can't be null here: getFightingStage found the stage through this same chapter.
    const GuildChapterTemplate& chapter = guild->getChapterInfoByTmplId(stage->getChapterId())->getTemplate();
    // An end told by the server wins, so the battle gets only the time left: an end at 5000 with
    // the clock at 4400 gives 600 seconds. With 0, the full battleTime of the chapter's rules
    // applies.
    battle->startTimeLimitInstance(stage->endStageTime ? stage->endStageTime - serverSeconds()
                                                       : raidRules(chapter).battleTime);
    battle->setDamageDifficultRatio(chapter.damageDifficultRatio);
    battle->setHpDifficultRatio(chapter.hpDifficultRatio);
    battle->setSuppressCorrectInfo(stage->getTemplate().suppressTmplId, float(stage->getTemplate().recommendFight),
                                   float(account.getCurrentGameAvatar()->getPower()));
}

void AccountRaids::handle_endGuildStage(MessageEndGuildStage& reply) {
    GameGuild* guild = guildOf(account, reply.guildId);
    if (!guild) return;
    account.addFinance(reply.money);
    // The count is the server's own figure and replaces ours, so a repeated reply can't count a
    // battle twice. An unknown chapter skips only this step.
    if (GameGuildChapter* chapter = guild->getChapterInfoByTmplId(reply.chapterId)) chapter->count = reply.count;
    emit(account, ev::GuildStageEnd, reply);
}

void AccountRaids::handle_guildChapterDamageRank(MessageGuildChapterDamageRank& reply) {
    GameGuild* guild = guildOf(account, reply.guildId);
    GameGuildChapter* chapter = guild ? guild->getChapterInfoByTmplId(reply.chapterId) : nullptr;
    if (!chapter) return;
    chapter->damageRanking = reply.rankList;
    emit(account, ev::GetGuildChapterDamageRank, reply);
}

void AccountRaids::addReplies(Replies& replies) {
    replies.on(&AccountRaids::handle_getGuildChapterInfo);
    replies.on(&AccountRaids::handle_openGuildChapter);
    replies.on(&AccountRaids::handle_prepareGuildStage);
    // This one is sent by the preparation timer, not by the server, but needs its entry here all
    // the same to reach its handler.
    replies.on(&AccountRaids::handle_guildStagePrepareEnd);
    replies.on(&AccountRaids::handle_challengeGuildStage);
    replies.on(&AccountRaids::handle_endGuildStage);
    replies.on(&AccountRaids::handle_guildChapterDamageRank);
    replies.on(handle_guildBooty<MessageGetGuildRewardItemInfo>);
    replies.on(handle_guildBooty<MessageApplyGuildRewardItem>);
    replies.on(handle_guildBooty<MessageCancelGuildRewardItem>);
    replies.on(handle_guildBooty<MessageDistributeRewardItem>);
}

}  // namespace qd
