#include "Classes/Template/SceneTemplate.h"

#include <algorithm>

#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/MapTemplate.h"
#include "Classes/Template/Row.h"
#include "core/random.h"

namespace qd {

static Point2D readPoint(Row row) {
    Point2D point;
    row.number("x", point.x);
    row.number("y", point.y);
    return ConvertFromWorldSpaceToGameSpace(point);
}

static MonsterSequence readMonsters(Row row) {
    MonsterSequence monsters;
    read(row, monsters);
    row.FIELDS(monsters.hpRatio);
    row.natural("isRandom", monsters.isRandom);
    row.FIELDS(monsters.effectAudioPath);
    return monsters;
}

void read(Row row, SectionEvent& event) {
    row.FIELDS(event.eventId, event.logicType);
    row.natural("posType", event.posType);
    row.params("baseParams", event.baseParams);
    row.plain("operationEventIdList", event.operationEventIdList);
    row.rows("spawnFinishEvents", event.spawnFinishEvents);
    row.rows("killedFinishEvents", event.killedFinishEvents);
    row.each("monsterSequence", [&](Row entry) { event.monsterSequence.push_back(readMonsters(entry)); });
    row.each("positionList", [&](Row point) { event.positionList.push_back(readPoint(point)); });
}

void read(Row row, SectionTemplate& section) {
    row.integer("sectionId", section.sectionId);
    int maxMonster = 0;
    row.integer("maxMonster", maxMonster);
    section.maxMonster = static_cast<uint16_t>(std::clamp(maxMonster, 0, UINT16_MAX));
    row.FIELDS(section.name, section.lock, section.enable, section.left, section.right);
    row.rows("enterEvents", section.enterEvents);
    row.rows("heartbeatEvents", section.heartbeatEvents);
    row.rows("finishEvents", section.finishEvents);
    row.plain("finishEventIdList", section.finishEventIdList);
}

void read(Row row, TriggerEvent& event) {
    row.FIELDS(event.eventId, event.logicType);
    row.params("baseParams", event.baseParams);
}

void read(Row row, TriggerTemplate& trigger) {
    row.FIELDS(trigger.triggerId, trigger.resourceId, trigger.width, trigger.height, trigger.enable, trigger.animation);
    const Point2D place = readPoint(row);
    trigger.x = place.x;
    trigger.y = place.y;
    row.rows("enterEvents", trigger.enterEvents);
}

static std::shared_ptr<const SectionTemplate> readSection(Row row) {
    auto section = std::make_shared<SectionTemplate>();
    read(row, *section);
    return section;
}

// Some of the listed section groups, other ones each time the scene is loaded.
static void drawSections(Row row, SceneTemplate& scene) {
    std::vector<int> groups;
    int amount = 0;
    row.plain("sectionList", groups);
    row.integer("initSectionNum", amount);
    row.integer("initSectionCount", scene.initSectionCount);
    if (groups.empty() || amount <= 0) return;
    for (const auto& [place, _] : RandomIntNWithoutRepeat(0, static_cast<int>(groups.size()) - 1, amount))
        if (auto section = getSectionFromSectionGroup(groups[place])) scene.sections.push_back(std::move(section));
}

void read(Row row, SceneTemplate& scene) {
    row.FIELDS(scene.tmplId, scene.mapId, scene.battleProgress, scene.switchMapId, scene.mapPath, scene.switchMapPath,
               scene.logicType, scene.groundEffect);
    Row guide = row.object("guideConfig");
    guide.FIELDS(scene.guideId, scene.isRepeat);
    row.plain("environmentEffect", scene.environmentEffect);
    row.plain("cutSceneIds", scene.cutSceneIds);
    row.rows("triggers", scene.triggers);
    if (row.hasList("sectionList"))
        drawSections(row, scene);
    else
        row.each("sections", [&](Row entry) { scene.sections.push_back(readSection(entry)); });
    row.refers<MapTemplate>("mapId", "switchMapId");
    row.refers<CutSceneTemplate>("cutSceneIds");
    row.refers<SectionGroupTemplate>("sectionList");
}

static void read(Row row, SectionGroupTemplate& group) { group.section = readSection(row); }
static unsigned keyOf(const SectionGroupTemplate& group) { return group.section->sectionId; }

std::shared_ptr<const SectionTemplate> getSectionFromSectionGroup(int groupId) {
    if (const auto* group = getTemplate<SectionGroupTemplate>(groupId)) return group->section;
    ErrorLog("There is no section group %d", groupId);
    return nullptr;
}

}  // namespace qd

void LoadSceneTemplates(unsigned id) {
    qd::loadOne<qd::SceneTemplate>("template/tpl_scenes/" + std::to_string(id) + ".json", id);
}

void ClearSceneTemplates(unsigned id) { qd::TemplateManager<qd::SceneTemplate>::getInstance()->removeTemplate(id); }

void LoadAllSectionGroupTemplates() { qd::loadTable<qd::SectionGroupTemplate>("template/tpl_sectionGroup.json"); }
