#include "Classes/Template/SummonMonsterTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"

namespace qd {

void read(Row row, SpawnsWave& wave) {
    row.ints("waittingTime", wave.waittingTime, "interval", wave.interval, "spawnEndmode", wave.spawnEndmode,
             "loopTimes", wave.loopTimes, "spawnMonsterMode", wave.spawnMonsterMode,
             "positionListId", wave.positionListId, "referenceType", wave.referenceType, "amount", wave.amount);
    row.texts("startMessge", wave.startMessge, "monsterLogic", wave.monsterLogic);
    row.each("monsterSequence", [&](Row entry) {
        MonsterSequence& monsters = wave.monsterSequence.emplace_back();
        read(entry, monsters);
        entry.texts("monsterLogic", monsters.monsterLogic);
    });
    row.refers<PosTemplate>("positionListId");
}

void read(Row row, SummonMonsterTemplate& summon) {
    row.uints("tmplId", summon.tmplId, "amountLimit", summon.amountLimit);
    row.ints("monsterWaveDictId", summon.monsterWaveDictId, "survivalTmplId", summon.survivalTmplId);
    row.texts("monsterSummonAniStr", summon.monsterSummonAniStr);
    row.flags("isLoop", summon.isLoop);
    row.rows("spawnWaves", summon.spawnWaves);
    row.refers<CommonDictTemplate>("monsterWaveDictId");
    row.refers<SurvivalChallengeTemplate>("survivalTmplId");
}

void read(Row row, FleeMonsterTemplate& monster) {
    row.uints("tmplId", monster.tmplId);
    row.params("params", monster.params);
}

void read(Row row, BossShowTemplate& show) {
    row.ints("tmplId", show.tmplId, "bossSpineId", show.bossSpineId);
    row.texts("actionName", show.actionName, "bossName", show.bossName, "description", show.description,
              "background", show.background);
    row.reals("scalex", show.scalex, "scaley", show.scaley);
}

}  // namespace qd

void LoadAllSummonMonsterTemplates() { qd::loadTable<qd::SummonMonsterTemplate>("template/tpl_newSummonMonster.json"); }
void LoadAllFleeMonsterTemplates() { qd::loadTable<qd::FleeMonsterTemplate>("template/tpl_random_monster.json"); }
void LoadAllBossShowTemplates() { qd::loadTable<qd::BossShowTemplate>("template/tpl_bossShow.json"); }
