#include "Classes/Template/SummonMonsterTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"

namespace qd {

void read(Row row, SpawnsWave& wave) {
    row.FIELDS(wave.waittingTime, wave.interval, wave.spawnEndmode, wave.loopTimes, wave.spawnMonsterMode,
               wave.positionListId, wave.referenceType, wave.amount, wave.startMessge, wave.monsterLogic);
    row.each("monsterSequence", [&](Row entry) {
        MonsterSequence& monsters = wave.monsterSequence.emplace_back();
        read(entry, monsters);
        entry.FIELDS(monsters.monsterLogic);
    });
    row.refers<PosTemplate>("positionListId");
}

void read(Row row, SummonMonsterTemplate& summon) {
    row.natural("tmplId", summon.tmplId);
    row.natural("amountLimit", summon.amountLimit);
    row.FIELDS(summon.monsterWaveDictId, summon.survivalTmplId, summon.monsterSummonAniStr, summon.isLoop);
    row.rows("spawnWaves", summon.spawnWaves);
    row.refers<CommonDictTemplate>("monsterWaveDictId");
    row.refers<SurvivalChallengeTemplate>("survivalTmplId");
}

void read(Row row, FleeMonsterTemplate& monster) {
    row.natural("tmplId", monster.tmplId);
    row.params("params", monster.params);
}

void read(Row row, BossShowTemplate& show) {
    row.FIELDS(show.tmplId, show.bossSpineId, show.actionName, show.bossName, show.description, show.background,
               show.scalex, show.scaley);
}

}  // namespace qd

void LoadAllSummonMonsterTemplates() { qd::loadTable<qd::SummonMonsterTemplate>("template/tpl_newSummonMonster.json"); }
void LoadAllFleeMonsterTemplates() { qd::loadTable<qd::FleeMonsterTemplate>("template/tpl_random_monster.json"); }
void LoadAllBossShowTemplates() { qd::loadTable<qd::BossShowTemplate>("template/tpl_bossShow.json"); }
