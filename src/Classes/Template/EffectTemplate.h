#pragma once
#include <string>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// A kind of buff or debuff.
struct EffectTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0;              // 1 helps, 2 harms, 3 outlives the battle
    uint8_t stack = 0;             // how often one fighter can carry it
    bool dispelable = false;       // without effect
    bool isControlDebuff = false;  // takes the control away
    bool showBattleScene = false;  // has an icon in the HUD
    bool showHead = false;         // is drawn over the head
    int duration = 0;              // milliseconds
    int interval = 0;              // milliseconds
    int resourceId = 0;            // skeleton on whoever carries it
    int groupId = 0;
    std::string name;
    std::string effectTag;  // without effect
    std::string logicType;  // its rule, in rules/effects
    std::string icon;
    std::string animationStart;
    std::string animationLoop;
    std::string animationEnd;
    std::string description;
    std::string scrollingCombatText;  // picture that rises as it begins
};

// An effect ready to apply: its kind and the values that tune it.
struct EffectInfoTemplate {
    unsigned tmplId = 0;
    int effectId = 0;  // its kind in tpl_effect
    Params paramsObj;  // what its rule reads
    std::string description;
    std::string icon;  // without effect
    std::string name;
};

}  // namespace qd

void LoadAllEffectTemplates();
void LoadAllEffectInfoTemplates();
