#include "Classes/Template/SurvivalChallengeTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

void read(Row row, SurvivalSpellObj& spell) {
    row.integer("tmplId", spell.tmplId);
    row.integer("cost", spell.cost);
    row.integer("rePowerTime", spell.rePowerTime);
    row.text("icon", spell.icon);
    row.text("logicType", spell.logicType);
    row.flag("isLocalSpell", spell.isLocalSpell);
    row.params("paramsObj", spell);
}

void read(Row row, TimePhase& phase) {
    row.integer("startTime", phase.startTime);
    row.integer("endTime", phase.endTime);
}

void read(Row row, SurvivalStage& stage) {
    row.integer("tmplId", stage.tmplId);
    row.longInteger("survivalTime", stage.survivalTime);
    row.each("eliteMonsterVec", [&](Row entry) {
        if (auto id = entry.id("tmplId")) stage.eliteMonsterVec.push_back(*id);
    });
    row.refersIn<MonsterTemplate>("eliteMonsterVec", "tmplId");
}

void read(Row row, FightCostMode& mode) {
    row.integer("tmplId", mode.tmplId);
    row.integer("financeType", mode.financeType);
    row.integer("costGoodsId", mode.costGoodsId);
    row.integer("winGetCount", mode.winGetCount);
    row.integer("winGetScore", mode.winGetScore);
    row.integer("failGetCount", mode.failGetCount);
    row.integer("failGetScore", mode.failGetScore);
    row.text("name", mode.name);
    row.refers<MoneyTemplate>("financeType");
    row.refers<GoodsTemplate>("costGoodsId");
}

void read(Row row, PhasePlace& place) {
    row.integer("tmplId", place.tmplId);
    row.integer("level", place.level);
    row.integer("maxStarCount", place.maxStarCount);
    row.integer("winGetScore", place.winGetScore);
    row.integer("failGetScore", place.failGetScore);
    row.integer("rewardId", place.rewardId);
    row.text("name", place.name);
    row.text("picName", place.picName);
    row.each("starPosVec", [&](Row entry) {
        if (auto position = entry.id("posIndex")) place.starPosVec.push_back(*position);
    });
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, SurvivalChallengeTemplate& challenge) {
    row.integer("tmplId", challenge.tmplId);
    row.integer("minLevel", challenge.minLevel);
    row.integer("consumeVigour", challenge.consumeVigour);
    row.integer("continuousWinCount", challenge.continuousWinCount);
    row.integer("shopTmplId", challenge.shopTmplId);
    row.integer("continuousGetStarCount", challenge.continuousGetStarCount);
    row.integer("initWaveDictId", challenge.initWaveDictId);
    row.integer("monsterWaveLevelDictId", challenge.monsterWaveLevelDictId);
    row.integer("monsterWaveDataLevelDictId", challenge.monsterWaveDataLevelDictId);
    row.integer("dailyMaxScore", challenge.dailyMaxScore);
    row.text("desc", challenge.desc);
    row.fraction("killMonsterFactor", challenge.killMonsterFactor);
    row.fraction("killMonsterEnergy", challenge.killMonsterEnergy);
    row.fraction("additionRatio", challenge.additionRatio);
    row.rows("externSkillVec", challenge.externSkillVec);
    row.each("externSkillVec", [&](Row entry) {
        SurvivalSpellObj& spell = challenge.externSkillVec.emplace_back();
        entry.integer("tmplId", spell.tmplId);
        entry.integer("cost", spell.cost);
    });
    row.rows("timePhaseVec", challenge.timePhaseVec);
    row.rows("SurvivalStage", challenge.SurvivalStage);
    row.rows("fightCostModeVec", challenge.fightCostModeVec);
    row.rows("phasePlaceVec", challenge.phasePlaceVec);
    row.refers<ShopTemplate>("shopTmplId");
    row.refers<CommonDictTemplate>("initWaveDictId", "monsterWaveLevelDictId", "monsterWaveDataLevelDictId");
}

}  // namespace qd

void LoadAllSurvivalChallengeTemplate() {
    qd::loadTable<qd::SurvivalChallengeTemplate>("template/tpl_survivalChallenge.json", {qd::DebugLog});
}
