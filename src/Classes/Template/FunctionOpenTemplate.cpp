#include "Classes/Template/FunctionOpenTemplate.h"

#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, FunctionOpenTemplate& function) {
    row.integer("accountLevel", function.accountLevel);
    row.integer("avatarLevel", function.avatarLevel);
    row.integer("partnerLevel", function.partnerLevel);
    row.integer("vipLevel", function.vipLevel);
    row.integer("tmplId", function.tmplId);
    row.integer("stageId", function.stageId);
    row.flag("isShowFunctionOpenUI", function.isShowFunctionOpenUI);
    row.text("icon", function.icon);
    row.text("name", function.name);
    row.text("typeName", function.typeName);
    row.text("unlockDesc", function.unlockDesc);
    row.refers<StageTemplate>("stageId");
}

void read(Row row, FrustrationGuideTemplate& guide) {
    row.integer("tmplId", guide.tmplId);
    row.text("name", guide.name);
    row.text("typeName", guide.typeName);
    row.text("icon", guide.icon);
    row.text("desc", guide.desc);
}

void read(Row row, PushInfoTemplate& push) {
    row.natural("tmplId", push.tmplId);
    row.text("name", push.name);
    row.text("time", push.time);
    row.text("info", push.info);
}

void read(Row row, ChatTemplate& chat) {
    row.integer("tmplId", chat.tmplId);
    row.integer("worldCostGoodsId", chat.worldCostGoodsId);
    row.integer("worldFreeCount", chat.worldFreeCount);
    row.integer("worldSendInterval", chat.worldSendInterval);
    row.integer("worldResetMoment", chat.worldResetMoment);
    row.integer("messageMax", chat.messageMax);
    row.integer("nameLength", chat.nameLength);
    row.integer("blacklistMax", chat.blacklistMax);
    row.refers<GoodsTemplate>("worldCostGoodsId");
}

void read(Row row, StatisticsTemplate& entry) {
    row.integer("type", entry.type);
    row.integer("contentType", entry.contentType);
    row.integer("_index", entry._index);
    row.text("desc", entry.desc);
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
