#include "Classes/Template/SpellTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, SpellTemplate& spell) {
    row.FIELDS(spell.tmplId, spell.type, spell.ownerType, spell.source, spell.damageAttrType, spell.hatredDictId,
               spell.baseDamageDictId, spell.castTime, spell.cdTime, spell.kingTime, spell.rePowerTime,
               spell.rePowerCount, spell.consumeResource, spell.consumeAmountDict, spell.skillAnger, spell.name,
               spell.logicType, spell.castAnimation, spell.icon, spell.battleIcon, spell.description, spell.breakTarget,
               spell.breakDown, spell.isPublic, spell.isNoInitiative, spell.playEffect, spell.castRangeXMin,
               spell.castRangeXMax, spell.castRangeY, spell.spellEffectRatio, spell.animationTimeScale);
    if (const int type = row.id("spellTargetType").value_or(0); type >= 1 && type <= 3)
        spell.spellTargetType = 1 << type;
    row.params("paramsObj", spell);
    row.values("spineList", "spineId", spell.spineList);
    row.refers<CommonDictTemplate>("hatredDictId", "baseDamageDictId", "consumeAmountDict");
}

void read(Row row, SpellThrowObjectTemplate& object) {
    row.FIELDS(object.tmplId, object.type, object.resourceId, object.hitResourceId, object.speed, object.distance,
               object.duration, object.penetrateInterval, object.endLogic, object.explosionRadius, object.gameBoxSizeX,
               object.gameBoxSizeY, object.gameBoxSizeZ, object.fixedDamage, object.name, object.logicType, object.icon,
               object.flowIcon1, object.flowIcon2, object.fireWord, object.shotAudioEffect, object.ejectAudioEffect,
               object.bulletShell, object.move, object.explosion, object.hit, object.flowTime1, object.flowSeq1,
               object.flowWidth1, object.flowTime2, object.flowSeq2, object.flowWidth2, object.shellSpeed,
               object.bulletScale, object.collisionAfterExplosion, object.penetrate, object.moveCollision,
               object.borderCollision, object.showShadow, object.explosionRatio, object.collisionRatio);
    row.params("paramsObj", object);
    row.each("effectList", [&](Row entry) {
        auto& [effectId, tmplType] = object.effectList.emplace_back();
        entry.integer("effectId", effectId);
        entry.integer("tmplType", tmplType);
    });
}

void read(Row row, RandomRegionalAttackTemplate& attack) {
    row.natural("tmplId", attack.tmplId);
    row.natural("amount", attack.amount);
    row.natural("posReferenceType", attack.posReferenceType);
    row.natural("type", attack.type);
    row.natural("posTmplId", attack.posTmplId);
    row.natural("animationResourceId", attack.animationResourceId);
    row.FIELDS(attack.attackRadius, attack.animation);
    row.refers<PosTemplate>("posTmplId");
}

void read(Row row, PosTemplate& positions) {
    row.natural("tmplId", positions.tmplId);
    row.FIELDS(positions.name);
    row.each("positionList", [&](Row entry) {
        Point2D point;
        entry.number("x", point.x);
        entry.number("y", point.y);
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
