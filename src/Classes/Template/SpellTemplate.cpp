#include "Classes/Template/SpellTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, SpellTemplate& spell) {
    row.integer("tmplId", spell.tmplId);
    row.integer("type", spell.type);
    row.integer("ownerType", spell.ownerType);
    row.integer("source", spell.source);
    row.integer("damageAttrType", spell.damageAttrType);
    row.integer("hatredDictId", spell.hatredDictId);
    row.integer("baseDamageDictId", spell.baseDamageDictId);
    row.integer("castTime", spell.castTime);
    row.integer("cdTime", spell.cdTime);
    row.integer("kingTime", spell.kingTime);
    row.integer("rePowerTime", spell.rePowerTime);
    row.integer("rePowerCount", spell.rePowerCount);
    row.integer("consumeResource", spell.consumeResource);
    row.integer("consumeAmountDict", spell.consumeAmountDict);
    row.integer("skillAnger", spell.skillAnger);
    row.text("name", spell.name);
    row.text("logicType", spell.logicType);
    row.text("castAnimation", spell.castAnimation);
    row.text("icon", spell.icon);
    row.text("battleIcon", spell.battleIcon);
    row.text("description", spell.description);
    row.flag("breakTarget", spell.breakTarget);
    row.flag("breakDown", spell.breakDown);
    row.flag("isPublic", spell.isPublic);
    row.flag("isNoInitiative", spell.isNoInitiative);
    row.flag("playEffect", spell.playEffect);
    row.number("castRangeXMin", spell.castRangeXMin);
    row.number("castRangeXMax", spell.castRangeXMax);
    row.number("castRangeY", spell.castRangeY);
    row.number("spellEffectRatio", spell.spellEffectRatio);
    row.number("animationTimeScale", spell.animationTimeScale);
    if (const int type = row.id("spellTargetType").value_or(0); type >= 1 && type <= 3)
        spell.spellTargetType = 1 << type;
    row.params("paramsObj", spell);
    row.values("spineList", "spineId", spell.spineList);
    row.refers<CommonDictTemplate>("hatredDictId", "baseDamageDictId", "consumeAmountDict");
}

void read(Row row, SpellThrowObjectTemplate& object) {
    row.integer("tmplId", object.tmplId);
    row.integer("type", object.type);
    row.integer("resourceId", object.resourceId);
    row.integer("hitResourceId", object.hitResourceId);
    row.integer("speed", object.speed);
    row.integer("distance", object.distance);
    row.integer("duration", object.duration);
    row.integer("penetrateInterval", object.penetrateInterval);
    row.integer("endLogic", object.endLogic);
    row.integer("explosionRadius", object.explosionRadius);
    row.integer("gameBoxSizeX", object.gameBoxSizeX);
    row.integer("gameBoxSizeY", object.gameBoxSizeY);
    row.integer("gameBoxSizeZ", object.gameBoxSizeZ);
    row.integer("fixedDamage", object.fixedDamage);
    row.text("name", object.name);
    row.text("logicType", object.logicType);
    row.text("icon", object.icon);
    row.text("flowIcon1", object.flowIcon1);
    row.text("flowIcon2", object.flowIcon2);
    row.text("fireWord", object.fireWord);
    row.text("shotAudioEffect", object.shotAudioEffect);
    row.text("ejectAudioEffect", object.ejectAudioEffect);
    row.text("bulletShell", object.bulletShell);
    row.text("move", object.move);
    row.text("explosion", object.explosion);
    row.text("hit", object.hit);
    row.number("flowTime1", object.flowTime1);
    row.number("flowSeq1", object.flowSeq1);
    row.number("flowWidth1", object.flowWidth1);
    row.number("flowTime2", object.flowTime2);
    row.number("flowSeq2", object.flowSeq2);
    row.number("flowWidth2", object.flowWidth2);
    row.number("shellSpeed", object.shellSpeed);
    row.number("bulletScale", object.bulletScale);
    row.flag("collisionAfterExplosion", object.collisionAfterExplosion);
    row.flag("penetrate", object.penetrate);
    row.flag("moveCollision", object.moveCollision);
    row.flag("borderCollision", object.borderCollision);
    row.flag("showShadow", object.showShadow);
    row.fraction("explosionRatio", object.explosionRatio);
    row.fraction("collisionRatio", object.collisionRatio);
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
    row.fraction("attackRadius", attack.attackRadius);
    row.text("animation", attack.animation);
    row.refers<PosTemplate>("posTmplId");
}

void read(Row row, PosTemplate& positions) {
    row.natural("tmplId", positions.tmplId);
    row.text("name", positions.name);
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
