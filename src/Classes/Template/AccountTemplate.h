#pragma once
#include <map>
#include <string>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// What an account of one level may have, and what the next one needs.
struct AccountLevelInfoTemplate {
    uint16_t level = 0;
    uint16_t playerLevelLimit = 0;
    uint16_t partnerLevelLimit = 0;
    int64_t needExp = 0;
    int energyLimit = 0;
    int vigourLimit = 0;
    int rewardEnergy = 0;  // given on reaching the level
    int rewardVigour = 0;  // without effect
    int friendNum = 0;     // without effect
    int warehouseCapacity = 0;
    std::string openFunctionDesc;
};

struct HeadInfoTemplate {
    unsigned tmplId = 0;
    std::string resourcePathName;
};

// How an account starts and grows, and how often it asks the server.
struct AccountTemplate {
    unsigned tmplId = 0;
    std::string name;
    int64_t goldInitNum = 0;   // without effect
    int64_t moneyInitNum = 0;  // without effect
    int warehouseInitCapacity = 0;
    int64_t energyRecoveryInterval = 0;  // seconds
    int64_t vigourRecoveryInterval = 0;  // seconds
    int64_t mailGetInterval = 60;        // seconds
    int64_t chatMsgInterval = 10;        // seconds
    int expEnergyRate = 0;
    std::map<unsigned, HeadInfoTemplate> HeadInfoTable;  // without effect
    std::map<uint16_t, AccountLevelInfoTemplate> accountLevelInfoTable;
};

// A picture the player may choose for the account.
struct AccountIconTemplate {
    unsigned tmplId = 0;
    std::string name;
    bool isDefault = false;
    std::string icon;
    std::string unlockDesc;
    Params paramsObj;
};

// A currency.
struct MoneyTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string smallIcon;
    std::string bigIcon;
    std::string typeName;  // the name under which code asks for it, such as "gold"
    std::string desc;
};

// The currency of a type name: null or 0 when there is none.
const MoneyTemplate* getMoneyTmplByTypeName(const std::string& typeName);
unsigned getMoneyTmplIdByTypeName(const std::string& typeName);

}  // namespace qd

void LoadAllAccountTemplates();
void LoadAllAccountIconTemplates();
void LoadMoneyTemplate();
