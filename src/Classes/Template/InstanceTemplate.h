#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// A place the monsters must not reach.
struct InstanceEndTemplate {
    uint16_t index = 0;
    int monsterEndX = 0;
    int monsterEndWidth = 0;
    int monsterEndY = 0;
    int monsterEndHeight = 0;
    int barracksMonsterId = 0;
};

// What must be done to win.
struct InstanceMileStoneTemplate {
    uint16_t index = 0;
    std::string name;
    std::string logicType;
    Params params;
};

// What loses the stage.
struct InstanceFailTemplate {
    uint16_t index = 0;
    std::string name;
    std::string logicType;
    int group = 0;
    Params params;
};

// A goal that is shown on the way.
struct SingleObjectiveTemplate {
    int step = 0;
    int param1 = 0;
    int param2 = 0;  // without effect
    std::string name;
    std::string logicType;
    std::string description;
};

// One run of a stage. Each has a file of its own, read when the run is created.
struct InstanceTemplate {
    unsigned tmplId = 0;
    unsigned startSceneId = 0;
    int startY = 0;  // game space
    int endX = 0;    // game space
    std::map<unsigned, InstanceEndTemplate> ends;
    bool hideDropItem = false;
    std::vector<InstanceMileStoneTemplate> milestones;
    std::vector<InstanceFailTemplate> fails;  // ends with the two that hold everywhere: a dead hero, no time left
    std::vector<SingleObjectiveTemplate> objectives;
    std::vector<unsigned> scenes;
    std::vector<unsigned> temporaryPartner;  // partners lent for this run
    Params params;
    std::string logicType;
    std::string BGM;  // the loading scene reads these two by itself
    std::string battleBGM;
    int headSpineId = 0;
};

}  // namespace qd

void LoadInstanceTemplates(unsigned id);
void ClearInstanceTemplates(unsigned id);
