#pragma once
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// What each VIP level allows. The levels run from 0 without gaps.
struct VipTemplate {
    unsigned tmplId = 0;
    int sweepCount = 0;
    int buyGoldCount = 0;
    int buyEnergyCount = 0;
    float buyGoldCritRatio = 0;
    int resetEliteStageCount = 0;
    int buyArenaCount = 0;              // without effect
    int TDInstanceRewardGoldRatio = 0;  // without effect
    int worshipCount = 0;
    int buyVigourCount = 0;
    bool luxuryWorshipOpen = false;
    bool continuousSweep = false;
    int64_t needRechargeAmount = 0;
    std::string name;
    std::vector<std::string> privilegeDescList;
    int resetClimbTowerCount = 0;
};

// An offer of premium currency.
struct PayGoodsTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string icon;
    int index = 0;
    int base = 0;
    bool isFirstReward = false;
    int firstReward = 0;
    int normalReward = 0;
    int monthCardId = 0;
    int price = 0;
    bool isRecommend = false;
    std::string iosTmplId;
};

struct FirstPayReward {
    int tmplId = 0;
    int count = 0;
    int moneyType = 0;
    int moneyNum = 0;      // without effect
    bool isLight = false;  // without effect
    std::string showName;
};

// The reward for paying the first time.
struct FirstPayTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string desc;
    unsigned minPay = 0;
    std::string bgIcon;
    unsigned rewardTmplId = 0;
    std::vector<FirstPayReward> showRewardList;
};

struct MonthCardTemplate {
    unsigned tmplId = 0;
    std::string name;
    int price = 0;  // without effect
    unsigned time = 0;
    bool isAdd = false;  // buying again lengthens it
    bool isRepeatSale = false;
    std::string icon;
    std::string desc;
};

// A fund that pays back as the account grows.
struct InvestConfigTemplate {
    unsigned tmplId = 0;
    uint16_t income = 0;
    uint16_t limitVipLevel = 0;
    int goodsId = 0;
    uint64_t restitution = 0;
    std::string detail;  // without effect
    std::vector<unsigned> prizeList;
};

struct InvestPrizeTemplate {
    unsigned tmplId = 0;
    uint16_t level = 0;
    std::string name;
    std::vector<std::pair<unsigned, unsigned>> financeList;  // currency and count
    std::vector<std::pair<unsigned, unsigned>> itemList;     // item and count
};

struct SignInReward {
    int itemId = 0;
    int financeCount = 0;
    int signCount = 0;
    int itemCount = 0;
    int financeType = 0;
    int vipLevel = 0;
    bool isBigReward = false;  // without effect
};

// The rewards of signing in daily during one period.
struct SignInTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string description;
    uint64_t startTime = 0;
    uint64_t endTime = 0;
    std::map<unsigned, SignInReward> rewardList;  // by the number of days signed in
};

}  // namespace qd

void LoadAllVipTemplate();
void LoadAllFirstPayTemplates();
void LoadMonthCardTemplates();
void LoadAllSignInTemplates();
void LoadAllInvestConfigtemplate();
// Not part of the start.
void LoadAllPayGoodsTemplate();
