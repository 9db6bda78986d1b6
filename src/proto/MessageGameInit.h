#pragma once
#include <map>

#include "proto/account_records.h"
#include "proto/message.h"

namespace qd {

// The login snapshot: the whole state of the player's account in one reply.
struct MessageGameInit : Message<MessageGameInit, 202, GameWorld> {
    struct _GuideProcessInfo {
        int tmplId = 0;
        int step = 0;
        int index = 0;
        bool isComplete = false;
    };

    std::string gId;
    int status = 0;
    std::string name;
    int level = 0;
    int exp = 0;
    uint64_t sysTime = 0;         // server seconds
    uint64_t openServerTime = 0;  // likewise
    int vipLevel = 0;
    int64_t vipPoints = 0;
    int64_t superMoney = 0;
    int expandTimes = 0;
    uint8_t upNameStatus = 1;
    uint64_t upNameTime = 0;
    Id guildId = 0;
    std::string guildName;
    int worshipCount = 0;
    int worshipRewardGold = 0;
    int grade = 1;  // this and the next three, and the daily score: the survival challenge
    int star = 0;
    int season = -1;
    int winStreak = 0;
    int collectPower = 0;
    int dailyScore = 0;
    Finances finance;
    std::unordered_map<uint32_t, uint64_t> monthCardTime;  // card, its end
    std::unordered_map<uint8_t, Id> chipGroupAvatars;
    std::map<uint8_t, std::vector<std::string>> chipGroupEquips;  // six places each
    std::vector<AvatarTmp> avatars;
    std::vector<ItemTmp> items;
    std::vector<StageProgressTmp> stages;
    std::vector<WeaponTmp> weapons;
    std::vector<PartnerTmp> partners;
    std::vector<PartnerTaskData> partnerTask;
    std::vector<MailTmp> mails;
    std::vector<TraderTmp> traders;
    std::vector<TaskTmp> tasks;
    std::unordered_map<int, _GuideProcessInfo> guide;
    std::unordered_map<uint32_t, CostCount> cost;
    std::map<uint32_t, BattleFormation> fightFormation;
    bool isOpenBarrage = true;
    std::vector<BlacklistTmp> blacklist;
    int chatSystemCount = 0;
    uint32_t faceNow = 0;
    uint8_t dailySignTip = 0;
    uint8_t firstPayStatus = 0;
    std::vector<SystemNoticeTmp> systemNotice;
    std::vector<RevolvingLanternTmp> revolvingLantern;
    std::vector<VendorInfoData> vendInfo;
    std::vector<GameFund> investInfo;
    std::vector<std::string> functionLimits;

    std::string toJsonString() const override;

    // Null for a reply that names no account: nobody may enter the game with an empty one.
    static Ref<MessageGameInit> decode(In in);
    void read(In in);

 private:
    void readAccount(In account);
    void readSurvival(In survival);
    void readThings(In data);
    void readChipGroups(In groups);
    void readProgress(In data);
    void readShops(In data);
    void readSocial(In data);
};

}  // namespace qd
