#include "Classes/Template/MonsterTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, MonsterCasting& casting) {
    row.ints("spell_tmpl_id", casting.spell_tmpl_id, "can_skip", casting.can_skip, "count", casting.count);
    row.nums("duration", casting.duration);
    row.refers<SpellTemplate>("spell_tmpl_id");
}

void read(Row row, MonsterPhaseTemplate& phase) {
    row.flags("changeForm", phase.changeForm);
    row.ints("phase_id", phase.phase_id, "normal_spell_tmpl_id", phase.normal_spell_tmpl_id,
             "trigger_spell_tmpl_id", phase.trigger_spell_tmpl_id);
    row.nums("hp_ratio", phase.hp_ratio);
    row.texts("walkAnimation", phase.walkAnimation, "standAnimation", phase.standAnimation,
              "stunAnimation", phase.stunAnimation, "woundAnimation", phase.woundAnimation,
              "deathAnimation", phase.deathAnimation, "walkWoundedAnimation", phase.walkWoundedAnimation);
    row.rows("casting_table", phase.casting_table);
    row.refers<SpellTemplate>("normal_spell_tmpl_id", "trigger_spell_tmpl_id");
}

void read(Row row, MonsterTemplate& monster) {
    row.ints("tmplId", monster.tmplId, "type", monster.type, "animationResourceId", monster.animationResourceId,
             "gender", monster.gender, "race", monster.race, "levelDictId", monster.levelDictId,
             "favorite", monster.favorite, "inithatredDictId", monster.inithatredDictId,
             "hatredFactor", monster.hatredFactor, "deathSpellTmplId", monster.deathSpellTmplId,
             "dropListId", monster.dropListId, "deathType", monster.deathType, "actionInterval", monster.actionInterval,
             "aiLogicType", monster.aiLogicType, "roamInsideRadius", monster.roamInsideRadius,
             "roamOutsideRadius", monster.roamOutsideRadius, "attackerUpperLimit", monster.attackerUpperLimit,
             "killScore", monster.killScore);
    row.flags("breakable", monster.breakable, "roam", monster.roam, "noFullScreenHate", monster.noFullScreenHate,
              "blockEnable", monster.blockEnable, "isNoJoinHateList", monster.isNoJoinHateList,
              "isNoSufferEffect", monster.isNoSufferEffect, "isNoHoloInfluence", monster.isNoHoloInfluence,
              "noShowTip", monster.noShowTip);
    row.nums("speed", monster.speed, "mass", monster.mass, "gameBoxPositionX", monster.gameBoxPositionX,
             "gameBoxPositionY", monster.gameBoxPositionY, "floatHeight", monster.floatHeight,
             "gameBoxSizeX", monster.gameBoxSizeX, "gameBoxSizeY", monster.gameBoxSizeY,
             "gameBoxSizeZ", monster.gameBoxSizeZ, "blockSizeX", monster.blockSizeX, "blockSizeY", monster.blockSizeY,
             "blockSizeZ", monster.blockSizeZ, "castRangeX", monster.castRangeX, "castRangeY", monster.castRangeY,
             "bossScale", monster.bossScale, "hateRange", monster.hateRange, "actionRange", monster.actionRange,
             "shadowScale", monster.shadowScale, "minBaseDamageRatio", monster.minBaseDamageRatio,
             "maxBaseDamageRatio", monster.maxBaseDamageRatio, "damageAddPercentRatio", monster.damageAddPercentRatio,
             "criticalRatioAdd", monster.criticalRatioAdd,
             "criticalDamagePercentRatio", monster.criticalDamagePercentRatio, "blockRatioAdd", monster.blockRatioAdd,
             "minBlockDamageRatio", monster.minBlockDamageRatio, "maxBlockDamageRatio", monster.maxBlockDamageRatio,
             "dodgeRatioAdd", monster.dodgeRatioAdd, "armorRatio", monster.armorRatio,
             "physicalResistRatio", monster.physicalResistRatio, "fireResistRatio", monster.fireResistRatio,
             "coldResistRatio", monster.coldResistRatio, "lightingResistRatio", monster.lightingResistRatio,
             "acidResistRatio", monster.acidResistRatio, "hpMaxRatio", monster.hpMaxRatio,
             "hpRecoverAutoRatio", monster.hpRecoverAutoRatio);
    row.texts("name", monster.name, "icon", monster.icon, "description", monster.description,
              "monsterLogicType", monster.monsterLogicType);
    row.reals("antiCriticalRatioAdd", monster.antiCriticalRatioAdd,
              "antiCriticalDamagePercentRatio", monster.antiCriticalDamagePercentRatio,
              "sunderAmorRatio", monster.sunderAmorRatio,
              "sunderPhysicalResistRatio", monster.sunderPhysicalResistRatio,
              "sunderFireResistRatio", monster.sunderFireResistRatio,
              "sunderColdResistRatio", monster.sunderColdResistRatio,
              "sunderLightingResistRatio", monster.sunderLightingResistRatio,
              "sunderAcidResistRatio", monster.sunderAcidResistRatio, "aiActionInterval", monster.aiActionInterval);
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
    row.ints("level", level.level, "minBlock", level.minBlock, "maxBlock", level.maxBlock, "armor", level.armor,
             "hpMax", level.hpMax, "hpRecoverAuto", level.hpRecoverAuto);
    row.nums("minBaseDamage", level.minBaseDamage, "maxBaseDamage", level.maxBaseDamage,
             "damageAddPercent", level.damageAddPercent, "criticalRatio", level.criticalRatio,
             "criticalDamagePercent", level.criticalDamagePercent, "blockRatio", level.blockRatio,
             "dodgeRatio", level.dodgeRatio, "physicalResist", level.physicalResist, "fireResist", level.fireResist,
             "coldResist", level.coldResist, "lightingResist", level.lightingResist, "acidResist", level.acidResist);
    row.reals("antiCriticalRatio", level.antiCriticalRatio,
              "antiCriticalDamagePercent", level.antiCriticalDamagePercent, "sunderAmor", level.sunderAmor,
              "sunderPhysicalResist", level.sunderPhysicalResist, "sunderFireResist", level.sunderFireResist,
              "sunderColdResist", level.sunderColdResist, "sunderLightingResist", level.sunderLightingResist,
              "sunderAcidResist", level.sunderAcidResist);
}

void read(Row row, MonsterDict& dict) {
    row.ints("tmplId", dict.tmplId);
    row.rows("dicts", dict.dicts);
}

const MonsterDictContent* MonsterDict::getDictContent(unsigned dictId, unsigned index) {
    const auto* dict = getTemplate<MonsterDict>(dictId);
    return dict && index > 0 && index <= dict->dicts.size() ? &dict->dicts[index - 1] : nullptr;
}

}  // namespace qd

void LoadAllMonsterTemplates() { qd::loadTable<qd::MonsterTemplate>("template/tpl_monster.json"); }
void LoadAllMonsterDicts() { qd::loadTable<qd::MonsterDict>("template/tpl_mob_dict.json"); }
