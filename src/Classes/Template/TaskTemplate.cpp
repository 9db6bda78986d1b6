#include "Classes/Template/TaskTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, TaskTemplate& task) {
    row.integer("tmplId", task.tmplId);
    row.integer("superMoney", task.superMoney);
    row.integer("exp", task.exp);
    row.FIELDS(task.description, task.name, task.logicType);
    row.pairsFirst("finance", "type", "count", task.finance);
    row.pairsFirst("items", "itemId", "amount", task.items);
    row.pairsFirst("params", "key", "value", task.params);
    row.refersIn<MoneyTemplate>("finance", "type");
    row.refersIn<ItemTemplate>("items", "itemId");
}

int TaskTemplate::getParam(const std::string& name) const {
    const auto found = params.find(name);
    return found == params.end() ? 0 : found->second;
}

void read(Row row, TasksLineTemplate& line) {
    row.FIELDS(line.tmplId, line.type, line.triggerType, line.paramVal, line.name, line.icon);
    row.values("taskList", "taskId", line.taskList);
    row.refersIn<TaskTemplate>("taskList", "taskId");
}

void read(Row row, PartnerTaskQualityTemplate& quality) {
    row.FIELDS(quality.qualityId, quality.qualityName, quality.qualityIcon, quality.MFRatio, quality.rewardRatio);
}

void read(Row row, PartnerTaskConfigTemplate& config) {
    row.FIELDS(config.tmplId, config.expireTime, config.recommendPartnerMFRatio, config.powerMFRatioMax,
               config.refreshCostDict, config.openBoxResId, config.openBoxAction1, config.openBoxAction2,
               config.description);
    row.mapFirst("qualityParamList", config.qualityParamList, &PartnerTaskQualityTemplate::qualityId);
    row.refers<CommonDictTemplate>("refreshCostDict");
}

void read(Row row, PartnerTaskTemplate& task) {
    row.FIELDS(task.tmplId, task.stageId, task.goldBase, task.expBase, task.superMoneyBase, task.baseChestId,
               task.extraChestId, task.power);
    row.values("baseChestShowList", "itemId", task.baseChestShowList);
    row.values("extraChestShowList", "itemId", task.extraChestShowList);
    row.pairsFirst("taskNameList", "taskNameId", "taskName", task.taskNameList);
    row.refers<StageTemplate>("stageId");
    row.refers<ItemTemplate>("baseChestId", "extraChestId");
    row.refersIn<ItemTemplate>("baseChestShowList", "itemId");
    row.refersIn<ItemTemplate>("extraChestShowList", "itemId");
}

}  // namespace qd

void LoadAllTaskTemplate() {
    qd::loadTable<qd::TaskTemplate>("template/tpl_task.json", {qd::DebugLog, "task template.json"});
}

void LoadAllTasksLineTemplate() {
    qd::loadTable<qd::TasksLineTemplate>("template/tpl_taskLine.json", {qd::DebugLog, "tasks line template.json"});
}

void LoadAllPartnerTaskTemplate() {
    using namespace qd;
    loadTable<PartnerTaskConfigTemplate>("template/tpl_task_partner_common.json",
                                         {ErrorLog, "tpl_task_partner_common.json"}) &&
        loadTable<PartnerTaskTemplate>("template/tpl_task_partner_chapter.json",
                                       {ErrorLog, "tpl_task_partner_chapter.json"});
}
