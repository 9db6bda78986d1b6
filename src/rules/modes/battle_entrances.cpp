// How each kind of battle is asked for, and how its result is handed in.
#include <algorithm>

#include "account/GameAccount.h"
#include "account/tower/AccountTower.h"
#include "core/GameObjectManager.h"
#include "rules/modes/battle_course.h"
#include "rules/registration.h"
#include "world/BattleRequests.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

constexpr int mostStars = 3;
// Stands in a request for a figure that this kind of battle doesn't report.
constexpr int notTold = -1;

// Bit 0 is the win itself, and each finished condition sets the bit of its index. A win with
// conditions 1 and 2 finished gives 1 + 2 + 4 = 7, with condition 2 alone 1 + 4 = 5. A loss gives
// 0 whatever was finished.
uint32_t markStars(const GameInstance& instance, bool isWin) {
    uint32_t marks = isWin;
    for (const auto& star : instance.getGameInstanceStarEvaluationList())
        if (isWin && star->isFinished()) marks |= 1u << star->getStarEvaluationTemplate()->index;
    return marks;
}

// The stages of the map.
struct OrdinaryBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        BattleRequests::get().startStage(battle.stageId, 0, notTold);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        BattleEntranceData end = battle;
        if (!addStageResult(end)) return;
        // Map stages belong to no activity, so the id and the figures are overwritten here in case
        // the caller's data still holds some.
        end.actId = 0;
        end.score = end.attacked = end.combo = notTold;
        BattleRequests::get().endStage(end);
    }

    int costOf(const GameStage& stage, bool won) const override { return costOfStage(stage, won); }
    bool canPlayAgain(GameStage& stage, bool won) const override { return isLeftToday(stage, won); }
};

// The day's trials. Only the trial knows how many are left, and who loses one has lost nothing.
struct ElementBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        // A trial is asked for by its group and its place in it, not by a stage id.
        BattleRequests::get().startElementInstance(battle.stageGroupId, battle.stageIndex);
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        BattleEntranceData end = battle;
        // A run that is already gone is not handed in at all.
        if (addStageResult(end)) BattleRequests::get().endElementInstance(end);
    }

    // Passes a win on to the stage's price and makes a loss free, whatever failure price the
    // template holds.
    int costOf(const GameStage& stage, bool won) const override { return won ? costOfStage(stage, won) : 0; }
};

// The floor's clock begins once the player has read of it.
uint32_t timeOnTheClock(const GameAccount& account, const BattleEntranceData& end) {
    const auto run = findObject<GameInstance>(end.instanceId);
    const GameClimbTower* tower = account.tower().getClimbTower();
    // The limit is in seconds and the countdown in milliseconds. With a limit of 90 and 20000
    // left, the time is 90 * 1000 - 20000 = 70000. It is 0 when the run or the tower can't be
    // found.
    return run && tower ? uint32_t(tower->getBattleTime() * 1000 - run->getCountdownRemaining()) : 0;
}

// A floor of the tower. Who leaves it by the pause screen has lost nothing.
struct ClimbBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData& battle) const override {
        const auto* account = getCurrentGameAccount();
        const Id hero = account->getCurrentGameAvatar()->getId();
        // The hero starts with the hp that the tower keeps for it, so damage carries over from
        // floor to floor.
        BattleRequests::get().startClimb(hero, uint32_t(account->tower().hpOf(hero)));
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        // A cancelled battle returns before anything is collected, so no request is sent.
        if (battle.cancel) return;
        const auto* account = getCurrentGameAccount();
        const GameAvatar* avatar = account->getCurrentGameAvatar();
        BattleEntranceData end = battle;
        end.avatarId = avatar->getId();
        // The remaining share of hp is scaled to the tower's own full value and cut to a whole
        // number: half the hp becomes half of fullHp. A loss reports 0.
        end.hp = end.isWin ? uint32_t(avatar->getHpPercent() * GameClimbTower::fullHp) : 0;
        end.fightTime = timeOnTheClock(*account, end);
        // Counted afresh from the selected partners, so a number already in the data isn't added
        // to.
        end.reviveCount = 0;
        for (const GamePartner* partner : account->getSelectedPartners()) end.reviveCount += partner->subvertCount;
        BattleRequests::get().endClimb(end);
    }
};

}  // namespace

int starsOfWin(const GameInstance& won) {
    // A stage without conditions gives all three stars for the win.
    if (won.getStageTemplate()->starEvaluations.empty()) return mostStars;
    // One finished condition makes two stars. Three finished would make four, which is capped at
    // three. The function doesn't check that the run was won; addStageResult does so before
    // calling.
    return std::min(mostStars, won.getStarEvaluationFinishCount() + 1);
}

// The amounts come straight from the stage's template. Whether a loss is charged at all is up to
// the entrance logic that calls this.
int costOfStage(const GameStage& stage, bool won) {
    const StageTemplate& rules = *stage.getTemplate();
    return won ? rules.consumeResourceAmount : rules.failConsumeResourceAmount;
}

// The battle that just ends is still among those of the day.
bool isLeftToday(GameStage& stage, bool won) {
    // A count of -1 means no limit. Since the present battle is still counted, 1 means none is
    // left after it, and 2 allows one more. A lamp stage can't be repeated once won, whatever the
    // count says.
    const int left = stage.getCurCanBattleCount();
    return !(won && stage.getTemplate()->isLamp()) && (left == -1 || left > 1);
}

// Overwrites the stars, their marks, the limited kills and the monsters that fled, and leaves the
// other fields to the caller. When the run is gone, nothing is changed.
bool addStageResult(BattleEntranceData& end) {
    const auto instance = findObject<GameInstance>(end.instanceId);
    if (!instance) return false;
    end.star = end.isWin ? starsOfWin(*instance) : 0;
    end.starMarks = markStars(*instance, end.isWin);
    // Emptied first, because the copy may bring kills along and the loop only appends.
    end.limit.clear();
    // Limited kills in any state but DONE are left out.
    for (const LimitKillEntry& kill : instance->getLimitKills())
        if (kill.state == LimitKillEntry::DONE) end.limit.push_back(kill.monsterId);
    end.monsterList = instance->getKilledFleeMonsters();
    return true;
}

void registerBattleEntranceLogics() {
    auto& entrances = Strategies<BattleEntranceLogic>::getInstance();
    entrances.add<OrdinaryBattleEntranceLogic>("OrdinaryBattleEntranceLogic");
    entrances.add<ElementBattleEntranceLogic>("ElementBattleEntranceLogic");
    entrances.add<ClimbBattleEntranceLogic>("ClimbBattleEntranceLogic");
}

}  // namespace qd
