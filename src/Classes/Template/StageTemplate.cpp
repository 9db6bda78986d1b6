#include "Classes/Template/StageTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, CopyWeightTemplate& weight) {
    row.ints("copyNum", weight.copyNum, "weight", weight.weight);
}

void read(Row row, StageReward& reward) {
    row.ints("resourceType", reward.resourceType, "resourceAmountDictId", reward.resourceAmountDictId);
    row.refers<CommonDictTemplate>("resourceAmountDictId");
}

void read(Row row, StageDropDeclarationTemplate& drop) {
    row.ints("monsterId", drop.monsterId, "numLimit", drop.numLimit, "dropTmplId", drop.dropTmplId);
}

void read(Row row, StarEvaluationTemplate& star) {
    row.ints("index", star.index);
    row.texts("evaluatName", star.evaluatName, "logicType", star.logicType);
    row.params("paramsObj", star.params);
}

void read(Row row, LimitKill& limit) {
    row.ints("monsterId", limit.monsterId, "count", limit.count, "second", limit.second, "itemId", limit.itemId);
    row.refers<MonsterTemplate>("monsterId");
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, StageTemplate& stage) {
    row.ints("tmplId", stage.tmplId, "tmpChapterTmplId", stage.tmpChapterTmplId, "lockStageId", stage.lockStageId,
             "frontLockStageId", stage.frontLockStageId, "difficultyType", stage.difficultyType, "posX", stage.posX,
             "posY", stage.posY, "starX", stage.starX, "starY", stage.starY,
             "plotInstanceTmplId", stage.plotInstanceTmplId, "generalInstanceTmplId", stage.generalInstanceTmplId,
             "minLevel", stage.minLevel, "maxLevel", stage.maxLevel, "levelMode", stage.levelMode,
             "stageLevel", stage.stageLevel, "maxStarNum", stage.maxStarNum, "castTimeDictId", stage.castTimeDictId,
             "castBeforeLevel", stage.castBeforeLevel, "reviveCount", stage.reviveCount, "count", stage.count,
             "consumeResourceType", stage.consumeResourceType, "consumeResourceAmount", stage.consumeResourceAmount,
             "failConsumeResourceAmount", stage.failConsumeResourceAmount, "rewardAllExp", stage.rewardAllExp,
             "minAllCopyNum", stage.minAllCopyNum, "maxAllCopyNum", stage.maxAllCopyNum,
             "goldNumByOneCopy", stage.goldNumByOneCopy, "finishGoldCopy", stage.finishGoldCopy,
             "finishChestTmplId", stage.finishChestTmplId, "firstRewardTmplId", stage.firstRewardTmplId,
             "highRewardCounter", stage.highRewardCounter, "highRewardDropTmplId", stage.highRewardDropTmplId,
             "stageTime", stage.stageTime, "stageBeginCutScene", stage.stageBeginCutScene,
             "randomEffectId", stage.randomEffectId);
    row.texts("name", stage.name, "description", stage.description, "actionName", stage.actionName,
              "functionOpenDesc", stage.functionOpenDesc);
    row.flags("notDropItem", stage.notDropItem, "castElite", stage.castElite);
    stage.monsterDictLevel = stage.stageLevel;
    row.ints("monsterDictLevel", stage.monsterDictLevel);
    row.rows("copyWeightTable", stage.copyWeightTable);
    row.values("enemyTable", "monsterId", stage.enemyTable);
    row.pairsFirst("enemyCastMap", "monsterId", "castBeforeLevel", stage.enemyCastMap);
    row.values("dropItemTable", "dropItemId", stage.dropItemTable);
    row.rows("rewardTable", stage.rewardTable);
    row.rows("starEvaluations", stage.starEvaluations);
    row.rows("starEvaluations", stage.dropDeclarations);
    row.rows("limitKill", stage.limitKill);
    row.refers<StageChapterTemplate>("tmpChapterTmplId");
    row.refers<StageTemplate>("lockStageId", "frontLockStageId");
    row.refers<CutSceneTemplate>("stageBeginCutScene");
    row.refers<DropListTempLate>("finishChestTmplId", "highRewardDropTmplId");
    row.refers<RandomEffectTemplate>("randomEffectId");
    row.refers<CommonDictTemplate>("castTimeDictId");
    row.refersIn<MonsterTemplate>("enemyTable", "monsterId");
    row.refersIn<MonsterTemplate>("enemyCastMap", "monsterId");
    row.refersIn<ItemTemplate>("dropItemTable", "dropItemId");
}

void read(Row row, StageInfo& info) {
    row.ints("stageTmplId", info.stageTmplId, "suppressTmplId", info.suppressTmplId);
    row.nums("recommendFight", info.recommendFight);
    row.refers<StageTemplate>("stageTmplId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, StageChapterTemplate& chapter) {
    row.ints("tmplId", chapter.tmplId, "index", chapter.index);
    row.texts("name", chapter.name, "desc", chapter.desc, "routeResName", chapter.routeResName);
    row.nums("difficultRatio", chapter.difficultRatio);
    row.rows("stageChapter", chapter.stageChapter);
    row.each("eliteStageChapter", [&](Row entry) {
        read(entry, chapter.eliteStageChapter.emplace_back());
        if (auto id = entry.id("generalStageTmplId")) chapter.generalStageTmplIds.push_back(*id);
        entry.refers<StageTemplate>("generalStageTmplId");
    });
}

void read(Row row, EffectWeight& weight) {
    row.ints("effectInfoTmplId", weight.effectInfoTmplId, "weight", weight.weight, "group", weight.group);
    row.refers<EffectInfoTemplate>("effectInfoTmplId");
}

void read(Row row, RandomEffectTemplate& effects) {
    row.ints("tmplId", effects.tmplId, "minEffectNum", effects.minEffectNum, "maxEffectNum", effects.maxEffectNum);
    row.rows("effectWeightList", effects.effectWeightList);
}

}  // namespace qd

void LoadAllStageTemplates() { qd::loadTable<qd::StageTemplate>("template/tpl_stage.json"); }
void LoadAllStageChapterTemplates() { qd::loadTable<qd::StageChapterTemplate>("template/tpl_stagechapter.json"); }

void LoadAllRandomEffectTemplate() {
    qd::loadTable<qd::RandomEffectTemplate>("template/tpl_randomEffect.json", {base::log, "tpl_randomEffect.json"});
}
