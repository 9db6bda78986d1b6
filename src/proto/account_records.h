// What the login snapshot tells about the account beside its things, as plain values; later replies bring the same.
#pragma once
#include "proto/records.h"

namespace qd {

struct StageProgressTmp {
    uint32_t stageId = 0;
    uint8_t star = 0;
    uint32_t starMarks = 0;
    uint16_t todayTimes = 0;
    uint32_t costCount = 0;  // battles bought
    int64_t totalTimes = 0;
    uint64_t costCountDate = 0;
};

struct PartnerTaskData {
    uint16_t baseChestNum = 0;
    uint16_t extraChestNum = 0;
    uint32_t chapterId = 0;
    int quality = 0;
    int taskNameId = 0;
    int status = 0;  // 0 offered, 1 running, 2 finished
    int refreshTimes = 0;
    int64_t resetTime = 0;
    int64_t finishTime = 0;
    int period = 0;
    int64_t gold = 0;
    int64_t superMoney = 0;
    uint64_t exp = 0;
    std::vector<uint32_t> recommendPartnerList;
    std::vector<uint32_t> taskPartnerList;
};

struct MailItemInfo {
    uint32_t itemId = 0;
    uint32_t count = 0;
};

struct MailFinanceInfo {
    uint32_t type = 0;
    uint64_t value = 0;
};

struct MailTmp {
    std::string gId;
    std::string src;
    uint64_t sendTime = 0;
    uint64_t delTime = 0;
    uint64_t superMoney = 0;
    int status = 0;  // 1 new, 2 read
    uint8_t type = 0;
    std::string title;
    std::string content;
    std::vector<MailItemInfo> items;
    std::vector<MailFinanceInfo> finance;
};

struct GameGoods {
    bool sold = false;
    uint32_t type = 0;  // 1: for money, 2: for items
    uint32_t goodsId = 0;
    uint32_t traderId = 0;
    uint32_t amount = 0;
    int16_t index = -1;  // its place in the shop
    int limit = -1;      // how many one may buy; -1: any number
    uint32_t buyTimes = 0;
};

struct TraderTmp {
    uint32_t traderId = 0;
    uint32_t type = 0;
    uint32_t refreshTimes = 0;
    uint64_t refreshTime = 0;
    uint64_t startTime = 0;
    std::vector<GameGoods> goodsList;
};

struct TaskTmp {
    uint32_t taskLineId = 0;
    uint32_t taskId = 0;
    uint32_t current = 0;
    uint8_t status = 0;
};

// How often something was bought on the day of the last purchase.
struct CostCount {
    uint32_t count = 0;
    uint64_t date = 0;  // server seconds

    int getCurrentDayCount() const;  // 0 once a new day of the game has begun

    // --- Kept for other callers ---
    uint64_t getCostDate() const { return date; }
};

struct BattleFormation {
    Id avatarId = 0;
    std::vector<Id> partnerIds;
    int chipGroupId = -1;
};

struct BlacklistTmp {
    Id accountId = 0;
    uint8_t vip = 0;
    uint16_t level = 0;
    uint32_t iconId = 0;
    std::string name;
};

struct SystemNoticeTmp {
    std::string title;
    std::string content;
    std::string image;
    std::string eventName;
};

// A scrolling announcement.
struct RevolvingLanternTmp {
    uint64_t beginTime = 0;
    uint64_t endTime = 0;
    int noticeAccount = 0;  // how often it still runs; below 0: without end
    uint64_t noticeInterval = 0;
    uint32_t noticeLevel = 0;
    std::string noticeContent;
};

// One thing that the server counts: today and ever, in all and at most.
struct StatisticsInfo {
    int type = 0;
    int dayAccount = 0;
    int dayMax = 0;
    int historyAccount = 0;
    int historyMax = 0;
};

// What was drawn from one machine.
struct VendorInfoData {
    uint32_t tmplId = 0;
    uint8_t dayAccount = 0;
    bool firstVendPending = false;
    bool firstTenVendPending = false;
    uint64_t lastTime = 0;
    uint32_t vendAccount = 0;
    uint32_t tenVendAccount = 0;
    bool canFree = false;
};

// One payout of a fund.
struct GameFundPrize {
    uint32_t prizeTmplId = 0;
    uint32_t investTmplId = 0;
    bool isWin = false;     // the account's level has reached it, and stays so
    bool isReward = false;  // collected
    RewardData reward;      // what it brought

    void reset() { isWin = isReward = false; }
    void reset(const GameFundPrize* told);  // takes what is told of this very prize; null: of none
    void refreshPrizeStatus(int level);
};

// A fund is bought once, and pays as the account grows.
struct GameFund {
    uint32_t investTmplId = 0;
    bool isOpen = false;  // bought
    std::unordered_map<uint32_t, GameFundPrize> prizes;

    GameFundPrize* getPrizeInfo(uint32_t prizeId);
    void reset();
    void reset(const GameFund* told);
    void refreshFundPrizeStatus(int level);
    bool isGotAllPrize() const;
    int getPrizeAbleNum() const;  // reached and not yet collected
};

}  // namespace qd
