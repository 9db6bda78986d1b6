#include "Classes/Template/TaskTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, TaskTemplate& task) {
    row.ints("tmplId", task.tmplId, "superMoney", task.superMoney, "exp", task.exp);
    row.texts("description", task.description, "name", task.name, "logicType", task.logicType);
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
    row.ints("tmplId", line.tmplId, "type", line.type, "triggerType", line.triggerType, "paramVal", line.paramVal);
    row.texts("name", line.name, "icon", line.icon);
    row.values("taskList", "taskId", line.taskList);
    row.refersIn<TaskTemplate>("taskList", "taskId");
}

void read(Row row, PartnerTaskQualityTemplate& quality) {
    row.ints("qualityId", quality.qualityId);
    row.texts("qualityName", quality.qualityName, "qualityIcon", quality.qualityIcon);
    row.nums("MFRatio", quality.MFRatio, "rewardRatio", quality.rewardRatio);
}

void read(Row row, PartnerTaskConfigTemplate& config) {
    row.ints("tmplId", config.tmplId, "expireTime", config.expireTime,
             "recommendPartnerMFRatio", config.recommendPartnerMFRatio, "powerMFRatioMax", config.powerMFRatioMax,
             "refreshCostDict", config.refreshCostDict, "openBoxResId", config.openBoxResId);
    row.texts("openBoxAction1", config.openBoxAction1, "openBoxAction2", config.openBoxAction2,
              "description", config.description);
    row.mapFirst("qualityParamList", config.qualityParamList, &PartnerTaskQualityTemplate::qualityId);
    row.refers<CommonDictTemplate>("refreshCostDict");
}

void read(Row row, PartnerTaskTemplate& task) {
    row.ints("tmplId", task.tmplId, "stageId", task.stageId, "goldBase", task.goldBase, "expBase", task.expBase,
             "superMoneyBase", task.superMoneyBase, "baseChestId", task.baseChestId, "extraChestId", task.extraChestId);
    row.longs("power", task.power);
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
