#include "Classes/Template/EffectTemplate.h"

#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, EffectTemplate& effect) {
    row.ints("tmplId", effect.tmplId, "type", effect.type, "stack", effect.stack, "duration", effect.duration,
             "interval", effect.interval, "resourceId", effect.resourceId, "groupId", effect.groupId);
    row.flags("dispelable", effect.dispelable, "isControlDebuff", effect.isControlDebuff,
              "showBattleScene", effect.showBattleScene, "showHead", effect.showHead);
    row.texts("name", effect.name, "effectTag", effect.effectTag, "logicType", effect.logicType, "icon", effect.icon,
              "animationStart", effect.animationStart, "animationLoop", effect.animationLoop,
              "animationEnd", effect.animationEnd, "description", effect.description,
              "scrollingCombatText", effect.scrollingCombatText);
}

void read(Row row, EffectInfoTemplate& info) {
    row.ints("tmplId", info.tmplId, "effectId", info.effectId);
    row.texts("description", info.description, "icon", info.icon, "name", info.name);
    row.params("paramsObj", info.paramsObj);
    row.refers<EffectTemplate>("effectId");
}

}  // namespace qd

void LoadAllEffectTemplates() { qd::loadTable<qd::EffectTemplate>("template/tpl_effect.json"); }
void LoadAllEffectInfoTemplates() { qd::loadTable<qd::EffectInfoTemplate>("template/tpl_effectInfo.json"); }
