// How a guild's raid is asked for, and how its boss's wounds are handed in.
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "rules/registration.h"
#include "world/BattleRequests.h"
#include "world/GameWorld.h"
#include "world/instance/BattleEntranceData.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace qd {

namespace {

// Null for an account without a guild, which the callers test for.
GameGuild* ownGuild() { return getCurrentGameAccount()->guild().getGameGuild(); }

// A boss that has come and isn't there any more is beaten; one that never came is as it was.
void noteWounds(GameGuildStage& stage, Id instanceId) {
    const auto instance = findObject<GameInstance>(instanceId);
    GameScene* scene = instance ? instance->getCurrentScene() : nullptr;
    // With the instance or its scene gone there is nothing to read, and the stage keeps the hit
    // points it had.
    if (!scene) return;
    for (auto& [tmplId, left] : stage.monsters) {
        const GameMonster* alive = nullptr;
        // The first living monster of the template counts; others of the same kind don't change
        // the result.
        for (const auto& monster : scene->getGameMonsterList())
            if (!alive && monster->isLive() && monster->getTemplate()->tmplId == tmplId) alive = monster.get();
        // A boss with 5000 left that stands at 1200 is noted with 1200. One that has spawned and
        // isn't found alive gets 0, and one that hasn't spawned keeps its 5000.
        if (alive)
            left.hp = alive->getHp();
        else if (left.spawned)
            left.hp = 0;
    }
}

GameGuildStage* claimedStage(const BattleEntranceData& battle) {
    GameGuild* guild = ownGuild();
    return guild ? guild->findStage(battle.chapterId, int(battle.stageIndex)) : nullptr;
}

struct GuildBattleEntranceLogic : BattleEntranceLogic {
    // Never below 0: a claim that ended at 100 gives 0 at second 130. A stage that isn't found
    // gives 0 as well, not an empty value.
    std::optional<int64_t> secondsToChoose(const BattleEntranceData& battle) const override {
        const GameGuildStage* stage = claimedStage(battle);
        return stage ? std::max<int64_t>(0, stage->claim.endPrepareTime - serverSeconds()) : 0;
    }

    void enterInstance(const BattleEntranceData& battle) const override {
        GameGuildStage* stage = claimedStage(battle);
        if (!stage) return;
        // Not null here, since claimedStage finds a stage just through the same guild.
        GameGuild* guild = ownGuild();
        // exitInstance takes its stage from here and not from the entrance data, so this has to be
        // set before the battle ends.
        guild->setFightingStage(*stage);
        // The time to choose is over once the battle is entered; secondsToChoose gives 0 from now
        // on.
        stage->claim.endPrepareTime = 0;
        BattleRequests::get().challengeGuildStage(guild->getStringId(), stage->getChapterId(),
                                                  uint32_t(stage->getTemplate().stageId), stage->getIndex());
    }

    void exitInstance(const BattleEntranceData& battle) const override {
        GameGuild* guild = ownGuild();
        GameGuildStage* stage = guild ? guild->getFightingStage() : nullptr;
        if (!stage) return;
        // Must come before noteWounds, which overwrites the hit points that the last percentage is
        // to be kept from.
        stage->saveLastPercent();
        // A cancelled battle leaves the boss's hit points as they were, but its end is still
        // reported below.
        if (!battle.cancel) noteWounds(*stage, battle.instanceId);
        // The entrance data is read-only, so the guild and stage are filled into a copy; the other
        // fields, such as cancel, go along unchanged.
        BattleEntranceData end = battle;
        end.guildId = guild->getStringId();
        end.chapterId = stage->getChapterId();
        end.stageId = uint32_t(stage->getTemplate().stageId);
        end.stageIndex = stage->getIndex();
        BattleRequests::get().endGuildStage(end, &stage->monsters);
    }

    std::string costOfLeaving(const GameStage&) const override { return getUIString("UI_RAID_GIVE_UP"); }
    bool endsWithReport() const override { return true; }
};

}  // namespace

void registerRaidEntrance() {
    Strategies<BattleEntranceLogic>::getInstance().add<GuildBattleEntranceLogic>("GuildBattleEntranceLogic");
}

}  // namespace qd
