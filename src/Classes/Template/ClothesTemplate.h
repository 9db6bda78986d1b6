#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

struct StepTemplate {
    std::string stepName;
    std::string stepIcon;  // without effect
    std::string stepClothesName;
    std::string stepClothesIcon;
};

// A piece of a hero's outfit or of a partner's equipment. It grows in levels and steps.
struct ClothesTemplate {
    unsigned tmplId = 0;
    uint8_t position = 0;
    int levelUpGoldDictId = 0;
    int levelUpAttrGroupDictId = 0;
    int stepUpAttrGroupDictId = 0;
    int stepUpGoldDictId = 0;
    std::map<uint16_t, std::map<unsigned, uint16_t>> levelUpItemList;  // count by item, by level
    std::map<uint16_t, std::map<unsigned, uint16_t>> stepUpItemList;   // count by item, by step
    std::map<uint16_t, StepTemplate> stepList;
    std::vector<unsigned> levelAttrList;  // attribute ids
    std::vector<unsigned> stepAttrList;   // attribute ids
};

struct CodingCriticalRatio {
    float ratio = 0;      // without effect
    unsigned weight = 0;  // without effect
};

struct CodingLevelEffect {
    std::string name;
    std::string desc;
    std::map<std::string, std::string> chipCoEffectList;  // without effect
};

// Rewrites chips; higher levels succeed better.
struct CoderTemplate {
    unsigned tmplId = 0;
    int levelExpDictId = 0;
    std::string name;
    std::map<uint16_t, std::vector<CodingCriticalRatio>> levelRatioList;
    std::map<uint16_t, CodingLevelEffect> chipCoLevelEffectList;  // without effect
};

}  // namespace qd

void LoadAllClothesTemplate();
// Not part of the start.
void LoadAllCoderTemplate();
