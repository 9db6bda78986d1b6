#include "Classes/Template/ElementInstanceTemplate.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ElementInstanceConfigTemplate& config) {
    row.integer("tmplId", config.tmplId);
    row.integer("battleCount", config.battleCount);
    row.integer("resetTime", config.resetTime);
    row.integer("sweepLevel", config.sweepLevel);
    row.text("name", config.name);
    row.text("description", config.description);
    row.values("iconList", "icon", config.iconList);
}

void read(Row row, ElementStage& stage) {
    row.integer("stageId", stage.stageId);
    row.integer("openLevel", stage.openLevel);
    row.integer("costEnergy", stage.costEnergy);
    row.integer("stageLevel", stage.stageLevel);
    row.integer("monsterDictLevel", stage.monsterDictLevel);
    row.integer("rewardId", stage.rewardId);
    row.integer("suppressTmplId", stage.suppressTmplId);
    row.text("name", stage.name);
    row.number("difficultRatio", stage.difficultRatio);
    row.number("recommendFight", stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<ActivityRewardTemplate>("rewardId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ElementStageGroupListTemplate& group) {
    row.integer("tmplId", group.tmplId);
    row.integer("elementType", group.elementType);
    row.text("name", group.name);
    row.text("showName", group.showName);
    row.text("icon", group.icon);
    row.text("description", group.description);
    row.text("lockDesc", group.lockDesc);
    row.values("itemList", "itemId", group.itemList);
    row.rows("stageList", group.stageList);
    row.refersIn<ItemTemplate>("itemList", "itemId");
}

void read(Row row, ElementStageGroupOpenTimeTemplate& opening) {
    row.integer("tmplId", opening.tmplId);
    row.text("name", opening.name);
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
