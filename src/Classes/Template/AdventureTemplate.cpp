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
    row.integer("stageId", stage.stageId);
    row.integer("weight", stage.weight);
    row.integer("suppressTmplId", stage.suppressTmplId);
    row.number("recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, AdventureDifficultyTemplate& difficulty) {
    row.integer("tmplId", difficulty.tmplId);
    row.integer("level", difficulty.level);
    row.integer("stageLevel", difficulty.stageLevel);
    row.integer("itemLevel", difficulty.itemLevel);
    row.integer("monsterRewardId", difficulty.monsterRewardId);
    row.text("name", difficulty.name);
    row.text("description", difficulty.description);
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
    row.integer("tmplId", drop.tmplId);
    row.integer("count", drop.count);
    row.flag("isSpecial", drop.isSpecial);
    row.refers<ItemTemplate>("tmplId");
}

void read(Row row, AdventureTemplate& adventure) {
    row.integer("tmplId", adventure.tmplId);
    row.integer("level", adventure.level);
    row.text("name", adventure.name);
    row.text("description", adventure.description);
    row.text("icon", adventure.icon);
    adventure.avatarLevel = adventure.level;
    row.natural("avatarLevel", adventure.avatarLevel);
    row.values("difficultyList", "difficultyId", adventure.difficultyList);
    row.rows("dropTableList", adventure.dropTableList);
    row.refersIn<AdventureDifficultyTemplate>("difficultyList", "difficultyId");
}

void read(Row row, RankRewardTime& time) {
    row.integer("week", time.week);
    row.integer("hour", time.hour);
}

void read(Row row, ClimbReward& reward) {
    row.integer("min", reward.min);
    row.integer("max", reward.max);
    row.integer("rewardId", reward.rewardId);
    row.integer("mailId", reward.mailId);
    row.text("icon", reward.icon);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, ClimbTowerTemplate& tower) {
    row.integer("tmplId", tower.tmplId);
    row.integer("resetEveryDayTime", tower.resetEveryDayTime);
    row.integer("partnerLifeCount", tower.partnerLifeCount);
    row.integer("bigRewardId", tower.bigRewardId);
    row.integer("bigRewardRate", tower.bigRewardRate);
    row.integer("bigRewardLine", tower.bigRewardLine);
    row.integer("scoreBase", tower.scoreBase);
    row.integer("scoreConst", tower.scoreConst);
    row.integer("climbTraderId", tower.climbTraderId);
    row.integer("battleTime", tower.battleTime);
    row.text("name", tower.name);
    row.text("description", tower.description);
    row.fraction("scoreRevivePartner", tower.scoreRevivePartner);
    row.rows("rankRewardTimeList", tower.rankRewardTimeList);
    row.rows("rankRewardList", tower.rankRewardList);
    row.refers<ActivityRewardTemplate>("bigRewardId");
    row.refers<ShopTemplate>("climbTraderId");
}

void read(Row row, ClimbStage& stage) {
    row.integer("stageId", stage.stageId);
    row.integer("stageLevel", stage.stageLevel);
    row.integer("monsterDictLevel", stage.monsterDictLevel);
    row.integer("rewardId", stage.rewardId);
    row.integer("firstRewardId", stage.firstRewardId);
    row.integer("suppressTmplId", stage.suppressTmplId);
    row.flag("isBoss", stage.isBoss);
    row.number("difficultRatio", stage.difficultRatio);
    row.number("recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<ActivityRewardTemplate>("rewardId", "firstRewardId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ClimbStageTemplate& floors) {
    row.integer("tmplId", floors.tmplId);
    row.integer("level", floors.level);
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
