#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// An offering that a member may make.
struct GuildWorship {
    uint8_t type = 0;
    int goodsId = 0;
    int energy = 0;
    int64_t gold = 0;
    std::string name;
};

struct GuildBadge {
    int badgeId = 0;
    std::string icon;
};

// What the guild's log says about one kind of event.
struct GuildEvent {
    uint8_t type = 0;
    std::string name;
    std::string logText;
};

struct GuildLevel {
    uint16_t level = 0;
    int exp = 0;
    int64_t activeLimit = 0;
    int64_t activeMax = 0;
    uint16_t memberCount = 0;
    uint16_t managerCount = 0;
};

// A button of the guild's screen.
struct GuildFunction {
    std::string functionName;
    std::string normal;
    std::string highlight;
    std::string event;
};

// The rules of guilds. The game uses the record with id 1.
struct GuildTemplate {
    int tmplId = 0;
    int moneyType = 0;  // without effect
    float activeRatio = 0;
    float expRatio = 0;
    int goodsId = 0;  // not an id: the gems that founding a guild costs
    int dismissHesitate = 0;
    int dismissAuto = 0;  // without effect
    int exitPunish = 0;
    int applyCount = 0;
    int nameLength = 0;
    int noticeLength = 0;
    int mailLimit = 0;
    int mailId = 0;         // without effect
    int joinWeekLimit = 0;  // without effect
    int leaderDeliver = 0;  // without effect
    int traderId = 0;
    int randomListLength = 0;
    uint16_t logCacheDay = 0;
    uint16_t mailCacheDay = 0;
    std::string name;
    std::map<uint8_t, GuildWorship> worshipList;
    std::map<unsigned, GuildBadge> badgeList;
    std::map<uint8_t, GuildEvent> eventList;
    std::map<uint16_t, GuildLevel> levelList;
    std::vector<GuildFunction> functionList;
};

// The rules of a guild's raids.
struct GuildStageConfigTemplate {
    int tmplId = 0;
    std::string name;
    uint16_t count = 0;
    uint16_t prepareTime = 0;
    uint16_t battleTime = 0;
    int64_t rewardMoney = 0;
    int64_t endAttackRewardMoney = 0;
    int hurtRewardDictId = 0;
    float hurtRewardMoneyRatio = 0;
    std::string autoGovernStart;  // without effect
    std::string autoGovernEnd;    // without effect
    int defaultChapterId = 0;     // without effect
    int mailId = 0;               // without effect
    uint8_t hurtTopCount = 0;     // without effect
    uint8_t passGroupStageDay = 0;
    int bossBloodRatio = 1;
};

// What the guild wins when that much of the stage is done.
struct GuildStageReward {
    uint8_t stagePlan = 0;  // percent
    int rewardId = 0;       // an item
};

struct GuildStageTemplate {
    int stageId = 0;
    std::string bossUrl;
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
    std::vector<GuildStageReward> rewardList;  // by rising stagePlan
};

// A chapter of raids.
struct GuildChapterTemplate {
    int tmplId = 0;
    int configTmplId = 1;
    std::string name;
    std::string resourceName;
    std::string desc;
    int openConsume = 0;
    int resetStageConsume = 0;
    int openStageId = 0;
    int extraReward = 0;
    float hpDifficultRatio = 1;
    float damageDifficultRatio = 1;
    std::vector<GuildStageTemplate> stageList;
};

}  // namespace qd

void LoadAllGuildTemplate();
void LoadAllGuildChapterTemplates();
