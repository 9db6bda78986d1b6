#include "Classes/Template/FunctionOpenTemplate.h"

#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, FunctionOpenTemplate& function) {
    row.FIELDS(function.accountLevel, function.avatarLevel, function.partnerLevel, function.vipLevel, function.tmplId,
               function.stageId, function.isShowFunctionOpenUI, function.icon, function.name, function.typeName,
               function.unlockDesc, function.use, function.promisedAtStageId);
    row.refers<StageTemplate>("stageId", "promisedAtStageId");
}

void read(Row row, FrustrationGuideTemplate& guide) {
    row.FIELDS(guide.tmplId, guide.name, guide.typeName, guide.icon, guide.desc);
}

void read(Row row, PushInfoTemplate& push) {
    row.natural("tmplId", push.tmplId);
    row.FIELDS(push.name, push.time, push.info);
}

void read(Row row, ChatTemplate& chat) {
    row.FIELDS(chat.tmplId, chat.worldCostGoodsId, chat.worldFreeCount, chat.worldSendInterval, chat.worldResetMoment,
               chat.messageMax, chat.nameLength, chat.blacklistMax);
    row.refers<GoodsTemplate>("worldCostGoodsId");
}

void read(Row row, StatisticsTemplate& entry) { row.FIELDS(entry.type, entry.contentType, entry._index, entry.desc); }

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
    *statistics = {};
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
