#include "Classes/Template/InstanceTemplate.h"

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SceneTemplate.h"
#include "core/geometry.h"

namespace qd {

void read(Row row, InstanceEndTemplate& end) {
    row.FIELDS(end.index, end.monsterEndX, end.monsterEndWidth, end.monsterEndY, end.monsterEndHeight,
               end.barracksMonsterId);
    row.refers<MonsterTemplate>("barracksMonsterId");
}

void read(Row row, InstanceMileStoneTemplate& milestone) {
    row.FIELDS(milestone.index, milestone.name, milestone.logicType);
    row.params("params", milestone.params);
}

void read(Row row, InstanceFailTemplate& fail) {
    row.FIELDS(fail.index, fail.group, fail.name, fail.logicType);
    row.params("params", fail.params);
}

void read(Row row, SingleObjectiveTemplate& objective) {
    row.FIELDS(objective.step, objective.param1, objective.param2, objective.name, objective.logicType,
               objective.description);
}

static void addFail(InstanceTemplate& instance, const char* logicType, int group) {
    const auto index = static_cast<uint16_t>(instance.fails.size() + 1);
    instance.fails.push_back({.index = index, .logicType = logicType, .group = group});
}

void read(Row row, InstanceTemplate& instance) {
    row.FIELDS(instance.tmplId, instance.startSceneId, instance.startY, instance.endX, instance.headSpineId,
               instance.hideDropItem, instance.logicType, instance.BGM, instance.battleBGM);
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
    // To the loading scene.
    row.leaves({"name", "map", "startPointX", "startPointY", "touchHurt", "touchHurtSpellId", "autoRun"});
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
