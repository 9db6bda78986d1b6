#include "Classes/Template/SummonMonsterTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"

namespace qd {

void read(Row row, SpawnsWave& wave) {
    row.integer("waittingTime", wave.waittingTime);
    row.integer("interval", wave.interval);
    row.integer("spawnEndmode", wave.spawnEndmode);
    row.integer("loopTimes", wave.loopTimes);
    row.integer("spawnMonsterMode", wave.spawnMonsterMode);
    row.integer("positionListId", wave.positionListId);
    row.integer("referenceType", wave.referenceType);
    row.integer("amount", wave.amount);
    row.text("startMessge", wave.startMessge);
    row.text("monsterLogic", wave.monsterLogic);
    row.each("monsterSequence", [&](Row entry) {
        MonsterSequence& monsters = wave.monsterSequence.emplace_back();
        read(entry, monsters);
        entry.text("monsterLogic", monsters.monsterLogic);
    });
    row.refers<PosTemplate>("positionListId");
}

void read(Row row, SummonMonsterTemplate& summon) {
    row.natural("tmplId", summon.tmplId);
    row.natural("amountLimit", summon.amountLimit);
    row.integer("monsterWaveDictId", summon.monsterWaveDictId);
    row.integer("survivalTmplId", summon.survivalTmplId);
    row.text("monsterSummonAniStr", summon.monsterSummonAniStr);
    row.flag("isLoop", summon.isLoop);
    row.rows("spawnWaves", summon.spawnWaves);
    row.refers<CommonDictTemplate>("monsterWaveDictId");
    row.refers<SurvivalChallengeTemplate>("survivalTmplId");
}

void read(Row row, FleeMonsterTemplate& monster) {
    row.natural("tmplId", monster.tmplId);
    row.params("params", monster.params);
}

void read(Row row, BossShowTemplate& show) {
    row.integer("tmplId", show.tmplId);
    row.integer("bossSpineId", show.bossSpineId);
    row.text("actionName", show.actionName);
    row.text("bossName", show.bossName);
    row.text("description", show.description);
    row.text("background", show.background);
    row.fraction("scalex", show.scalex);
    row.fraction("scaley", show.scaley);
}

}  // namespace qd

void LoadAllSummonMonsterTemplates() { qd::loadTable<qd::SummonMonsterTemplate>("template/tpl_newSummonMonster.json"); }
void LoadAllFleeMonsterTemplates() { qd::loadTable<qd::FleeMonsterTemplate>("template/tpl_random_monster.json"); }
void LoadAllBossShowTemplates() { qd::loadTable<qd::BossShowTemplate>("template/tpl_bossShow.json"); }
