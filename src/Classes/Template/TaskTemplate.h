#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// Something to do for a reward.
struct TaskTemplate {
    int tmplId = 0;
    int64_t superMoney = 0;
    int64_t exp = 0;
    std::string description;
    std::string name;
    std::string logicType;
    std::map<uint8_t, unsigned> finance;  // count by currency
    std::map<unsigned, uint16_t> items;   // amount by item
    std::map<std::string, int> params;

    int getParam(const std::string& name) const;  // 0 when there is none
};

// Tasks that follow each other.
struct TasksLineTemplate {
    int tmplId = 0;
    uint8_t type = 0;
    uint8_t triggerType = 0;
    int paramVal = 0;
    std::string name;
    std::string icon;
    std::vector<unsigned> taskList;
};

struct PartnerTaskQualityTemplate {
    unsigned qualityId = 0;
    std::string qualityName;
    std::string qualityIcon;
    float MFRatio = 0;
    float rewardRatio = 0;
};

// The rules of sending partners out on errands.
struct PartnerTaskConfigTemplate {
    unsigned tmplId = 0;
    uint8_t expireTime = 0;
    uint16_t recommendPartnerMFRatio = 0;
    uint16_t powerMFRatioMax = 0;
    unsigned refreshCostDict = 0;
    std::map<unsigned, PartnerTaskQualityTemplate> qualityParamList;
    unsigned openBoxResId = 0;
    std::string openBoxAction1;
    std::string openBoxAction2;
    std::string description;
};

// The errands that a stage opens.
struct PartnerTaskTemplate {
    unsigned tmplId = 0;
    unsigned stageId = 0;
    uint16_t goldBase = 0;
    uint16_t expBase = 0;
    uint16_t superMoneyBase = 0;
    int64_t power = 0;
    unsigned baseChestId = 0;
    std::vector<unsigned> baseChestShowList;
    unsigned extraChestId = 0;
    std::vector<unsigned> extraChestShowList;
    std::map<unsigned, std::string> taskNameList;
};

}  // namespace qd

void LoadAllTaskTemplate();
void LoadAllTasksLineTemplate();
void LoadAllPartnerTaskTemplate();
