#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

struct StepTemplate {
    std::string stepName, stepIcon, stepClothesName, stepClothesIcon;
};

// A piece of a hero's outfit or of a partner's equipment. It grows in levels and steps.
struct ClothesTemplate {
    unsigned tmplId = 0;
    uint8_t position = 0;
    int levelUpGoldDictId = 0, levelUpAttrGroupDictId = 0, stepUpAttrGroupDictId = 0, stepUpGoldDictId = 0;
    std::map<uint16_t, std::map<unsigned, uint16_t>> levelUpItemList,
        stepUpItemList;  // count by item, by level or step
    std::map<uint16_t, StepTemplate> stepList;
    std::vector<unsigned> levelAttrList, stepAttrList;  // attribute ids
};

struct CodingCriticalRatio {
    float ratio = 0;
    unsigned weight = 0;
};

struct CodingLevelEffect {
    std::string name, desc;
    std::map<std::string, std::string> chipCoEffectList;  // description by name
};

// Rewrites chips; higher levels succeed better.
struct CoderTemplate {
    unsigned tmplId = 0;
    int levelExpDictId = 0;
    std::string name;
    std::map<uint16_t, std::vector<CodingCriticalRatio>> levelRatioList;
    std::map<uint16_t, CodingLevelEffect> chipCoLevelEffectList;
};

}  // namespace qd

void LoadAllClothesTemplate();
// Not part of the start.
void LoadAllCoderTemplate();
