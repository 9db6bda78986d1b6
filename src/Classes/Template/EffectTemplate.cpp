#include "Classes/Template/EffectTemplate.h"

#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, EffectTemplate& effect) {
    row.integer("tmplId", effect.tmplId);
    row.integer("type", effect.type);
    row.integer("stack", effect.stack);
    row.integer("duration", effect.duration);
    row.integer("interval", effect.interval);
    row.integer("resourceId", effect.resourceId);
    row.integer("groupId", effect.groupId);
    row.flag("dispelable", effect.dispelable);
    row.flag("isControlDebuff", effect.isControlDebuff);
    row.flag("showBattleScene", effect.showBattleScene);
    row.flag("showHead", effect.showHead);
    row.text("name", effect.name);
    row.text("effectTag", effect.effectTag);
    row.text("logicType", effect.logicType);
    row.text("icon", effect.icon);
    row.text("animationStart", effect.animationStart);
    row.text("animationLoop", effect.animationLoop);
    row.text("animationEnd", effect.animationEnd);
    row.text("description", effect.description);
    row.text("scrollingCombatText", effect.scrollingCombatText);
}

void read(Row row, EffectInfoTemplate& info) {
    row.integer("tmplId", info.tmplId);
    row.integer("effectId", info.effectId);
    row.text("description", info.description);
    row.text("icon", info.icon);
    row.text("name", info.name);
    row.params("paramsObj", info.paramsObj);
    row.refers<EffectTemplate>("effectId");
}

}  // namespace qd

void LoadAllEffectTemplates() { qd::loadTable<qd::EffectTemplate>("template/tpl_effect.json"); }
void LoadAllEffectInfoTemplates() { qd::loadTable<qd::EffectInfoTemplate>("template/tpl_effectInfo.json"); }
