#include "Classes/Template/GunInstanceConfigTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, GunInstanceSpellObj& spell) {
    row.integer("_index", spell._index);
    row.integer("rePowerTime", spell.rePowerTime);
    row.text("icon", spell.icon);
    row.text("logicType", spell.logicType);
    row.params("paramsObj", spell);
}

void read(Row row, GunInstanceConfigTemplate& gun) {
    row.integer("tmplId", gun.tmplId);
    row.integer("weaponResourceId", gun.weaponResourceId);
    row.integer("attackEffectResourceId", gun.attackEffectResourceId);
    row.integer("weaponUIHeight", gun.weaponUIHeight);
    row.integer("enableSectionId", gun.enableSectionId);
    row.integer("continuousKillDictId", gun.continuousKillDictId);
    row.integer("combinationSimpleCount", gun.combinationSimpleCount);
    row.text("name", gun.name);
    row.text("description", gun.description);
    row.text("gunAttackSound", gun.gunAttackSound);
    row.text("aniStand", gun.aniStand);
    row.text("aniAttack", gun.aniAttack);
    row.text("aniDeath", gun.aniDeath);
    row.text("aniOverHeated", gun.aniOverHeated);
    row.text("aniAttackEffectEnemy", gun.aniAttackEffectEnemy);
    row.text("aniAttackEffectGround", gun.aniAttackEffectGround);
    row.fraction("innerRingCameraMoveSpeedX", gun.innerRingCameraMoveSpeedX);
    row.fraction("innerRingCameraMoveSpeedY", gun.innerRingCameraMoveSpeedY);
    row.fraction("outerRingCameraMoveSpeedX", gun.outerRingCameraMoveSpeedX);
    row.fraction("outerRingCameraMoveSpeedY", gun.outerRingCameraMoveSpeedY);
    row.fraction("innerRadiusPercent", gun.innerRadiusPercent);
    row.fraction("attackRadius", gun.attackRadius);
    row.fraction("continuousKillTime", gun.continuousKillTime);
    row.fraction("weaponCoolingSpeed", gun.weaponCoolingSpeed);
    row.fraction("weaponMaxtemperature", gun.weaponMaxtemperature);
    row.fraction("weaponAttackAddNum", gun.weaponAttackAddNum);
    row.fraction("weaponCanAttacktemperature", gun.weaponCanAttacktemperature);
    row.fraction("weaponAttackAfterStartCoolingTime", gun.weaponAttackAfterStartCoolingTime);
    row.each("combinationExternScoreDict", [&](Row entry) {
        auto& [count, score] = gun.combinationExternScoreDict.emplace_back();
        entry.integer("count", count);
        entry.integer("externScore", score);
    });
    row.values("combinationMonsterDict", "monsterTmplId", gun.combinationMonsterDict);
    row.rows("GunInstanceSpellObjs", gun.GunInstanceSpellObjs);
    Point2D place;  // a missing coordinate repeats that of the place before
    for (const std::string key : {"partnerPos1", "partnerPos2", "partnerPos3"}) {
        row.fraction(key + "X", place.x);
        row.fraction(key + "Y", place.y);
        gun.partnerPos.push_back(place);
    }
    row.refers<CommonDictTemplate>("continuousKillDictId");
    row.refersIn<MonsterTemplate>("combinationMonsterDict", "monsterTmplId");
}

}  // namespace qd

void LoadGunInstanceConfigTemplates() {
    qd::loadTable<qd::GunInstanceConfigTemplate>("template/tpl_gunInstanceConfig.json");
}
