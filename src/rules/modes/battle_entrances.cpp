// How each kind of battle is asked for, and how its result is handed in.
#include <algorithm>

#include "core/GameObjectManager.h"
#include "rules/registration.h"
#include "world/BattleRequests.h"
#include "world/instance/BattleEntranceData.h"
#include "world/instance/GameInstance.h"
#include "world/strategies.h"

namespace qd {

namespace {

constexpr int mostStars = 3;
constexpr int notTold = -1;

// One star for winning, and one for each of the stage's conditions; all of them where it has none.
uint32_t countStars(const GameInstance& instance, bool isWin) {
    if (!isWin) return 0;
    if (instance.getStageTemplate()->starEvaluations.empty()) return mostStars;
    return std::min(mostStars, instance.getStarEvaluationFinishCount() + 1);
}

// False when the battle is gone already.
bool addStageResult(BattleEntranceData& end) {
    const auto instance = findObject<GameInstance>(end.instanceId);
    if (!instance) return false;
    end.star = countStars(*instance, end.isWin);
    end.limit.clear();
    for (const LimitKillEntry& kill : instance->getLimitKills())
        if (kill.state == LimitKillEntry::DONE) end.limit.push_back(kill.monsterId);
    end.monsterList = instance->getKilledFleeMonsters();
    return true;
}

// The stages of the map.
struct OrdinaryBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        if (auto* server = BattleRequests::get()) server->startStage(battle.stageId, 0, notTold);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        BattleEntranceData end = battle;
        auto* server = BattleRequests::get();
        if (!server || !addStageResult(end)) return;
        end.actId = 0;
        end.score = end.attacked = end.combo = notTold;
        server->endStage(end);
    }
};

}  // namespace

void registerBattleEntranceLogics() {
    auto& entrances = Strategies<BattleEntranceLogic>::getInstance();
    entrances.add<OrdinaryBattleEntranceLogic>("OrdinaryBattleEntranceLogic");
}

}  // namespace qd
