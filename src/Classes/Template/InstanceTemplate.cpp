#include "Classes/Template/InstanceTemplate.h"

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SceneTemplate.h"
#include "core/geometry.h"

namespace qd {

void read(Row row, InstanceEndTemplate& end) {
    row.integer("index", end.index);
    row.integer("monsterEndX", end.monsterEndX);
    row.integer("monsterEndWidth", end.monsterEndWidth);
    row.integer("monsterEndY", end.monsterEndY);
    row.integer("monsterEndHeight", end.monsterEndHeight);
    row.integer("barracksMonsterId", end.barracksMonsterId);
    row.refers<MonsterTemplate>("barracksMonsterId");
}

void read(Row row, InstanceMileStoneTemplate& milestone) {
    row.integer("index", milestone.index);
    row.text("name", milestone.name);
    row.text("logicType", milestone.logicType);
    row.params("params", milestone.params);
}

void read(Row row, InstanceFailTemplate& fail) {
    row.integer("index", fail.index);
    row.integer("group", fail.group);
    row.text("name", fail.name);
    row.text("logicType", fail.logicType);
    row.params("params", fail.params);
}

void read(Row row, SingleObjectiveTemplate& objective) {
    row.integer("step", objective.step);
    row.integer("param1", objective.param1);
    row.integer("param2", objective.param2);
    row.text("name", objective.name);
    row.text("logicType", objective.logicType);
    row.text("description", objective.description);
}

static void addFail(InstanceTemplate& instance, const char* logicType, int group) {
    const auto index = static_cast<uint16_t>(instance.fails.size() + 1);
    instance.fails.push_back({.index = index, .logicType = logicType, .group = group});
}

void read(Row row, InstanceTemplate& instance) {
    row.integer("tmplId", instance.tmplId);
    row.integer("startSceneId", instance.startSceneId);
    row.integer("startY", instance.startY);
    row.integer("endX", instance.endX);
    row.integer("headSpineId", instance.headSpineId);
    row.flag("hideDropItem", instance.hideDropItem);
    row.text("logicType", instance.logicType);
    row.text("BGM", instance.BGM);
    row.text("battleBGM", instance.battleBGM);
    const Point2D start = ConvertFromWorldSpaceToGameSpace({0, static_cast<float>(instance.startY)});
    instance.startY = static_cast<int>(std::clamp(start.y, -2e9f, 2e9f));
    row.mapFirst("ends", instance.ends, &InstanceEndTemplate::index);
    row.rows("milestones", instance.milestones);
    row.rows("fails", instance.fails);
    row.rows("objectives", instance.objectives);
    row.plain("scenes", instance.scenes);
    row.plain("temporaryPartner", instance.temporaryPartner);
    row.params("params", instance.params);
    addFail(instance, "AvatarDeathInstanceFailLogic", -1000);
    addFail(instance, "TimeOverInstanceFailLogic", -1001);
    row.refers<SceneTemplate>("startSceneId");
    row.refers<PartnerTemporaryTemplate>("temporaryPartner");
}

}  // namespace qd

void LoadInstanceTemplates(unsigned id) {
    qd::loadOne<qd::InstanceTemplate>("template/tpl_instance/" + std::to_string(id) + ".json", id);
}

void ClearInstanceTemplates(unsigned id) {
    qd::TemplateManager<qd::InstanceTemplate>::getInstance()->removeTemplate(id);
}
