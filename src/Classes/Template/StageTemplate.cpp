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

void read(Row row, CopyWeightTemplate& weight) { row.FIELDS(weight.copyNum, weight.weight); }

void read(Row row, StageReward& reward) {
    row.FIELDS(reward.resourceType, reward.resourceAmountDictId);
    row.refers<CommonDictTemplate>("resourceAmountDictId");
}

void read(Row row, StageDropDeclarationTemplate& drop) { row.FIELDS(drop.monsterId, drop.numLimit, drop.dropTmplId); }

void read(Row row, StarEvaluationTemplate& star) {
    row.FIELDS(star.index, star.evaluatName, star.logicType);
    row.params("paramsObj", star.params);
}

void read(Row row, LimitKill& limit) {
    row.FIELDS(limit.monsterId, limit.count, limit.second, limit.itemId);
    row.refers<MonsterTemplate>("monsterId");
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, StageTemplate& stage) {
    row.FIELDS(stage.tmplId, stage.tmpChapterTmplId, stage.lockStageId, stage.frontLockStageId, stage.difficultyType);
    row.integer("posX", stage.posX);
    row.integer("posY", stage.posY);
    row.integer("starX", stage.starX);
    row.integer("starY", stage.starY);
    row.FIELDS(stage.plotInstanceTmplId, stage.generalInstanceTmplId, stage.minLevel, stage.maxLevel, stage.levelMode,
               stage.stageLevel, stage.maxStarNum, stage.castTimeDictId, stage.castBeforeLevel, stage.reviveCount,
               stage.count, stage.consumeResourceType, stage.consumeResourceAmount, stage.failConsumeResourceAmount,
               stage.rewardAllExp, stage.minAllCopyNum, stage.maxAllCopyNum);
    row.integer("goldNumByOneCopy", stage.goldNumByOneCopy);
    row.FIELDS(stage.finishGoldCopy, stage.finishChestTmplId, stage.firstRewardTmplId, stage.highRewardCounter,
               stage.highRewardDropTmplId, stage.stageTime, stage.stageBeginCutScene, stage.randomEffectId, stage.name,
               stage.description, stage.actionName, stage.functionOpenDesc, stage.notDropItem, stage.castElite);
    stage.monsterDictLevel = stage.stageLevel;
    row.integer("monsterDictLevel", stage.monsterDictLevel);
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
    row.refers<DropListTempLate>("finishChestTmplId", "firstRewardTmplId", "highRewardDropTmplId");
    row.refers<RandomEffectTemplate>("randomEffectId");
    row.refers<CommonDictTemplate>("castTimeDictId");
    row.refersIn<MonsterTemplate>("enemyTable", "monsterId");
    row.refersIn<MonsterTemplate>("enemyCastMap", "monsterId");
    row.refersIn<ItemTemplate>("dropItemTable", "dropItemId");
}

void read(Row row, StageInfo& info) {
    row.FIELDS(info.stageTmplId, info.suppressTmplId);
    row.number("recommendFight", info.recommendFight);
    row.refers<StageTemplate>("stageTmplId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, StageChapterTemplate& chapter) {
    row.FIELDS(chapter.tmplId, chapter.index, chapter.name, chapter.desc, chapter.routeResName, chapter.difficultRatio);
    row.rows("stageChapter", chapter.stageChapter);
    row.each("eliteStageChapter", [&](Row entry) {
        read(entry, chapter.eliteStageChapter.emplace_back());
        if (auto id = entry.id("generalStageTmplId")) chapter.generalStageTmplIds.push_back(*id);
        entry.refers<StageTemplate>("generalStageTmplId");
    });
}

void read(Row row, EffectWeight& weight) {
    row.FIELDS(weight.effectInfoTmplId, weight.weight, weight.group);
    row.refers<EffectInfoTemplate>("effectInfoTmplId");
}

void read(Row row, RandomEffectTemplate& effects) {
    row.FIELDS(effects.tmplId, effects.minEffectNum, effects.maxEffectNum);
    row.rows("effectWeightList", effects.effectWeightList);
}

}  // namespace qd

void LoadAllStageTemplates() { qd::loadTable<qd::StageTemplate>("template/tpl_stage.json"); }
void LoadAllStageChapterTemplates() { qd::loadTable<qd::StageChapterTemplate>("template/tpl_stagechapter.json"); }

void LoadAllRandomEffectTemplate() {
    qd::loadTable<qd::RandomEffectTemplate>("template/tpl_randomEffect.json", {base::log, "tpl_randomEffect.json"});
}
