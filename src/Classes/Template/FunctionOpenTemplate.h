#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// When a feature of the game opens.
struct FunctionOpenTemplate {
    uint16_t accountLevel = 0;
    uint16_t avatarLevel = 0;
    uint16_t partnerLevel = 0;
    uint16_t vipLevel = 0;
    unsigned tmplId = 0;
    int stageId = 0;
    int promisedAtStageId = 0;  // the map's note there speaks of it
    bool isShowFunctionOpenUI = false;
    std::string icon;
    std::string name;
    std::string typeName;  // the name under which code asks for it
    std::string unlockDesc;
    std::string use;  // what it is good for, in a line
};

// Advice after a lost battle.
struct FrustrationGuideTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string typeName;
    std::string icon;
    std::string desc;

    bool isAboutMode() const { return typeName.ends_with("InstanceLogic"); }  // of a battle; else about a feature
};

// A notice the device shows while the game is closed.
struct PushInfoTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string time;
    std::string info;
};

// The rules of chatting. The game uses the record with id 1.
struct ChatTemplate {
    int tmplId = 0;
    int worldCostGoodsId = 0;
    int worldFreeCount = 0;
    int worldSendInterval = 0;
    int worldResetMoment = 0;  // without effect
    int messageMax = 0;
    int nameLength = 0;
    int blacklistMax = 0;
};

// A line of the statistics screen.
struct StatisticsTemplate {
    uint8_t type = 0;
    uint8_t contentType = 0;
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
