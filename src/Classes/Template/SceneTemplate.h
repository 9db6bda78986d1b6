#pragma once
#include <memory>
#include <string>
#include <vector>

#include "Classes/Template/MonsterSequence.h"
#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"
#include "core/geometry.h"

namespace qd {

// Something a section does: spawn monsters, open a door, play a cut-scene.
struct SectionEvent {
    int eventId = 0;
    std::string logicType;  // its rule, in rules/modes/section_events.cpp
    Params baseParams;
    std::vector<int16_t> operationEventIdList;     // events this one acts on
    std::vector<SectionEvent> spawnFinishEvents;   // once all its monsters have come
    std::vector<SectionEvent> killedFinishEvents;  // once they are gone
    uint16_t posType = 0;                          // without effect
    std::vector<MonsterSequence> monsterSequence;
    std::vector<Point2D> positionList;  // game space
};

// A stretch of a scene, with what happens on entering it, on each heartbeat and at its end.
struct SectionTemplate {
    uint16_t sectionId = 0;
    uint16_t maxMonster = 0;  // alive at once
    std::string name;
    bool lock = false;    // a wall until an event opens it
    bool enable = false;  // true: begins at once, without its beats
    float left = 0;       // along the ground
    float right = 0;
    std::vector<SectionEvent> enterEvents;
    std::vector<SectionEvent> heartbeatEvents;  // one each second
    std::vector<SectionEvent> finishEvents;     // at its end
    std::vector<int16_t> finishEventIdList;     // the section is over when these are
};

struct TriggerEvent {
    int eventId = 0;        // without effect
    std::string logicType;  // its rule, in rules/modes/trigger_events.cpp
    Params baseParams;
};

// An area that does something when the hero walks in.
struct TriggerTemplate {
    int triggerId = 0;
    float x = 0;  // game space
    float y = 0;  // game space
    float width = 0;
    float height = 0;
    bool enable = false;  // from the beginning
    std::string animation;
    int resourceId = 0;  // its skeleton
    std::vector<TriggerEvent> enterEvents;
};

// One area of an instance. Each has a file of its own, read when an instance with it is created.
struct SceneTemplate {
    unsigned tmplId = 0;
    int mapId = 0;             // a row of scene/maps.json
    int battleProgress = 100;  // percent of the HUD's bar that it fills
    std::string mapPath;
    int switchMapId = 0;  // another map, which an event changes to
    std::string switchMapPath;
    std::string logicType;
    std::vector<std::shared_ptr<const SectionTemplate>> sections;  // its own, or drawn from the section groups
    std::vector<TriggerTemplate> triggers;
    std::vector<int> cutSceneIds;                // to load ahead
    int initSectionCount = 0;                    // how many of them are used; 0: all
    int guideId = -1;                            // without effect
    bool isRepeat = false;                       // without effect
    std::vector<std::string> environmentEffect;  // particles before the picture
    std::string groundEffect;                    // and on the ground
};

// A section that several scenes may draw.
struct SectionGroupTemplate {
    std::shared_ptr<const SectionTemplate> section;
};

// Null, with a line in the log, when there is no such group.
std::shared_ptr<const SectionTemplate> getSectionFromSectionGroup(int groupId);

}  // namespace qd

void LoadSceneTemplates(unsigned id);
void ClearSceneTemplates(unsigned id);
void LoadAllSectionGroupTemplates();
