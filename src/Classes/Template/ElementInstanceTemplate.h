#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// The rules of the trials. The game uses the record with id 1.
struct ElementInstanceConfigTemplate {
    int tmplId = 0;
    std::string name;
    std::string description;
    int battleCount = 0;
    int resetTime = 0;  // hour
    int sweepLevel = 0;
    std::vector<std::string> iconList;
};

struct ElementStage {
    int stageId = 0;
    std::string name;
    int openLevel = 0;
    int costEnergy = 0;
    int stageLevel = 0;
    int monsterDictLevel = 0;
    int rewardId = 0;
    float difficultRatio = 1;  // of the monsters' health and damage
    float suppressTmplId = 0;
    float recommendFight = 100;
};

// The trials of one element.
struct ElementStageGroupListTemplate {
    int tmplId = 0;
    std::string name;
    std::string showName;
    std::string icon;  // without effect
    std::string description;
    std::string lockDesc;
    int elementType = 0;
    std::vector<unsigned> itemList;
    std::vector<ElementStage> stageList;
};

// Groups of trials that open together.
struct ElementStageGroupOpenTimeTemplate {
    int tmplId = 0;
    std::string name;
    std::vector<unsigned> stageGroupList;
};

}  // namespace qd

void LoadAllElementInstanceTemplates();
