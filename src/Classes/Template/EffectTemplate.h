#pragma once
#include <string>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// A kind of buff or debuff.
struct EffectTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0;
    uint8_t stack = 0;
    bool dispelable = false;
    bool isControlDebuff = false;
    bool showBattleScene = false;
    bool showHead = false;
    int duration = 0;  // milliseconds
    int interval = 0;  // milliseconds
    int resourceId = 0;
    int groupId = 0;
    std::string name;
    std::string effectTag;
    std::string logicType;
    std::string icon;
    std::string animationStart;
    std::string animationLoop;
    std::string animationEnd;
    std::string description;
    std::string scrollingCombatText;
};

// An effect ready to apply: its kind and the values that tune it.
struct EffectInfoTemplate {
    unsigned tmplId = 0;
    int effectId = 0;
    Params paramsObj;
    std::string description;
    std::string icon;
    std::string name;
};

}  // namespace qd

void LoadAllEffectTemplates();
void LoadAllEffectInfoTemplates();
