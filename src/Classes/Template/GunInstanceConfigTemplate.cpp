#include "Classes/Template/GunInstanceConfigTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, GunInstanceSpellObj& spell) {
    row.FIELDS(spell._index, spell.rePowerTime, spell.icon, spell.logicType);
    row.params("paramsObj", spell);
}

void read(Row row, GunInstanceConfigTemplate& gun) {
    row.FIELDS(gun.tmplId, gun.weaponResourceId, gun.attackEffectResourceId, gun.weaponUIHeight, gun.enableSectionId,
               gun.continuousKillDictId, gun.combinationSimpleCount, gun.name, gun.description, gun.gunAttackSound,
               gun.aniStand, gun.aniAttack, gun.aniDeath, gun.aniOverHeated, gun.aniAttackEffectEnemy,
               gun.aniAttackEffectGround, gun.innerRingCameraMoveSpeedX, gun.innerRingCameraMoveSpeedY,
               gun.outerRingCameraMoveSpeedX, gun.outerRingCameraMoveSpeedY, gun.innerRadiusPercent, gun.attackRadius,
               gun.continuousKillTime, gun.weaponCoolingSpeed, gun.weaponMaxtemperature, gun.weaponAttackAddNum,
               gun.weaponCanAttacktemperature, gun.weaponAttackAfterStartCoolingTime);
    row.each("combinationExternScoreDict", [&](Row entry) {
        auto& [count, score] = gun.combinationExternScoreDict.emplace_back();
        entry.integer("count", count);
        entry.integer("externScore", score);
    });
    row.values("combinationMonsterDict", "monsterTmplId", gun.combinationMonsterDict);
    row.rows("GunInstanceSpellObjs", gun.GunInstanceSpellObjs);
    Point2D place;  // a missing coordinate repeats that of the place before
    for (const std::string key : {"partnerPos1", "partnerPos2", "partnerPos3"}) {
        row.number(key + "X", place.x);
        row.number(key + "Y", place.y);
        gun.partnerPos.push_back(place);
    }
    row.refers<CommonDictTemplate>("continuousKillDictId");
    row.refersIn<MonsterTemplate>("combinationMonsterDict", "monsterTmplId");
}

}  // namespace qd

void LoadGunInstanceConfigTemplates() {
    qd::loadTable<qd::GunInstanceConfigTemplate>("template/tpl_gunInstanceConfig.json");
}
