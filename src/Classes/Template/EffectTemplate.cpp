#include "Classes/Template/EffectTemplate.h"

#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, EffectTemplate& effect) {
    row.FIELDS(effect.tmplId, effect.type, effect.stack, effect.duration, effect.interval, effect.resourceId,
               effect.groupId, effect.dispelable, effect.isControlDebuff, effect.showBattleScene, effect.showHead,
               effect.name, effect.effectTag, effect.logicType, effect.icon, effect.animationStart,
               effect.animationLoop, effect.animationEnd, effect.description, effect.scrollingCombatText);
}

void read(Row row, EffectInfoTemplate& info) {
    row.FIELDS(info.tmplId, info.effectId, info.description, info.icon, info.name);
    row.params("paramsObj", info.paramsObj);
    row.refers<EffectTemplate>("effectId");
}

}  // namespace qd

void LoadAllEffectTemplates() { qd::loadTable<qd::EffectTemplate>("template/tpl_effect.json"); }
void LoadAllEffectInfoTemplates() { qd::loadTable<qd::EffectInfoTemplate>("template/tpl_effectInfo.json"); }
