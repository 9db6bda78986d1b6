#include "Classes/Template/ElementInstanceTemplate.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ElementInstanceConfigTemplate& config) {
    row.FIELDS(config.tmplId, config.battleCount, config.resetTime, config.sweepLevel, config.name, config.description);
    row.values("iconList", "icon", config.iconList);
}

void read(Row row, ElementStage& stage) {
    row.FIELDS(stage.stageId, stage.openLevel, stage.costEnergy, stage.stageLevel, stage.monsterDictLevel,
               stage.rewardId);
    row.integer("suppressTmplId", stage.suppressTmplId);
    row.FIELDS(stage.name, stage.difficultRatio, stage.recommendFight);
    row.refers<StageTemplate>("stageId");
    row.refers<ActivityRewardTemplate>("rewardId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ElementStageGroupListTemplate& group) {
    row.FIELDS(group.tmplId, group.elementType, group.name, group.showName, group.icon, group.description,
               group.lockDesc);
    row.values("itemList", "itemId", group.itemList);
    row.rows("stageList", group.stageList);
    row.refersIn<ItemTemplate>("itemList", "itemId");
}

void read(Row row, ElementStageGroupOpenTimeTemplate& opening) {
    row.FIELDS(opening.tmplId, opening.name);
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
