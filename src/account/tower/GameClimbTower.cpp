/*
 * Keeps the player's state in the climbing tower as the server last told it, and starts its
 * battles. A getClimbInfo reply replaces the whole state, while the end of a battle, a reward and
 * a reset each change parts of it and may bring items and money to the account. Interested code
 * hears of the changes through events, which are sent after the state is set.
 */
#include "account/tower/GameClimbTower.h"

#include <algorithm>

#include "account/GameAccount.h"
#include "account/battles.h"
#include "account/events.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "world/GameWorld.h"

namespace qd {

// Null without a template or an account. The tower keeps the bare account pointer, so the account
// must outlive it.
Ref<GameClimbTower> GameClimbTower::create(Id id, uint32_t tmplId, GameAccount* account) {
    const auto* tmpl = qd::getTemplate<ClimbTowerTemplate>(tmplId);
    if (!tmpl || !account) return nullptr;
    auto tower = Ref<GameClimbTower>::adopt(new GameClimbTower(id, tmpl, account));
    tower->setEventContainer(Platform::getInstance()->createEventContainer());
    return tower;
}

int GameClimbTower::getLayerCount() const {
    const auto* floors = qd::getTemplate<ClimbStageTemplate>(state.stageTmplId);
    return floors ? int(floors->stageList.size()) : 0;
}

// The bounds check also covers an unknown stage template: its layer count is 0, so no index gets
// as far as the dereference below.
const ClimbStage* GameClimbTower::getStage(int index) const {
    if (index < 0 || index >= getLayerCount()) return nullptr;
    return &qd::getTemplate<ClimbStageTemplate>(state.stageTmplId)->stageList[index];
}

// The map names only fighters whose hit points the server has told; others count as unhurt.
int GameClimbTower::getAvatarHp(Id fighter) const {
    const auto found = state.hpMap.find(fighter);
    return found == state.hpMap.end() ? fullHp : found->second;
}

bool GameClimbTower::isUntouched() const { return state.curLevel == 0 && !state.isCross && state.hpMap.empty(); }
// Measured from the last getClimbInfo reply, as no other reply sets that time.
bool GameClimbTower::checkCrossDay() const { return checkExpireTime(informedAt, tmpl->resetEveryDayTime); }

void GameClimbTower::getClimbInfo(const MessageGetClimbInfo& reply) {
    informedAt = serverSeconds();
    state = reply.tower;
    rank = reply.rank;
    emit(*this, ev::getClimbInfo);
}

void GameClimbTower::startClimb(MessageStartClimb& reply) {
    // Set before the battle is built, so that a question for a hero's hit points during the setup
    // already gets the tower's value and not the full one.
    inBattle = true;
    GameInstance* instance =
        beginBattle(reply, account->unlockStage(reply.stageId), reply.stageLevel, reply.monsterDictLevel);
    if (!instance) return;
    // The reply names no floor number, so the floor is found by stage and stage level together,
    // through all templates and not just the present one.
    for (const auto& [id, floors] : *TemplateManager<ClimbStageTemplate>::getInstance()) {
        const auto floor = std::ranges::find_if(floors->stageList, [&](const ClimbStage& one) {
            return one.stageId == reply.stageId && one.stageLevel == reply.stageLevel;
        });
        if (floor == floors->stageList.end()) continue;
        setDifficulty(*instance, {floor->difficultRatio, int(floor->suppressTmplId), floor->recommendFight},
                      reply.power);
    }
}

void GameClimbTower::endClimb(const MessageEndClimb& reply) {
    inBattle = false;
    // Copied one by one, since the rest of the state, such as the stage template and the reset
    // count, must stay.
    state.curLevel = reply.tower.curLevel;
    state.isCross = reply.tower.isCross;
    state.curScore = reply.tower.curScore;
    state.maxScore = reply.tower.maxScore;
    state.hpMap = reply.tower.hpMap;
    // A reply without a rank leaves the known one.
    rank = reply.rank.value_or(rank);
    account->addGameItem(reply.reward.items, true);
    account->addFinance(reply.reward.finances);
    // The reward is booked either way, but only a win sends the event.
    if (reply.isWin) emit(*this, ev::climbStageEnd, StageEndMsg{.won = true, .reward = reply.reward});
}

void GameClimbTower::climbReceiveReward(MessageClimbReceiveReward& reply) {
    account->addGameItem(reply.items, true);
    account->addFinance(reply.finances);
    state.curLevel = reply.tower.curLevel;
    state.isCross = reply.tower.isCross;
    emit(*this, ev::climbReceiveReward, reply);
}

void GameClimbTower::resetClimb(const MessageResetClimb& reply) {
    // Members that aren't named fall back to their defaults, which empties hpMap and so makes all
    // heroes whole again. The best score is read from the old state before the assignment replaces
    // it.
    state = {.stageTmplId = reply.tower.stageTmplId, .maxScore = state.maxScore, .resetCount = reply.tower.resetCount};
    emit(*this, ev::getClimbInfo);
}

}  // namespace qd
