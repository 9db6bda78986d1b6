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
    // The activity goes along with the stage, so the request names the stage, the activity's id
    // and its type as they stand in the entrance data.
    void enterInstance(const BattleEntranceData& battle) const override {
        BattleRequests::get().startStage(battle.stageId, battle.actId, battle.actType);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        // The data handed in is const, so the result is filled into a copy. addStageResult returns
        // false when the run can't be found by its id, and then nothing is sent.
        BattleEntranceData end = battle;
        if (!addStageResult(end)) return;
        const GameStage* stage = getCurrentGameAccount()->getGameStageByTmplId(battle.stageId);
        // The activity's id is taken from the account's own stage, not from the caller. It is 0
        // when the account doesn't know the stage.
        end.actId = stage ? stage->actId : 0;
        // Only these two are blanked. The score stays as the caller gave it, whereas an ordinary
        // stage overwrites it too.
        end.attacked = end.combo = -1;
        BattleRequests::get().endStage(end);
    }

    int costOf(const GameStage& stage, bool won) const override { return costOfStage(stage, won); }
    // The common ones of the first kind.
    bool leavesChest(const GameStage& stage) const override {
        // A stage whose activity has no template counts as leaving a chest. With a template, both
        // type 0 and subType 1 are needed.
        const auto* activity = getTemplate<ActivityTemplate>(stage.actId);
        return !activity || (activity->type == 0 && activity->subType == 1);
    }
};

// Can return null when there is no template for the current difficulty, so both costOf methods
// check it before reading the energy.
const AdventureDifficultyTemplate* rulesOfWalk() {
    return getTemplate<AdventureDifficultyTemplate>(getCurrentGameAccount()->adventure().getCurrentDifficultyId());
}

// An adventure's battles. Who loses one has lost nothing, and the server doesn't hear of it.
struct ActivityMonsterBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        BattleRequests::get().monsterAdventure(battle.adventureId, battle.stageId);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        const auto instance = findObject<GameInstance>(battle.instanceId);
        if (!instance || !battle.isWin) return;
        BattleEntranceData end = battle;
        // The account's current adventure replaces the id that came with the battle, and the
        // monsters that fled are read from the run, which must therefore still exist here.
        end.adventureId = getCurrentGameAccount()->adventure().getCurrentAdventureId();
        end.monsterList = instance->getKilledFleeMonsters();
        BattleRequests::get().endAdventure(end);
    }

    int costOf(const GameStage&, bool won) const override {
        // A loss skips the lookup and costs 0. A win without a template costs 0 as well.
        const auto* rules = won ? rulesOfWalk() : nullptr;
        return rules ? int(rules->monsterEnergy) : 0;
    }
};

// Differs from the monster battle in its request and its energy. The end is handed in by the
// inherited exitInstance, so a change there affects both.
struct ActivityBossBattleEntranceLogic : ActivityMonsterBattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        BattleRequests::get().bossAdventure(battle.adventureId);
    }

    int costOf(const GameStage&, bool won) const override {
        const auto* rules = won ? rulesOfWalk() : nullptr;
        return rules ? int(rules->bossEnergy) : 0;
    }
};

}  // namespace

// The names registered here are the ones that kindOfBattle and reportStageEnd look up, so a
// renamed entry has to be renamed in the data that carries it too.
void registerActivityEntrances() {
    auto& entrances = Strategies<BattleEntranceLogic>::getInstance();
    entrances.add<ActivityBattleEntranceLogic>("ActivityBattleEntranceLogic");
    entrances.add<ActivityMonsterBattleEntranceLogic>("ActivityMonsterBattleEntranceLogic");
    entrances.add<ActivityBossBattleEntranceLogic>("ActivityBossBattleEntranceLogic");
}

}  // namespace qd
