#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// When a feature of the game opens.
struct FunctionOpenTemplate {
    uint16_t accountLevel = 0, avatarLevel = 0, partnerLevel = 0, vipLevel = 0;
    unsigned tmplId = 0;
    int stageId = 0;
    bool isShowFunctionOpenUI = false;
    std::string icon, name;
    std::string typeName;  // the name under which code asks for it
    std::string unlockDesc;
};

// Advice after a lost battle.
struct FrustrationGuideTemplate {
    unsigned tmplId = 0;
    std::string name, typeName, icon, desc;
};

// A notice the device shows while the game is closed.
struct PushInfoTemplate {
    unsigned tmplId = 0;
    std::string name, time, info;
};

// The rules of chatting. The game uses the record with id 1.
struct ChatTemplate {
    int tmplId = 0, worldCostGoodsId = 0, worldFreeCount = 0, worldSendInterval = 0, worldResetMoment = 0,
        messageMax = 0, nameLength = 0, blacklistMax = 0;
};

// A line of the statistics screen.
struct StatisticsTemplate {
    uint8_t type = 0, contentType = 0;
    std::string desc;
    uint8_t _index = 0;
};

class StatisticsTemplateManager {
 public:
    static StatisticsTemplateManager* getInstance();

    void insert(StatisticsTemplate entry) { entries.push_back(std::move(entry)); }
    void sort();  // into the order of the screen
    const std::vector<StatisticsTemplate>& getData() const { return entries; }

 private:
    std::vector<StatisticsTemplate> entries;
};

const FunctionOpenTemplate* getFunctionTmplByTypeName(const std::string& typeName);  // null when there is none

}  // namespace qd

void LoadAllFunctionOpenTemplate();
void LoadAllFrustrationGuideTemplate();
void LoadAllPushInfoTemplates();
void LoadAllChatTemplate();
void LoadAllStatisticsTemplates();
