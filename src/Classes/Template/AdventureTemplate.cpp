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
    row.ints("stageId", stage.stageId, "weight", stage.weight, "suppressTmplId", stage.suppressTmplId);
    row.nums("recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, AdventureDifficultyTemplate& difficulty) {
    row.ints("tmplId", difficulty.tmplId, "level", difficulty.level, "stageLevel", difficulty.stageLevel,
             "itemLevel", difficulty.itemLevel, "monsterRewardId", difficulty.monsterRewardId);
    row.texts("name", difficulty.name, "description", difficulty.description);
    row.uints("type", difficulty.type, "monsterEnergy", difficulty.monsterEnergy, "bossEnergy", difficulty.bossEnergy,
              "monsterExp", difficulty.monsterExp, "bossExp", difficulty.bossExp,
              "randomMonsterId", difficulty.randomMonsterId, "randomItemId", difficulty.randomItemId,
              "randomRate", difficulty.randomRate);
    row.nums("difficultRatio", difficulty.difficultRatio);
    row.rows("monsterStageList", difficulty.monsterStageList);
    row.each("bossStageList", [&](Row entry) {
        StageWeight& stage = difficulty.bossStageList.emplace_back();
        read(entry, stage);
        entry.ints("bossRewardId", stage.bossRewardId);
        entry.refers<ActivityRewardTemplate>("bossRewardId");
    });
    row.refers<ActivityRewardTemplate>("monsterRewardId");
    row.refers<MonsterTemplate>("randomMonsterId");
    row.refers<ItemTemplate>("randomItemId");
}

void read(Row row, AdventureDrop& drop) {
    row.ints("tmplId", drop.tmplId, "count", drop.count);
    row.flags("isSpecial", drop.isSpecial);
    row.refers<ItemTemplate>("tmplId");
}

void read(Row row, AdventureTemplate& adventure) {
    row.ints("tmplId", adventure.tmplId, "level", adventure.level);
    row.texts("name", adventure.name, "description", adventure.description, "icon", adventure.icon);
    adventure.avatarLevel = adventure.level;
    row.uints("avatarLevel", adventure.avatarLevel);
    row.values("difficultyList", "difficultyId", adventure.difficultyList);
    row.rows("dropTableList", adventure.dropTableList);
    row.refersIn<AdventureDifficultyTemplate>("difficultyList", "difficultyId");
}

void read(Row row, RankRewardTime& time) {
    row.ints("week", time.week, "hour", time.hour);
}

void read(Row row, ClimbReward& reward) {
    row.ints("min", reward.min, "max", reward.max, "rewardId", reward.rewardId, "mailId", reward.mailId);
    row.texts("icon", reward.icon);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, ClimbTowerTemplate& tower) {
    row.ints("tmplId", tower.tmplId, "resetEveryDayTime", tower.resetEveryDayTime,
             "partnerLifeCount", tower.partnerLifeCount, "bigRewardId", tower.bigRewardId,
             "bigRewardRate", tower.bigRewardRate, "bigRewardLine", tower.bigRewardLine, "scoreBase", tower.scoreBase,
             "scoreConst", tower.scoreConst, "climbTraderId", tower.climbTraderId, "battleTime", tower.battleTime);
    row.texts("name", tower.name, "description", tower.description);
    row.reals("scoreRevivePartner", tower.scoreRevivePartner);
    row.rows("rankRewardTimeList", tower.rankRewardTimeList);
    row.rows("rankRewardList", tower.rankRewardList);
    row.refers<ActivityRewardTemplate>("bigRewardId");
    row.refers<ShopTemplate>("climbTraderId");
}

void read(Row row, ClimbStage& stage) {
    row.ints("stageId", stage.stageId, "stageLevel", stage.stageLevel, "monsterDictLevel", stage.monsterDictLevel,
             "rewardId", stage.rewardId, "firstRewardId", stage.firstRewardId, "suppressTmplId", stage.suppressTmplId);
    row.flags("isBoss", stage.isBoss);
    row.nums("difficultRatio", stage.difficultRatio, "recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<ActivityRewardTemplate>("rewardId", "firstRewardId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ClimbStageTemplate& floors) {
    row.ints("tmplId", floors.tmplId, "level", floors.level);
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
