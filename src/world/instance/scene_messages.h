// What section and trigger events tell the battle scene to show.
#pragma once

#include <string>
#include <vector>

#include "Classes/Template/CutSceneTemplate.h"

namespace qd {

struct CutSceneMsg {
    int pauseLevel = 0;
    int durationMs = 0;
    bool isControl = false;  // the player keeps control meanwhile
    bool hideAvatar = false;
    std::vector<CutSceneStep> steps;
};

// The result is false when the cut scene has no steps, but the message has been overwritten by
// then all the same.
inline bool createCutSceneMsg(const CutSceneTemplate& tmpl, CutSceneMsg& message) {
    // Values are matched by position, so a change to the field order of CutSceneMsg must be made
    // here too. The template gives no hideAvatar, which starts as false.
    message = {tmpl.pauseLevel, tmpl.endTime, tmpl.isControl, false, tmpl.cutscene};
    return !tmpl.cutscene.empty();
}

struct CreateSpineMsg {
    int resourceId = 0;
    float left = 0, right = 0, y = 0;
    float scale = 1;
    int layerTag = 0, spineTag = 0;
    float zIndex = 0;
    bool isMove = false;
    float duration = 0;
    std::string animation;
};

struct ShowSpineInWindowMsg {
    float x = 0, y = 0;
    int resourceId = 0;
    std::string animation;
    int tag = 0;
    bool repeat = true;
};

struct HideSpineInWindowMsg {
    int tag = 0;
};

}  // namespace qd
