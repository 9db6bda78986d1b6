#include "app/workshop/Climbers.h"

#include <algorithm>

#include "Classes/Template/AdventureTemplate.h"
#include "account/GameAccount.h"
#include "account/tower/AccountTower.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"

namespace {

auto& floorLists() { return *qd::TemplateManager<qd::ClimbStageTemplate>::getInstance(); }

int hardestListFor(int level) {
    int chosen = 1;
    for (const auto& [id, floors] : floorLists())
        if (floors->level <= level) chosen = int(id);
    return chosen;
}

void send(int health, int floorList) {
    const qd::GameAccount& account = *qd::getCurrentGameAccount();
    qd::MessageGetClimbInfo told;
    told.tower.stageTmplId = floorList;
    told.tower.hpMap[account.getCurrentGameAvatar()->getId()] = health;
    account.tower().handle_getClimbInfo(told);
    account.tower().getClimbTower()->inBattle = true;
}

}  // namespace

bool isInTower(uint32_t stageId) {
    return std::ranges::any_of(floorLists(), [&](const auto& floors) {
        return std::ranges::count(floors.second->stageList, stageId, &qd::ClimbStage::stageId) > 0;
    });
}

Climbers::Climbers(int count) : health(count, qd::GameClimbTower::fullHp) {}

bool Climbers::haveFallen() const {
    return std::ranges::none_of(health, [](int left) { return left > 0; });
}

bool Climbers::begin(size_t climber, int level) {
    if (health[climber] <= 0) return false;
    send(health[climber], hardestListFor(level ? level : int(qd::getCurrentGameAccount()->getLevel())));
    return true;
}

void Climbers::end(size_t climber, const BattleWatch::Outcome& floor) {
    health[climber] = floor.won ? int(floor.health * qd::GameClimbTower::fullHp) : 0;
    qd::getCurrentGameAccount()->tower().leaveBattle();
}

void Climbers::sendFresh() { send(qd::GameClimbTower::fullHp, 0); }
