#include "Classes/Template/SurvivalChallengeTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

void read(Row row, SurvivalSpellObj& spell) {
    row.ints("tmplId", spell.tmplId, "cost", spell.cost, "rePowerTime", spell.rePowerTime);
    row.texts("icon", spell.icon, "logicType", spell.logicType);
    row.flags("isLocalSpell", spell.isLocalSpell);
    row.params("paramsObj", spell);
}

void read(Row row, TimePhase& phase) {
    row.ints("startTime", phase.startTime, "endTime", phase.endTime);
}

void read(Row row, SurvivalStage& stage) {
    row.ints("tmplId", stage.tmplId);
    row.longs("survivalTime", stage.survivalTime);
    row.each("eliteMonsterVec", [&](Row entry) {
        if (auto id = entry.id("tmplId")) stage.eliteMonsterVec.push_back(*id);
    });
    row.refersIn<MonsterTemplate>("eliteMonsterVec", "tmplId");
}

void read(Row row, FightCostMode& mode) {
    row.ints("tmplId", mode.tmplId, "financeType", mode.financeType, "costGoodsId", mode.costGoodsId,
             "winGetCount", mode.winGetCount, "winGetScore", mode.winGetScore, "failGetCount", mode.failGetCount,
             "failGetScore", mode.failGetScore);
    row.texts("name", mode.name);
    row.refers<MoneyTemplate>("financeType");
    row.refers<GoodsTemplate>("costGoodsId");
}

void read(Row row, PhasePlace& place) {
    row.ints("tmplId", place.tmplId, "level", place.level, "maxStarCount", place.maxStarCount,
             "winGetScore", place.winGetScore, "failGetScore", place.failGetScore, "rewardId", place.rewardId);
    row.texts("name", place.name, "picName", place.picName);
    row.each("starPosVec", [&](Row entry) {
        if (auto position = entry.id("posIndex")) place.starPosVec.push_back(*position);
    });
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, SurvivalChallengeTemplate& challenge) {
    row.ints("tmplId", challenge.tmplId, "minLevel", challenge.minLevel, "consumeVigour", challenge.consumeVigour,
             "continuousWinCount", challenge.continuousWinCount, "shopTmplId", challenge.shopTmplId,
             "continuousGetStarCount", challenge.continuousGetStarCount, "initWaveDictId", challenge.initWaveDictId,
             "monsterWaveLevelDictId", challenge.monsterWaveLevelDictId,
             "monsterWaveDataLevelDictId", challenge.monsterWaveDataLevelDictId,
             "dailyMaxScore", challenge.dailyMaxScore);
    row.texts("desc", challenge.desc);
    row.reals("killMonsterFactor", challenge.killMonsterFactor, "killMonsterEnergy", challenge.killMonsterEnergy,
              "additionRatio", challenge.additionRatio);
    row.rows("externSkillVec", challenge.externSkillVec);
    row.each("externSkillVec", [&](Row entry) {
        SurvivalSpellObj& spell = challenge.externSkillVec.emplace_back();
        entry.ints("tmplId", spell.tmplId, "cost", spell.cost);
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
