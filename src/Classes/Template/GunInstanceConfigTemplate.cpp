#include "Classes/Template/GunInstanceConfigTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, GunInstanceSpellObj& spell) {
    row.ints("_index", spell._index, "rePowerTime", spell.rePowerTime);
    row.texts("icon", spell.icon, "logicType", spell.logicType);
    row.params("paramsObj", spell);
}

void read(Row row, GunInstanceConfigTemplate& gun) {
    row.ints("tmplId", gun.tmplId, "weaponResourceId", gun.weaponResourceId,
             "attackEffectResourceId", gun.attackEffectResourceId, "weaponUIHeight", gun.weaponUIHeight,
             "enableSectionId", gun.enableSectionId, "continuousKillDictId", gun.continuousKillDictId,
             "combinationSimpleCount", gun.combinationSimpleCount);
    row.texts("name", gun.name, "description", gun.description, "gunAttackSound", gun.gunAttackSound,
              "aniStand", gun.aniStand, "aniAttack", gun.aniAttack, "aniDeath", gun.aniDeath,
              "aniOverHeated", gun.aniOverHeated, "aniAttackEffectEnemy", gun.aniAttackEffectEnemy,
              "aniAttackEffectGround", gun.aniAttackEffectGround);
    row.reals("innerRingCameraMoveSpeedX", gun.innerRingCameraMoveSpeedX,
              "innerRingCameraMoveSpeedY", gun.innerRingCameraMoveSpeedY,
              "outerRingCameraMoveSpeedX", gun.outerRingCameraMoveSpeedX,
              "outerRingCameraMoveSpeedY", gun.outerRingCameraMoveSpeedY, "innerRadiusPercent", gun.innerRadiusPercent,
              "attackRadius", gun.attackRadius, "continuousKillTime", gun.continuousKillTime,
              "weaponCoolingSpeed", gun.weaponCoolingSpeed, "weaponMaxtemperature", gun.weaponMaxtemperature,
              "weaponAttackAddNum", gun.weaponAttackAddNum,
              "weaponCanAttacktemperature", gun.weaponCanAttacktemperature,
              "weaponAttackAfterStartCoolingTime", gun.weaponAttackAfterStartCoolingTime);
    row.each("combinationExternScoreDict", [&](Row entry) {
        auto& [count, score] = gun.combinationExternScoreDict.emplace_back();
        entry.ints("count", count, "externScore", score);
    });
    row.values("combinationMonsterDict", "monsterTmplId", gun.combinationMonsterDict);
    row.rows("GunInstanceSpellObjs", gun.GunInstanceSpellObjs);
    Point2D place;  // a missing coordinate repeats that of the place before
    for (const std::string key : {"partnerPos1", "partnerPos2", "partnerPos3"}) {
        row.reals(key + "X", place.x, key + "Y", place.y);
        gun.partnerPos.push_back(place);
    }
    row.refers<CommonDictTemplate>("continuousKillDictId");
    row.refersIn<MonsterTemplate>("combinationMonsterDict", "monsterTmplId");
}

}  // namespace qd

void LoadGunInstanceConfigTemplates() {
    qd::loadTable<qd::GunInstanceConfigTemplate>("template/tpl_gunInstanceConfig.json");
}
