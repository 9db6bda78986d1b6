#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// Opens an activity some days after the server.
struct OpenServerScheduleTemplate {
    unsigned tmplId = 0;
    std::string name;
    unsigned index = 0;
    unsigned startDay = 0;  // days since the server opened
    unsigned duration = 0;  // days
    unsigned showDay = 0;
    unsigned actId = 0;
};

// Opens an activity on a date.
struct LimitActivityScheduleTemplate {
    unsigned tmplId = 0;
    std::string name;
    unsigned index = 0;
    std::string startTime;  // local, such as 2030-01-31 08:00:00
    std::string endTime;    // local, such as 2030-01-31 08:00:00
    unsigned preLoad = 0;
    unsigned showDay = 0;
    unsigned actId = 0;
    bool canOpen = false;
};

struct LimitActivityItem {
    int itemId = 0;
    int amount = 0;
    bool isTaken = false;  // never set by the file
};

struct LimitActivityCurrency {
    int type = 0;
    int amount = 0;
};

// A task or reward of an activity.
struct LimitActivityContent {
    int contentId = 0;
    std::string contentDes;
    int intParam1 = 0;
    int intParam2 = 0;
    int intParam3 = 0;      // without effect
    std::string strParam1;  // without effect
    std::string strParam2;  // without effect
    std::string strParam3;  // without effect
    int maxTimes = 0;
    std::vector<LimitActivityItem> itemList;
    std::vector<LimitActivityCurrency> currencyList;
};

// An activity that is open for a limited time.
struct LimitActivityTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string icon;
    std::string bgp;
    std::string logicType;  // without effect
    std::string showType;
    std::string description;
    std::string resultDes;
    std::string allServersScore;
    std::string actEventName;
    std::string actEventShowName;
    bool isRank = false;
    bool allServer = false;
    bool isHidden = false;
    unsigned scoreRankId = 0;
    std::vector<int> sfrom;
    unsigned mailId = 0;  // without effect
    std::vector<LimitActivityContent> contentList;
};

}  // namespace qd

void LoadAllLimitActivityTemplates();
