// How the battles of activities and adventures are asked for, and how their results are handed in.
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "core/GameObjectManager.h"
#include "rules/modes/battle_course.h"
#include "rules/registration.h"
#include "world/BattleRequests.h"
#include "world/GameWorld.h"
#include "world/instance/BattleEntranceData.h"
#include "world/instance/GameInstance.h"
#include "world/strategies.h"

namespace qd {

namespace {

// A daily activity or a competition, whose battles may be told by a score.
struct ActivityBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        if (auto* server = BattleRequests::get()) server->startStage(battle.stageId, battle.actId, battle.actType);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        BattleEntranceData end = battle;
        auto* server = BattleRequests::get();
        const auto* account = getCurrentGameAccount();
        if (!server || !account || !addStageResult(end)) return;
        const GameStage* stage = account->getGameStageByTmplId(battle.stageId);
        end.actId = stage ? stage->actId : 0;
        end.attacked = end.combo = -1;
        server->endStage(end);
    }

    int costOf(const GameStage& stage, bool won) const override { return costOfStage(stage, won); }
    // The common ones of the first kind.
    bool leavesChest(const GameStage& stage) const override {
        const auto* activity = getTemplate<ActivityTemplate>(stage.actId);
        return !activity || (activity->type == 0 && activity->subType == 1);
    }
};

const AdventureDifficultyTemplate* rulesOfWalk() {
    const auto* account = getCurrentGameAccount();
    return account ? getTemplate<AdventureDifficultyTemplate>(account->adventure().getCurrentDifficultyId()) : nullptr;
}

// An adventure's battles. Who loses one has lost nothing, and the server doesn't hear of it.
struct ActivityMonsterBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        if (auto* server = BattleRequests::get()) server->monsterAdventure(battle.adventureId, battle.stageId);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        auto* server = BattleRequests::get();
        const auto* account = getCurrentGameAccount();
        const auto instance = findObject<GameInstance>(battle.instanceId);
        if (!server || !account || !instance || !battle.isWin) return;
        BattleEntranceData end = battle;
        end.adventureId = account->adventure().getCurrentAdventureId();
        end.monsterList = instance->getKilledFleeMonsters();
        server->endAdventure(end);
    }

    int costOf(const GameStage&, bool won) const override {
        const auto* rules = won ? rulesOfWalk() : nullptr;
        return rules ? int(rules->monsterEnergy) : 0;
    }
};

struct ActivityBossBattleEntranceLogic : ActivityMonsterBattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        if (auto* server = BattleRequests::get()) server->bossAdventure(battle.adventureId);
    }

    int costOf(const GameStage&, bool won) const override {
        const auto* rules = won ? rulesOfWalk() : nullptr;
        return rules ? int(rules->bossEnergy) : 0;
    }
};

}  // namespace

void registerActivityEntrances() {
    auto& entrances = Strategies<BattleEntranceLogic>::getInstance();
    entrances.add<ActivityBattleEntranceLogic>("ActivityBattleEntranceLogic");
    entrances.add<ActivityMonsterBattleEntranceLogic>("ActivityMonsterBattleEntranceLogic");
    entrances.add<ActivityBossBattleEntranceLogic>("ActivityBossBattleEntranceLogic");
}

}  // namespace qd
