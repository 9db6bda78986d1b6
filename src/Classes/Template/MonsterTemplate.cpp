#include "Classes/Template/MonsterTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, MonsterCasting& casting) {
    row.FIELDS(casting.spell_tmpl_id, casting.can_skip, casting.count, casting.duration);
    row.refers<SpellTemplate>("spell_tmpl_id");
}

void read(Row row, MonsterPhaseTemplate& phase) {
    row.FIELDS(phase.changeForm, phase.phase_id, phase.normal_spell_tmpl_id, phase.trigger_spell_tmpl_id,
               phase.hp_ratio, phase.walkAnimation, phase.standAnimation, phase.stunAnimation, phase.woundAnimation,
               phase.deathAnimation, phase.walkWoundedAnimation);
    row.rows("casting_table", phase.casting_table);
    row.refers<SpellTemplate>("normal_spell_tmpl_id", "trigger_spell_tmpl_id");
}

void read(Row row, MonsterTemplate& monster) {
    row.FIELDS(monster.tmplId, monster.type, monster.animationResourceId, monster.gender, monster.race,
               monster.levelDictId, monster.favorite, monster.inithatredDictId);
    row.integer("hatredFactor", monster.hatredFactor);
    row.FIELDS(monster.deathSpellTmplId, monster.dropListId, monster.deathType, monster.actionInterval,
               monster.aiLogicType, monster.roamInsideRadius, monster.roamOutsideRadius, monster.attackerUpperLimit,
               monster.killScore, monster.breakable, monster.roam, monster.noFullScreenHate, monster.blockEnable,
               monster.isNoJoinHateList, monster.isNoSufferEffect, monster.isNoHoloInfluence, monster.noShowTip,
               monster.speed, monster.mass, monster.gameBoxPositionX, monster.gameBoxPositionY, monster.floatHeight,
               monster.gameBoxSizeX, monster.gameBoxSizeY, monster.gameBoxSizeZ, monster.blockSizeX, monster.blockSizeY,
               monster.blockSizeZ, monster.castRangeX, monster.castRangeY, monster.bossScale, monster.hateRange,
               monster.actionRange, monster.shadowScale, monster.minBaseDamageRatio, monster.maxBaseDamageRatio,
               monster.damageAddPercentRatio, monster.criticalRatioAdd, monster.criticalDamagePercentRatio,
               monster.blockRatioAdd, monster.minBlockDamageRatio, monster.maxBlockDamageRatio, monster.dodgeRatioAdd,
               monster.armorRatio, monster.physicalResistRatio, monster.fireResistRatio, monster.coldResistRatio,
               monster.lightingResistRatio, monster.acidResistRatio, monster.hpMaxRatio, monster.hpRecoverAutoRatio,
               monster.name, monster.icon, monster.description, monster.monsterLogicType, monster.antiCriticalRatioAdd,
               monster.antiCriticalDamagePercentRatio, monster.sunderAmorRatio, monster.sunderPhysicalResistRatio,
               monster.sunderFireResistRatio, monster.sunderColdResistRatio, monster.sunderLightingResistRatio,
               monster.sunderAcidResistRatio, monster.aiActionInterval);
    row.values("spellTmpls", "spellId", monster.spellTmpls);
    row.rows("enemyPhase", monster.enemyPhase);
    row.values("showMonsTypeList", "showMonsType", monster.showMonsTypeList);
    row.params("params", monster.params);
    row.refers<MonsterDict>("levelDictId");
    row.refers<CommonDictTemplate>("inithatredDictId");
    row.refers<SpellTemplate>("deathSpellTmplId");
    row.refers<DropListTempLate>("dropListId");
    row.refersIn<SpellTemplate>("spellTmpls", "spellId");
}

void read(Row row, MonsterDictContent& level) {
    row.FIELDS(level.level, level.minBlock, level.maxBlock, level.armor, level.hpMax, level.hpRecoverAuto,
               level.minBaseDamage, level.maxBaseDamage, level.damageAddPercent, level.criticalRatio,
               level.criticalDamagePercent, level.blockRatio, level.dodgeRatio, level.physicalResist, level.fireResist,
               level.coldResist, level.lightingResist, level.acidResist, level.antiCriticalRatio,
               level.antiCriticalDamagePercent, level.sunderAmor, level.sunderPhysicalResist, level.sunderFireResist,
               level.sunderColdResist, level.sunderLightingResist, level.sunderAcidResist);
}

void read(Row row, MonsterDict& dict) {
    row.integer("tmplId", dict.tmplId);
    row.rows("dicts", dict.dicts);
}

const MonsterDictContent* MonsterDict::getDictContent(unsigned dictId, unsigned index) {
    const auto* dict = getTemplate<MonsterDict>(dictId);
    return dict && index > 0 && index <= dict->dicts.size() ? &dict->dicts[index - 1] : nullptr;
}

}  // namespace qd

void LoadAllMonsterTemplates() { qd::loadTable<qd::MonsterTemplate>("template/tpl_monster.json"); }
void LoadAllMonsterDicts() { qd::loadTable<qd::MonsterDict>("template/tpl_mob_dict.json"); }
