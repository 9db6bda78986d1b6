#include "Classes/Template/FunctionOpenTemplate.h"

#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, FunctionOpenTemplate& function) {
    row.ints("accountLevel", function.accountLevel, "avatarLevel", function.avatarLevel,
             "partnerLevel", function.partnerLevel, "vipLevel", function.vipLevel, "tmplId", function.tmplId,
             "stageId", function.stageId);
    row.flags("isShowFunctionOpenUI", function.isShowFunctionOpenUI);
    row.texts("icon", function.icon, "name", function.name, "typeName", function.typeName,
              "unlockDesc", function.unlockDesc);
    row.refers<StageTemplate>("stageId");
}

void read(Row row, FrustrationGuideTemplate& guide) {
    row.ints("tmplId", guide.tmplId);
    row.texts("name", guide.name, "typeName", guide.typeName, "icon", guide.icon, "desc", guide.desc);
}

void read(Row row, PushInfoTemplate& push) {
    row.uints("tmplId", push.tmplId);
    row.texts("name", push.name, "time", push.time, "info", push.info);
}

void read(Row row, ChatTemplate& chat) {
    row.ints("tmplId", chat.tmplId, "worldCostGoodsId", chat.worldCostGoodsId, "worldFreeCount", chat.worldFreeCount,
             "worldSendInterval", chat.worldSendInterval, "worldResetMoment", chat.worldResetMoment,
             "messageMax", chat.messageMax, "nameLength", chat.nameLength, "blacklistMax", chat.blacklistMax);
    row.refers<GoodsTemplate>("worldCostGoodsId");
}

void read(Row row, StatisticsTemplate& entry) {
    row.ints("type", entry.type, "contentType", entry.contentType, "_index", entry._index);
    row.texts("desc", entry.desc);
}

const FunctionOpenTemplate* getFunctionTmplByTypeName(const std::string& typeName) {
    for (const auto& [id, function] : *TemplateManager<FunctionOpenTemplate>::getInstance())
        if (function->typeName == typeName) return function.get();
    return nullptr;
}

StatisticsTemplateManager* StatisticsTemplateManager::getInstance() {
    static auto* manager = new StatisticsTemplateManager;
    return manager;
}

void StatisticsTemplateManager::sort() {
    std::ranges::sort(entries, {}, [](const StatisticsTemplate& entry) {
        return std::tuple(entry._index, entry.contentType, entry.type);
    });
}

}  // namespace qd

void LoadAllFunctionOpenTemplate() {
    qd::loadTable<qd::FunctionOpenTemplate>("template/tpl_functionOpen.json",
                                            {qd::DebugLog, "function open template.json"});
}

void LoadAllFrustrationGuideTemplate() {
    qd::loadTable<qd::FrustrationGuideTemplate>("template/tpl_frustrationGuide.json",
                                                {qd::DebugLog, "frustration guide template.json"});
}

void LoadAllPushInfoTemplates() { qd::loadTable<qd::PushInfoTemplate>("template/tpl_pushInfo.json"); }

void LoadAllChatTemplate() {
    qd::loadTable<qd::ChatTemplate>("template/tpl_chat.json", {qd::DebugLog, "chat template.json"});
}

void LoadAllStatisticsTemplates() {
    qd::DataFile file("template/tpl_statistics.json", {qd::ErrorLog, "tpl_statistics.json"});
    auto* statistics = qd::StatisticsTemplateManager::getInstance();
    eachRecord(file, [&](qd::Row group) {
        group.each("data", [&](qd::Row row) {
            qd::StatisticsTemplate entry;
            read(row, entry);
            statistics->insert(std::move(entry));
            ++file.rows;
        });
    });
    statistics->sort();
}
