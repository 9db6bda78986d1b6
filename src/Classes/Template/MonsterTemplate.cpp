#include "Classes/Template/MonsterTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, MonsterCasting& casting) {
    row.integer("spell_tmpl_id", casting.spell_tmpl_id);
    row.integer("can_skip", casting.can_skip);
    row.integer("count", casting.count);
    row.number("duration", casting.duration);
    row.refers<SpellTemplate>("spell_tmpl_id");
}

void read(Row row, MonsterPhaseTemplate& phase) {
    row.flag("changeForm", phase.changeForm);
    row.integer("phase_id", phase.phase_id);
    row.integer("normal_spell_tmpl_id", phase.normal_spell_tmpl_id);
    row.integer("trigger_spell_tmpl_id", phase.trigger_spell_tmpl_id);
    row.number("hp_ratio", phase.hp_ratio);
    row.text("walkAnimation", phase.walkAnimation);
    row.text("standAnimation", phase.standAnimation);
    row.text("stunAnimation", phase.stunAnimation);
    row.text("woundAnimation", phase.woundAnimation);
    row.text("deathAnimation", phase.deathAnimation);
    row.text("walkWoundedAnimation", phase.walkWoundedAnimation);
    row.rows("casting_table", phase.casting_table);
    row.refers<SpellTemplate>("normal_spell_tmpl_id", "trigger_spell_tmpl_id");
}

void read(Row row, MonsterTemplate& monster) {
    row.integer("tmplId", monster.tmplId);
    row.integer("type", monster.type);
    row.integer("animationResourceId", monster.animationResourceId);
    row.integer("gender", monster.gender);
    row.integer("race", monster.race);
    row.integer("levelDictId", monster.levelDictId);
    row.integer("favorite", monster.favorite);
    row.integer("inithatredDictId", monster.inithatredDictId);
    row.integer("hatredFactor", monster.hatredFactor);
    row.integer("deathSpellTmplId", monster.deathSpellTmplId);
    row.integer("dropListId", monster.dropListId);
    row.integer("deathType", monster.deathType);
    row.integer("actionInterval", monster.actionInterval);
    row.integer("aiLogicType", monster.aiLogicType);
    row.integer("roamInsideRadius", monster.roamInsideRadius);
    row.integer("roamOutsideRadius", monster.roamOutsideRadius);
    row.integer("attackerUpperLimit", monster.attackerUpperLimit);
    row.integer("killScore", monster.killScore);
    row.flag("breakable", monster.breakable);
    row.flag("roam", monster.roam);
    row.flag("noFullScreenHate", monster.noFullScreenHate);
    row.flag("blockEnable", monster.blockEnable);
    row.flag("isNoJoinHateList", monster.isNoJoinHateList);
    row.flag("isNoSufferEffect", monster.isNoSufferEffect);
    row.flag("isNoHoloInfluence", monster.isNoHoloInfluence);
    row.flag("noShowTip", monster.noShowTip);
    row.number("speed", monster.speed);
    row.number("mass", monster.mass);
    row.number("gameBoxPositionX", monster.gameBoxPositionX);
    row.number("gameBoxPositionY", monster.gameBoxPositionY);
    row.number("floatHeight", monster.floatHeight);
    row.number("gameBoxSizeX", monster.gameBoxSizeX);
    row.number("gameBoxSizeY", monster.gameBoxSizeY);
    row.number("gameBoxSizeZ", monster.gameBoxSizeZ);
    row.number("blockSizeX", monster.blockSizeX);
    row.number("blockSizeY", monster.blockSizeY);
    row.number("blockSizeZ", monster.blockSizeZ);
    row.number("castRangeX", monster.castRangeX);
    row.number("castRangeY", monster.castRangeY);
    row.number("bossScale", monster.bossScale);
    row.number("hateRange", monster.hateRange);
    row.number("actionRange", monster.actionRange);
    row.number("shadowScale", monster.shadowScale);
    row.number("minBaseDamageRatio", monster.minBaseDamageRatio);
    row.number("maxBaseDamageRatio", monster.maxBaseDamageRatio);
    row.number("damageAddPercentRatio", monster.damageAddPercentRatio);
    row.number("criticalRatioAdd", monster.criticalRatioAdd);
    row.number("criticalDamagePercentRatio", monster.criticalDamagePercentRatio);
    row.number("blockRatioAdd", monster.blockRatioAdd);
    row.number("minBlockDamageRatio", monster.minBlockDamageRatio);
    row.number("maxBlockDamageRatio", monster.maxBlockDamageRatio);
    row.number("dodgeRatioAdd", monster.dodgeRatioAdd);
    row.number("armorRatio", monster.armorRatio);
    row.number("physicalResistRatio", monster.physicalResistRatio);
    row.number("fireResistRatio", monster.fireResistRatio);
    row.number("coldResistRatio", monster.coldResistRatio);
    row.number("lightingResistRatio", monster.lightingResistRatio);
    row.number("acidResistRatio", monster.acidResistRatio);
    row.number("hpMaxRatio", monster.hpMaxRatio);
    row.number("hpRecoverAutoRatio", monster.hpRecoverAutoRatio);
    row.text("name", monster.name);
    row.text("icon", monster.icon);
    row.text("description", monster.description);
    row.text("monsterLogicType", monster.monsterLogicType);
    row.fraction("antiCriticalRatioAdd", monster.antiCriticalRatioAdd);
    row.fraction("antiCriticalDamagePercentRatio", monster.antiCriticalDamagePercentRatio);
    row.fraction("sunderAmorRatio", monster.sunderAmorRatio);
    row.fraction("sunderPhysicalResistRatio", monster.sunderPhysicalResistRatio);
    row.fraction("sunderFireResistRatio", monster.sunderFireResistRatio);
    row.fraction("sunderColdResistRatio", monster.sunderColdResistRatio);
    row.fraction("sunderLightingResistRatio", monster.sunderLightingResistRatio);
    row.fraction("sunderAcidResistRatio", monster.sunderAcidResistRatio);
    row.fraction("aiActionInterval", monster.aiActionInterval);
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
    row.integer("level", level.level);
    row.integer("minBlock", level.minBlock);
    row.integer("maxBlock", level.maxBlock);
    row.integer("armor", level.armor);
    row.integer("hpMax", level.hpMax);
    row.integer("hpRecoverAuto", level.hpRecoverAuto);
    row.number("minBaseDamage", level.minBaseDamage);
    row.number("maxBaseDamage", level.maxBaseDamage);
    row.number("damageAddPercent", level.damageAddPercent);
    row.number("criticalRatio", level.criticalRatio);
    row.number("criticalDamagePercent", level.criticalDamagePercent);
    row.number("blockRatio", level.blockRatio);
    row.number("dodgeRatio", level.dodgeRatio);
    row.number("physicalResist", level.physicalResist);
    row.number("fireResist", level.fireResist);
    row.number("coldResist", level.coldResist);
    row.number("lightingResist", level.lightingResist);
    row.number("acidResist", level.acidResist);
    row.fraction("antiCriticalRatio", level.antiCriticalRatio);
    row.fraction("antiCriticalDamagePercent", level.antiCriticalDamagePercent);
    row.fraction("sunderAmor", level.sunderAmor);
    row.fraction("sunderPhysicalResist", level.sunderPhysicalResist);
    row.fraction("sunderFireResist", level.sunderFireResist);
    row.fraction("sunderColdResist", level.sunderColdResist);
    row.fraction("sunderLightingResist", level.sunderLightingResist);
    row.fraction("sunderAcidResist", level.sunderAcidResist);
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
