#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// One step of a script. What the values and actions mean, the player of the scene knows.
struct CutSceneStep {
    Params values;
    std::vector<int> character;
    std::vector<Params> actions;
};

// A scripted scene of a stage.
struct CutSceneTemplate {
    int id = 0;
    int endTime = 0;     // milliseconds
    int pauseLevel = 0;  // set while a scene that takes control is playing
    bool isControl = false;
    std::vector<CutSceneStep> cutscene;
};

// Which slots of a skeleton a look hides, and what it puts in others.
struct SkinTemplate {
    std::string showId;
    std::set<std::string> closeSlots;
    std::map<std::string, std::string> slots;  // attachment by slot
};

struct SoundTemplate {
    std::string strId;
    std::string name;
    std::string url;  // path of the file
};

}  // namespace qd

void LoadAllCutSceneTemplates();
void LoadAllSkins();
void LoadAllSoundTemplates();
