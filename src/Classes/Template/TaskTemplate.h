#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// Something to do for a reward.
struct TaskTemplate {
    int tmplId = 0;
    int64_t superMoney = 0, exp = 0;
    std::string description, name, logicType;
    std::map<uint8_t, unsigned> finance;  // count by currency
    std::map<unsigned, uint16_t> items;   // amount by item
    std::map<std::string, int> params;

    int getParam(const std::string& name) const;  // 0 when there is none
};

// Tasks that follow each other.
struct TasksLineTemplate {
    int tmplId = 0;
    uint8_t type = 0, triggerType = 0;
    int paramVal = 0;
    std::string name, icon;
    std::vector<unsigned> taskList;
};

struct PartnerTaskQualityTemplate {
    unsigned qualityId = 0;
    std::string qualityName, qualityIcon;
    float MFRatio = 0, rewardRatio = 0;
};

// The rules of sending partners out on errands.
struct PartnerTaskConfigTemplate {
    unsigned tmplId = 0;
    uint8_t expireTime = 0;
    uint16_t recommendPartnerMFRatio = 0, powerMFRatioMax = 0;
    unsigned refreshCostDict = 0;
    std::map<unsigned, PartnerTaskQualityTemplate> qualityParamList;
    unsigned openBoxResId = 0;
    std::string openBoxAction1, openBoxAction2, description;
};

// The errands that a stage opens.
struct PartnerTaskTemplate {
    unsigned tmplId = 0, stageId = 0;
    uint16_t goldBase = 0, expBase = 0, superMoneyBase = 0;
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
