#include "Classes/Template/SurvivalChallengeTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

void read(Row row, SurvivalSpellObj& spell) {
    row.FIELDS(spell.tmplId, spell.cost, spell.rePowerTime, spell.icon, spell.logicType, spell.isLocalSpell);
    row.params("paramsObj", spell);
}

void read(Row row, TimePhase& phase) { row.FIELDS(phase.startTime, phase.endTime); }

void read(Row row, SurvivalStage& stage) {
    row.FIELDS(stage.tmplId, stage.survivalTime);
    row.each("eliteMonsterVec", [&](Row entry) {
        if (auto id = entry.id("tmplId")) stage.eliteMonsterVec.push_back(*id);
    });
    row.refersIn<MonsterTemplate>("eliteMonsterVec", "tmplId");
}

void read(Row row, FightCostMode& mode) {
    row.FIELDS(mode.tmplId, mode.financeType, mode.costGoodsId, mode.winGetCount, mode.winGetScore, mode.failGetCount,
               mode.failGetScore, mode.name);
    row.refers<MoneyTemplate>("financeType");
    row.refers<GoodsTemplate>("costGoodsId");
}

void read(Row row, PhasePlace& place) {
    row.FIELDS(place.tmplId, place.level, place.maxStarCount, place.winGetScore, place.failGetScore, place.rewardId,
               place.name, place.picName);
    row.each("starPosVec", [&](Row entry) {
        if (auto position = entry.id("posIndex")) place.starPosVec.push_back(*position);
    });
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, SurvivalChallengeTemplate& challenge) {
    row.FIELDS(challenge.tmplId, challenge.minLevel, challenge.consumeVigour, challenge.continuousWinCount,
               challenge.shopTmplId, challenge.continuousGetStarCount, challenge.initWaveDictId,
               challenge.monsterWaveLevelDictId, challenge.monsterWaveDataLevelDictId, challenge.dailyMaxScore,
               challenge.desc, challenge.killMonsterFactor, challenge.killMonsterEnergy, challenge.additionRatio);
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
