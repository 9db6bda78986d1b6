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
    row.integer("copyNum", weight.copyNum);
    row.integer("weight", weight.weight);
}

void read(Row row, StageReward& reward) {
    row.integer("resourceType", reward.resourceType);
    row.integer("resourceAmountDictId", reward.resourceAmountDictId);
    row.refers<CommonDictTemplate>("resourceAmountDictId");
}

void read(Row row, StageDropDeclarationTemplate& drop) {
    row.integer("monsterId", drop.monsterId);
    row.integer("numLimit", drop.numLimit);
    row.integer("dropTmplId", drop.dropTmplId);
}

void read(Row row, StarEvaluationTemplate& star) {
    row.integer("index", star.index);
    row.text("evaluatName", star.evaluatName);
    row.text("logicType", star.logicType);
    row.params("paramsObj", star.params);
}

void read(Row row, LimitKill& limit) {
    row.integer("monsterId", limit.monsterId);
    row.integer("count", limit.count);
    row.integer("second", limit.second);
    row.integer("itemId", limit.itemId);
    row.refers<MonsterTemplate>("monsterId");
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, StageTemplate& stage) {
    row.integer("tmplId", stage.tmplId);
    row.integer("tmpChapterTmplId", stage.tmpChapterTmplId);
    row.integer("lockStageId", stage.lockStageId);
    row.integer("frontLockStageId", stage.frontLockStageId);
    row.integer("difficultyType", stage.difficultyType);
    row.integer("posX", stage.posX);
    row.integer("posY", stage.posY);
    row.integer("starX", stage.starX);
    row.integer("starY", stage.starY);
    row.integer("plotInstanceTmplId", stage.plotInstanceTmplId);
    row.integer("generalInstanceTmplId", stage.generalInstanceTmplId);
    row.integer("minLevel", stage.minLevel);
    row.integer("maxLevel", stage.maxLevel);
    row.integer("levelMode", stage.levelMode);
    row.integer("stageLevel", stage.stageLevel);
    row.integer("maxStarNum", stage.maxStarNum);
    row.integer("castTimeDictId", stage.castTimeDictId);
    row.integer("castBeforeLevel", stage.castBeforeLevel);
    row.integer("reviveCount", stage.reviveCount);
    row.integer("count", stage.count);
    row.integer("consumeResourceType", stage.consumeResourceType);
    row.integer("consumeResourceAmount", stage.consumeResourceAmount);
    row.integer("failConsumeResourceAmount", stage.failConsumeResourceAmount);
    row.integer("rewardAllExp", stage.rewardAllExp);
    row.integer("minAllCopyNum", stage.minAllCopyNum);
    row.integer("maxAllCopyNum", stage.maxAllCopyNum);
    row.integer("goldNumByOneCopy", stage.goldNumByOneCopy);
    row.integer("finishGoldCopy", stage.finishGoldCopy);
    row.integer("finishChestTmplId", stage.finishChestTmplId);
    row.integer("firstRewardTmplId", stage.firstRewardTmplId);
    row.integer("highRewardCounter", stage.highRewardCounter);
    row.integer("highRewardDropTmplId", stage.highRewardDropTmplId);
    row.integer("stageTime", stage.stageTime);
    row.integer("stageBeginCutScene", stage.stageBeginCutScene);
    row.integer("randomEffectId", stage.randomEffectId);
    row.text("name", stage.name);
    row.text("description", stage.description);
    row.text("actionName", stage.actionName);
    row.text("functionOpenDesc", stage.functionOpenDesc);
    row.flag("notDropItem", stage.notDropItem);
    row.flag("castElite", stage.castElite);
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
    row.refers<DropListTempLate>("finishChestTmplId", "highRewardDropTmplId");
    row.refers<RandomEffectTemplate>("randomEffectId");
    row.refers<CommonDictTemplate>("castTimeDictId");
    row.refersIn<MonsterTemplate>("enemyTable", "monsterId");
    row.refersIn<MonsterTemplate>("enemyCastMap", "monsterId");
    row.refersIn<ItemTemplate>("dropItemTable", "dropItemId");
}

void read(Row row, StageInfo& info) {
    row.integer("stageTmplId", info.stageTmplId);
    row.integer("suppressTmplId", info.suppressTmplId);
    row.number("recommendFight", info.recommendFight);
    row.refers<StageTemplate>("stageTmplId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, StageChapterTemplate& chapter) {
    row.integer("tmplId", chapter.tmplId);
    row.integer("index", chapter.index);
    row.text("name", chapter.name);
    row.text("desc", chapter.desc);
    row.text("routeResName", chapter.routeResName);
    row.number("difficultRatio", chapter.difficultRatio);
    row.rows("stageChapter", chapter.stageChapter);
    row.each("eliteStageChapter", [&](Row entry) {
        read(entry, chapter.eliteStageChapter.emplace_back());
        if (auto id = entry.id("generalStageTmplId")) chapter.generalStageTmplIds.push_back(*id);
        entry.refers<StageTemplate>("generalStageTmplId");
    });
}

void read(Row row, EffectWeight& weight) {
    row.integer("effectInfoTmplId", weight.effectInfoTmplId);
    row.integer("weight", weight.weight);
    row.integer("group", weight.group);
    row.refers<EffectInfoTemplate>("effectInfoTmplId");
}

void read(Row row, RandomEffectTemplate& effects) {
    row.integer("tmplId", effects.tmplId);
    row.integer("minEffectNum", effects.minEffectNum);
    row.integer("maxEffectNum", effects.maxEffectNum);
    row.rows("effectWeightList", effects.effectWeightList);
}

}  // namespace qd

void LoadAllStageTemplates() { qd::loadTable<qd::StageTemplate>("template/tpl_stage.json"); }
void LoadAllStageChapterTemplates() { qd::loadTable<qd::StageChapterTemplate>("template/tpl_stagechapter.json"); }

void LoadAllRandomEffectTemplate() {
    qd::loadTable<qd::RandomEffectTemplate>("template/tpl_randomEffect.json", {base::log, "tpl_randomEffect.json"});
}
