#include "Classes/Template/ElementInstanceTemplate.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ElementInstanceConfigTemplate& config) {
    row.ints("tmplId", config.tmplId, "battleCount", config.battleCount, "resetTime", config.resetTime,
             "sweepLevel", config.sweepLevel);
    row.texts("name", config.name, "description", config.description);
    row.values("iconList", "icon", config.iconList);
}

void read(Row row, ElementStage& stage) {
    row.ints("stageId", stage.stageId, "openLevel", stage.openLevel, "costEnergy", stage.costEnergy,
             "stageLevel", stage.stageLevel, "monsterDictLevel", stage.monsterDictLevel, "rewardId", stage.rewardId,
             "suppressTmplId", stage.suppressTmplId);
    row.texts("name", stage.name);
    row.nums("difficultRatio", stage.difficultRatio, "recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<ActivityRewardTemplate>("rewardId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ElementStageGroupListTemplate& group) {
    row.ints("tmplId", group.tmplId, "elementType", group.elementType);
    row.texts("name", group.name, "showName", group.showName, "icon", group.icon, "description", group.description,
              "lockDesc", group.lockDesc);
    row.values("itemList", "itemId", group.itemList);
    row.rows("stageList", group.stageList);
    row.refersIn<ItemTemplate>("itemList", "itemId");
}

void read(Row row, ElementStageGroupOpenTimeTemplate& opening) {
    row.ints("tmplId", opening.tmplId);
    row.texts("name", opening.name);
    row.values("stageGroupList", "stageGroupId", opening.stageGroupList);
    row.refersIn<ElementStageGroupListTemplate>("stageGroupList", "stageGroupId");
}

}  // namespace qd

void LoadAllElementInstanceTemplates() {
    using namespace qd;
    loadTable<ElementInstanceConfigTemplate>("template/tpl_elementInstanceConfig.json",
                                             {ErrorLog, "tpl_elementInstanceConfig.json"}) &&
        loadTable<ElementStageGroupListTemplate>("template/tpl_elementStageGroupList.json",
                                                 {ErrorLog, "tpl_elementStageGroupList.json"}) &&
        loadTable<ElementStageGroupOpenTimeTemplate>("template/tpl_elementStageGroupOpenTime.json",
                                                     {ErrorLog, "tpl_elementStageGroupOpenTime.json"});
}
