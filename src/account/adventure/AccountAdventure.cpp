/*
 * Keeps the adventures the server has told of and takes their battles from reply to reply. An
 * adventure counts as open while its bossStageId is not 0. A battle reply goes through start,
 * which makes a fresh stage, notes its id and hands the stage to beginBattle; the noted id is what
 * recordWin later ticks off. The handlers change the state first and emit last, so that listeners
 * find the new state.
 */
#include "account/adventure/AccountAdventure.h"

#include <algorithm>

#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/adventure/events.h"
#include "account/battles.h"
#include "base/seek.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

GameStage* GameAccount::getAdventureStage() const { return adventure().getAdventureStage(); }

// --- What is open ---

const AdventureInfo* AccountAdventure::find(uint32_t wanted) const { return base::seek(adventures, wanted); }

// Should more than one have a boss stage, the lowest id is taken, since the map is ordered by key.
const AdventureInfo* AccountAdventure::openAdventure() const {
    for (const auto& [id, adventure] : adventures)
        if (adventure.bossStageId != 0) return &adventure;
    return nullptr;
}

bool AccountAdventure::isMonsterStageComplete() const {
    const AdventureInfo* open = openAdventure();
    // all_of holds for an empty list too, so an open adventure without monster stages counts as
    // complete.
    return open && std::ranges::all_of(open->monsterStages, [](const auto& entry) { return entry.second; });
}

uint32_t AccountAdventure::getAdventureBossId(uint32_t wanted) const {
    const AdventureInfo* adventure = find(wanted);
    return adventure ? adventure->bossStageId : 0;
}

const std::map<uint32_t, bool>& AccountAdventure::getAdventureMonsterList(uint32_t wanted) const {
    // The result is a reference, so an unknown id needs an empty map that outlives the call. For a
    // known id it points into adventures and ends when handle_getAdventureInfo clears them.
    static const std::map<uint32_t, bool> none;
    const AdventureInfo* adventure = find(wanted);
    return adventure ? adventure->monsterStages : none;
}

uint32_t AccountAdventure::getCountType(uint32_t type) const {
    const auto found = counts.find(type);
    return found == counts.end() ? 0 : found->second;
}

void AccountAdventure::handle_getTypeCount(MessageGetTypeCount& reply) {
    setCountType(reply.type, reply.count);
    emit(account, ev::AdventureCountTold);
}

void AccountAdventure::handle_getAdventureInfo(MessageGetAdventureInfo& reply) {
    // The reply replaces all that was known: an id it leaves out is unknown afterwards.
    adventures.clear();
    for (const AdventureInfo& adventure : reply.list) {
        adventures[adventure.adventureId] = adventure;
        // Adventures without a boss stage stay in the map, but can't become the current one.
        if (adventure.bossStageId == 0) continue;
        adventureId = adventure.adventureId;
        difficultyId = adventure.difficultyId;
    }
    emit(account, ev::GetAdventureInfoSuccess);
}

void AccountAdventure::handle_openAdventure(MessageOpenAdventure& reply) {
    adventures[reply.info.adventureId] = reply.info;
    adventureId = reply.info.adventureId;
    difficultyId = reply.info.difficultyId;
    setCountType(reply.type, reply.count);
    account.updateEnergy(true);
    emit(account, ev::OpenAdventureSuccess);
}

void AccountAdventure::handle_closeAdventure(MessageCloseAdventure& reply) {
    // Only the mark of being open goes; the entry and its monster stages can still be looked up.
    if (const auto closed = adventures.find(reply.adventureId); closed != adventures.end())
        closed->second.bossStageId = 0;
    adventureId = difficultyId = 0;
    account.updateEnergy(true);
    emit(account, ev::CloseAdventureSuccess);
}

// --- A battle ---

GameStage* AccountAdventure::createAdventureStage(uint32_t stageId) {
    // The previous stage must leave the world first: stage holds the only id by which it would be
    // removed, and it is about to be overwritten.
    releaseAdventureStage();
    GameWorld& world = *GameWorld::getInstance();
    stage = GameStage::create(world.newId(ObjectKind::Stage), getTemplate<StageTemplate>(stageId), &account);
    if (stage) world.addGameObject(stage);
    return stage;
}

void AccountAdventure::releaseAdventureStage() {
    // The id is needed for the removal, so the world lets go before the reference is dropped.
    // Without a stage nothing happens.
    if (stage) GameWorld::getInstance()->removeGameObject(stage->getId());
    stage = nullptr;
}

void AccountAdventure::start(ServerMessage& reply, const AdventureBattle& battle, uint32_t stageId) {
    // While a battle runs nothing here may change: createAdventureStage would take away the stage
    // in use, and lastStageId would name the wrong one for recordWin.
    if (GameWorld::getInstance()->getRunningInstance()) return;
    // An unknown id leaves stage null, and beginBattle is called all the same, because it is what
    // reports the failure.
    if (createAdventureStage(stageId)) {
        stage->addBoxDropItems(battle.rewardItemCounts);
        stage->setFleeMonsterList(battle.monsterList);
        stage->randomMonsterTmplId = battle.randomMonsterId;
    }
    lastStageId = stageId;
    GameInstance* instance = beginBattle(reply, stage, battle.stageLevel, battle.monsterDictLevel, battle.limitKill);
    // No battle came of it, so the stage made above must not stay in the world.
    if (!instance) return releaseAdventureStage();
    for (const RewardItemInfo& item : battle.randomRewards) instance->addRandomReward(item);

    const AdventureInfo* adventure = find(battle.adventureId);
    const auto* difficulty = adventure ? getTemplate<AdventureDifficultyTemplate>(adventure->difficultyId) : nullptr;
    if (!difficulty) return;
    // Monster stages are searched before boss stages, and the first entry with this id decides. If
    // neither list has it, setDifficulty isn't called.
    for (const auto* stages : {&difficulty->monsterStageList, &difficulty->bossStageList})
        if (const auto entry = std::ranges::find(*stages, int(stageId), &StageWeight::stageId); entry != stages->end())
            return setDifficulty(
                *instance, {difficulty->difficultRatio, int(entry->suppressTmplId), unsigned(entry->recommendFight)},
                battle.power);
}

void AccountAdventure::handle_monsterAdventure(MessageMonsterAdventure& reply) {
    // The reply serves twice: as the message that beginBattle passes on when it fails, and as the
    // data of the battle. Energy and event follow whether or not a battle began.
    start(reply, reply, reply.stageId);
    account.updateEnergy(true);
    emit(account, ev::StartMonsterAdventure, reply);
}

void AccountAdventure::handle_bossAdventure(MessageBossAdventure& reply) {
    // The stage comes from the stored adventure. For an unknown or closed one it is 0, which start
    // treats like any other id.
    start(reply, reply, getAdventureBossId(reply.adventureId));
    account.updateEnergy(true);
    emit(account, ev::StartBossAdventure, reply);
}

void AccountAdventure::recordWin(uint32_t wonId) {
    const auto won = adventures.find(wonId);
    if (won == adventures.end() || won->second.bossStageId == 0) return;
    // Asked before this win is noted, so true means that the monsters were done earlier and this
    // was the boss. With three monster stages, two of them won, the third win sets the last mark;
    // the win after that clears bossStageId and closes the adventure.
    if (isMonsterStageComplete()) {
        won->second.bossStageId = 0;
    } else if (const auto monsters = won->second.monsterStages.find(lastStageId);
               monsters != won->second.monsterStages.end()) {
        monsters->second = true;
    }
}

void AccountAdventure::handle_adventureEnd(MessageAdventureEnd& reply) {
    account.updateEnergy(true);
    recordWin(reply.adventureId);
    account.addGameItem(reply.reward.items, true);
    StageEndMsg end{.won = true};
    // Fills end with the levels and experience from before the gain, so it has to run before end
    // is emitted.
    growTeam(account, reply.reward, end);
    account.addFinance(reply.reward.finances);
    end.reward = reply.reward;
    // Set after the reward is copied, as the copy would overwrite it.
    end.reward.star = 3;  // winning is all
    GameWorld::getInstance()->setBattlePower(reply.powerList);
    emit(account, ev::adventureEnd, end);
}

void AccountAdventure::addReplies(Replies& replies) {
    replies.on(&AccountAdventure::handle_getAdventureInfo);
    replies.on(&AccountAdventure::handle_openAdventure);
    replies.on(&AccountAdventure::handle_closeAdventure);
    replies.on(&AccountAdventure::handle_monsterAdventure);
    replies.on(&AccountAdventure::handle_bossAdventure);
    replies.on(&AccountAdventure::handle_adventureEnd);
    replies.on(&AccountAdventure::handle_getTypeCount);
}

}  // namespace qd
