#pragma once
#include <string>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// A kind of buff or debuff.
struct EffectTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0, stack = 0;
    bool dispelable = false, isControlDebuff = false, showBattleScene = false, showHead = false;
    int duration = 0, interval = 0;  // milliseconds
    int resourceId = 0, groupId = 0;
    std::string name, effectTag, logicType, icon;
    std::string animationStart, animationLoop, animationEnd;
    std::string description, scrollingCombatText;
};

// An effect ready to apply: its kind and the values that tune it.
struct EffectInfoTemplate {
    unsigned tmplId = 0;
    int effectId = 0;
    Params paramsObj;
    std::string description, icon, name;
};

}  // namespace qd

void LoadAllEffectTemplates();
void LoadAllEffectInfoTemplates();
