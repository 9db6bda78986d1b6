#include "Classes/Template/SpellTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, SpellTemplate& spell) {
    row.ints("tmplId", spell.tmplId, "type", spell.type, "ownerType", spell.ownerType, "source", spell.source,
             "damageAttrType", spell.damageAttrType, "hatredDictId", spell.hatredDictId,
             "baseDamageDictId", spell.baseDamageDictId, "castTime", spell.castTime, "cdTime", spell.cdTime,
             "kingTime", spell.kingTime, "rePowerTime", spell.rePowerTime, "rePowerCount", spell.rePowerCount,
             "consumeResource", spell.consumeResource, "consumeAmountDict", spell.consumeAmountDict,
             "skillAnger", spell.skillAnger);
    row.texts("name", spell.name, "logicType", spell.logicType, "castAnimation", spell.castAnimation,
              "icon", spell.icon, "battleIcon", spell.battleIcon, "description", spell.description);
    row.flags("breakTarget", spell.breakTarget, "breakDown", spell.breakDown, "isPublic", spell.isPublic,
              "isNoInitiative", spell.isNoInitiative, "playEffect", spell.playEffect);
    row.nums("castRangeXMin", spell.castRangeXMin, "castRangeXMax", spell.castRangeXMax, "castRangeY", spell.castRangeY,
             "spellEffectRatio", spell.spellEffectRatio, "animationTimeScale", spell.animationTimeScale);
    if (const int type = row.id("spellTargetType").value_or(0); type >= 1 && type <= 3)
        spell.spellTargetType = 1 << type;
    row.params("paramsObj", spell);
    row.values("spineList", "spineId", spell.spineList);
    row.refers<CommonDictTemplate>("hatredDictId", "baseDamageDictId", "consumeAmountDict");
}

void read(Row row, SpellThrowObjectTemplate& object) {
    row.ints("tmplId", object.tmplId, "type", object.type, "resourceId", object.resourceId,
             "hitResourceId", object.hitResourceId, "speed", object.speed, "distance", object.distance,
             "duration", object.duration, "penetrateInterval", object.penetrateInterval, "endLogic", object.endLogic,
             "explosionRadius", object.explosionRadius, "gameBoxSizeX", object.gameBoxSizeX,
             "gameBoxSizeY", object.gameBoxSizeY, "gameBoxSizeZ", object.gameBoxSizeZ,
             "fixedDamage", object.fixedDamage);
    row.texts("name", object.name, "logicType", object.logicType, "icon", object.icon, "flowIcon1", object.flowIcon1,
              "flowIcon2", object.flowIcon2, "fireWord", object.fireWord, "shotAudioEffect", object.shotAudioEffect,
              "ejectAudioEffect", object.ejectAudioEffect, "bulletShell", object.bulletShell, "move", object.move,
              "explosion", object.explosion, "hit", object.hit);
    row.nums("flowTime1", object.flowTime1, "flowSeq1", object.flowSeq1, "flowWidth1", object.flowWidth1,
             "flowTime2", object.flowTime2, "flowSeq2", object.flowSeq2, "flowWidth2", object.flowWidth2,
             "shellSpeed", object.shellSpeed, "bulletScale", object.bulletScale);
    row.flags("collisionAfterExplosion", object.collisionAfterExplosion, "penetrate", object.penetrate,
              "moveCollision", object.moveCollision, "borderCollision", object.borderCollision,
              "showShadow", object.showShadow);
    row.reals("explosionRatio", object.explosionRatio, "collisionRatio", object.collisionRatio);
    row.params("paramsObj", object);
    row.each("effectList", [&](Row entry) {
        auto& [effectId, tmplType] = object.effectList.emplace_back();
        entry.ints("effectId", effectId, "tmplType", tmplType);
    });
}

void read(Row row, RandomRegionalAttackTemplate& attack) {
    row.uints("tmplId", attack.tmplId, "amount", attack.amount, "posReferenceType", attack.posReferenceType,
              "type", attack.type, "posTmplId", attack.posTmplId, "animationResourceId", attack.animationResourceId);
    row.reals("attackRadius", attack.attackRadius);
    row.texts("animation", attack.animation);
    row.refers<PosTemplate>("posTmplId");
}

void read(Row row, PosTemplate& positions) {
    row.uints("tmplId", positions.tmplId);
    row.texts("name", positions.name);
    row.each("positionList", [&](Row entry) {
        Point2D point;
        entry.nums("x", point.x, "y", point.y);
        positions.positionList.push_back(ConvertFromWorldSpaceToGameSpace(point));
    });
}

}  // namespace qd

void LoadAllSpellTemplates() {
    qd::loadTable<qd::SpellTemplate>("template/tpl_spell.json", {base::log, "spells.json"});
}

void LoadAllSpellThrowObjectTemplates() {
    qd::loadTable<qd::SpellThrowObjectTemplate>("template/tpl_spellThrowObejct.json",
                                                {qd::ErrorLog, "tpl_spellThrowObject.json"});
}

void LoadAllRandomRegionalAttackTemplates() {
    qd::loadTable<qd::RandomRegionalAttackTemplate>("template/tpl_randomRegionalAttack.json");
}

void LoadAllPosTemplates() { qd::loadTable<qd::PosTemplate>("template/tpl_pos.json"); }
