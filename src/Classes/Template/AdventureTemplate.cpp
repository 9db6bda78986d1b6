#include "Classes/Template/AdventureTemplate.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, StageWeight& stage) {
    row.FIELDS(stage.stageId, stage.weight, stage.suppressTmplId);
    row.number("recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, AdventureDifficultyTemplate& difficulty) {
    row.FIELDS(difficulty.tmplId, difficulty.level, difficulty.stageLevel, difficulty.itemLevel,
               difficulty.monsterRewardId, difficulty.name, difficulty.description);
    row.natural("type", difficulty.type);
    row.natural("monsterEnergy", difficulty.monsterEnergy);
    row.natural("bossEnergy", difficulty.bossEnergy);
    row.natural("monsterExp", difficulty.monsterExp);
    row.natural("bossExp", difficulty.bossExp);
    row.natural("randomMonsterId", difficulty.randomMonsterId);
    row.natural("randomItemId", difficulty.randomItemId);
    row.natural("randomRate", difficulty.randomRate);
    row.number("difficultRatio", difficulty.difficultRatio);
    row.rows("monsterStageList", difficulty.monsterStageList);
    row.each("bossStageList", [&](Row entry) {
        StageWeight& stage = difficulty.bossStageList.emplace_back();
        read(entry, stage);
        entry.integer("bossRewardId", stage.bossRewardId);
        entry.refers<ActivityRewardTemplate>("bossRewardId");
    });
    row.refers<ActivityRewardTemplate>("monsterRewardId");
    row.refers<MonsterTemplate>("randomMonsterId");
    row.refers<ItemTemplate>("randomItemId");
}

void read(Row row, AdventureDrop& drop) {
    row.FIELDS(drop.tmplId, drop.count, drop.isSpecial);
    row.refers<ItemTemplate>("tmplId");
}

void read(Row row, AdventureTemplate& adventure) {
    row.FIELDS(adventure.tmplId, adventure.level, adventure.name, adventure.description, adventure.icon);
    adventure.avatarLevel = adventure.level;
    row.natural("avatarLevel", adventure.avatarLevel);
    row.values("difficultyList", "difficultyId", adventure.difficultyList);
    row.rows("dropTableList", adventure.dropTableList);
    row.refersIn<AdventureDifficultyTemplate>("difficultyList", "difficultyId");
}

void read(Row row, RankRewardTime& time) { row.FIELDS(time.week, time.hour); }

void read(Row row, ClimbReward& reward) {
    row.FIELDS(reward.min, reward.max, reward.rewardId, reward.mailId, reward.icon);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, ClimbTowerTemplate& tower) {
    row.FIELDS(tower.tmplId, tower.resetEveryDayTime, tower.partnerLifeCount, tower.bigRewardId, tower.bigRewardRate,
               tower.bigRewardLine, tower.scoreBase, tower.scoreConst, tower.climbTraderId, tower.battleTime,
               tower.name, tower.description, tower.scoreRevivePartner);
    row.rows("rankRewardTimeList", tower.rankRewardTimeList);
    row.rows("rankRewardList", tower.rankRewardList);
    row.refers<ActivityRewardTemplate>("bigRewardId");
    row.refers<ShopTemplate>("climbTraderId");
}

void read(Row row, ClimbStage& stage) {
    row.FIELDS(stage.stageId, stage.stageLevel, stage.monsterDictLevel, stage.rewardId, stage.firstRewardId,
               stage.suppressTmplId, stage.isBoss, stage.difficultRatio);
    row.number("recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<ActivityRewardTemplate>("rewardId", "firstRewardId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ClimbStageTemplate& floors) {
    row.FIELDS(floors.tmplId, floors.level);
    row.rows("stageList", floors.stageList);
}

}  // namespace qd

void LoadAllAdventureTemplates() {
    using namespace qd;
    loadTable<AdventureDifficultyTemplate>("template/tpl_adventureDifficulty.json") &&
        loadTable<AdventureTemplate>("template/tpl_adventure.json");
}

void LoadAllClimbTowerTemplates() {
    using namespace qd;
    loadTable<ClimbTowerTemplate>("template/tpl_climbTower.json", {ErrorLog, "tpl_climbTower.json"}) &&
        loadTable<ClimbStageTemplate>("template/tpl_climbStage.json", {ErrorLog, "tpl_climbStage.json"});
}
