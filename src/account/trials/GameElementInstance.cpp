#include "account/trials/GameElementInstance.h"

#include <algorithm>

#include "account/GameAccount.h"
#include "account/battles.h"
#include "account/events.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "proto/stage_messages.h"
#include "world/GameWorld.h"

namespace qd {

namespace {

const ElementInstanceConfigTemplate& trialRules() {
    static const ElementInstanceConfigTemplate none;
    const auto* rules = getTemplate<ElementInstanceConfigTemplate>(1);
    return rules ? *rules : none;
}

}  // namespace

Ref<GameElementInstance> GameElementInstance::create(Id id, GameAccount* account) {
    if (!account) return nullptr;
    auto trials = Ref<GameElementInstance>::adopt(new GameElementInstance(id, account));
    trials->setEventContainer(Platform::getInstance()->createEventContainer());
    return trials;
}

const ElementStage* GameElementInstance::getStage(uint32_t groupId, int index) {
    const auto* group = getTemplate<ElementStageGroupListTemplate>(groupId);
    return group && index >= 0 && index < std::ssize(group->stageList) ? &group->stageList[index] : nullptr;
}

int GameElementInstance::getInstanceCount(uint32_t groupId) const {
    return isInstanceOpen(groupId) ? groups.at(groupId).count : 0;
}

void GameElementInstance::setInstanceCount(uint32_t groupId, int count) {
    if (isInstanceOpen(groupId)) groups[groupId].count = count;
}

uint32_t GameElementInstance::getInstanceStar(uint32_t groupId, uint32_t stageId) const {
    if (!isInstanceOpen(groupId)) return 0;
    const auto& stars = groups.at(groupId).stageStar;
    return stars.contains(stageId) ? stars.at(stageId) : 0;
}

uint32_t GameElementInstance::getStarMarks(uint32_t groupId, uint32_t stageId) const {
    const auto group = groups.find(groupId);
    if (group == groups.end()) return 0;
    const auto marks = group->second.starMarks.find(stageId);
    return marks == group->second.starMarks.end() ? 0 : marks->second;
}

void GameElementInstance::setInstanceStar(uint32_t groupId, uint32_t stageId, uint32_t star) {
    if (isInstanceOpen(groupId)) groups[groupId].stageStar[stageId] = std::max(star, getInstanceStar(groupId, stageId));
}

bool GameElementInstance::isSweep() const { return account->getLevel() >= trialRules().sweepLevel; }

bool GameElementInstance::checkCrossDay() const { return checkExpireTime(informedAt, trialRules().resetTime); }

void GameElementInstance::beginDay() {
    for (auto& [id, group] : groups) group.count = trialRules().battleCount;
}

void GameElementInstance::getElementInstance(const MessageGetElementInstance& reply) {
    groups = reply.elementExercise;
    informedAt = serverSeconds();
    emit(*this, ev::getElement);
}

void GameElementInstance::startElementInstance(MessageStartElementInstance& reply) {
    GameStage* stage = account->unlockStage(reply.stageId);
    if (stage) {
        stage->cleanupDropItems();
        stage->addBoxDropItems(reply.items);
        stage->setFleeMonsterList(reply.monsterList);
        stage->randomMonsterTmplId = reply.randomMonsterTmplId;
    }
    GameInstance* instance = beginBattle(reply, stage, reply.stageLevel, reply.monsterDictLevel);
    const auto* group = getTemplate<ElementStageGroupListTemplate>(reply.stageGroupId);
    if (!instance || !group) return;
    const auto trial = std::ranges::find(group->stageList, reply.stageId, &ElementStage::stageId);
    if (trial == group->stageList.end()) return;
    setDifficulty(*instance, {trial->difficultRatio, int(trial->suppressTmplId), unsigned(trial->recommendFight)},
                  reply.power);
}

void GameElementInstance::endElementInstance(const MessageEndElementInstance& reply) {
    account->updateEnergy(true);
    if (!reply.isWin) return;
    setInstanceStar(reply.stageGroupId, reply.stageId, reply.star);
    if (isInstanceOpen(reply.stageGroupId)) groups[reply.stageGroupId].starMarks[reply.stageId] = reply.starMarks;
    setInstanceCount(reply.stageGroupId, reply.count);
    StageEndMsg end{.won = true, .reward = reply.reward};
    growTeamInTrial(*account, reply.reward, end);
    account->addGameItem(reply.reward.items, true);
    account->addFinance(reply.reward.finances);
    GameWorld::getInstance()->setBattlePower(reply.powerList);
    emit(*this, ev::stageEnd, end);
}

// The screens hear of it as of a patrol on the map.
void GameElementInstance::sweepElementInstance(const MessageSweepElementInstance& reply) {
    setInstanceCount(reply.stageGroupId, reply.count);
    const auto summary = MessageSweepStage::create(MessageType::reply);
    summary->copySessionFields();
    summary->sweepCount = reply.count;
    summary->rewards = reply.rewards;
    account->consumeGameItem(reply.consumeItemsRemain);
    int64_t exp = 0;
    const ElementStage* oneOfGroup = getStage(reply.stageGroupId, 0);  // all cost the same
    for (const SweepStageReward& pass : reply.rewards) {
        exp += std::max(0, pass.exp);
        account->addGameItem(pass.items, true);
        account->setGold(account->getGold() + pass.gold);
        if (oneOfGroup && !pass.isExtra) account->setEnergy(left(account->getEnergy(), oneOfGroup->costEnergy));
    }
    summary->energyBefore = account->getEnergy();
    summary->accountLevelBefore = account->getLevel();
    account->addExp(exp);
    summary->energyAfter = account->getEnergy();
    account->updateEnergy(true);
    if (reply.superMoney.isTold) account->setSuperMoney(reply.superMoney.amount);
    emit(*this, ev::sweepStageOverEvent, *summary);
}

}  // namespace qd
