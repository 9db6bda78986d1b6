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
    int sweepCount = 0, buyGoldCount = 0, buyEnergyCount = 0;
    float buyGoldCritRatio = 0;
    int resetEliteStageCount = 0, buyArenaCount = 0, TDInstanceRewardGoldRatio = 0, worshipCount = 0,
        buyVigourCount = 0;
    bool luxuryWorshipOpen = false, continuousSweep = false;
    int64_t needRechargeAmount = 0;
    std::string name;
    std::vector<std::string> privilegeDescList;
    int resetClimbTowerCount = 0;
};

// An offer of premium currency.
struct PayGoodsTemplate {
    unsigned tmplId = 0;
    std::string name, icon;
    int index = 0, base = 0;
    bool isFirstReward = false;
    int firstReward = 0, normalReward = 0, monthCardId = 0, price = 0;
    bool isRecommend = false;
    std::string iosTmplId;
};

struct FirstPayReward {
    int tmplId = 0, count = 0, moneyType = 0, moneyNum = 0;
    bool isLight = false;
    std::string showName;
};

// The reward for paying the first time.
struct FirstPayTemplate {
    unsigned tmplId = 0;
    std::string name, desc;
    unsigned minPay = 0;
    std::string bgIcon;
    unsigned rewardTmplId = 0;
    std::vector<FirstPayReward> showRewardList;
};

struct MonthCardTemplate {
    unsigned tmplId = 0;
    std::string name;
    int price = 0;
    unsigned time = 0;
    bool isAdd = false;  // buying again lengthens it
    bool isRepeatSale = false;
    std::string icon, desc;
};

// A fund that pays back as the account grows.
struct InvestConfigTemplate {
    unsigned tmplId = 0;
    uint16_t income = 0, limitVipLevel = 0;
    int goodsId = 0;
    uint64_t restitution = 0;
    std::string detail;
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
    int itemId = 0, financeCount = 0, signCount = 0, itemCount = 0, financeType = 0, vipLevel = 0;
    bool isBigReward = false;
};

// The rewards of signing in daily during one period.
struct SignInTemplate {
    unsigned tmplId = 0;
    std::string name, description;
    uint64_t startTime = 0, endTime = 0;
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
