#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// An offering that a member may make.
struct GuildWorship {
    uint8_t type = 0;
    int goodsId = 0, energy = 0;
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
    std::string name, logText;
};

struct GuildLevel {
    uint16_t level = 0;
    int exp = 0;
    int64_t activeLimit = 0, activeMax = 0;
    uint16_t memberCount = 0, managerCount = 0;
};

// A button of the guild's screen.
struct GuildFunction {
    std::string functionName, normal, highlight, event;
};

// The rules of guilds. The game uses the record with id 1.
struct GuildTemplate {
    int tmplId = 0, moneyType = 0;
    float activeRatio = 0, expRatio = 0;
    int goodsId = 0;  // not an id: the gems that founding a guild costs
    int dismissHesitate = 0, dismissAuto = 0, exitPunish = 0, applyCount = 0, nameLength = 0, noticeLength = 0,
        mailLimit = 0, mailId = 0;
    int joinWeekLimit = 0, leaderDeliver = 0, traderId = 0, randomListLength = 0;
    uint16_t logCacheDay = 0, mailCacheDay = 0;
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
    uint16_t count = 0, prepareTime = 0, battleTime = 0;
    int64_t rewardMoney = 0, endAttackRewardMoney = 0;
    int hurtRewardDictId = 0;
    float hurtRewardMoneyRatio = 0;
    std::string autoGovernStart, autoGovernEnd;
    int defaultChapterId = 0, mailId = 0;
    uint8_t hurtTopCount = 0, passGroupStageDay = 0;
    int bossBloodRatio = 1;
};

// For that much of the stage done.
struct GuildStageReward {
    uint8_t stagePlan = 0;
    int rewardId = 0;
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
    int tmplId = 0, configTmplId = 1;
    std::string name, resourceName, desc;
    int openConsume = 0, resetStageConsume = 0, openStageId = 0, extraReward = 0;
    float hpDifficultRatio = 1, damageDifficultRatio = 1;
    std::vector<GuildStageTemplate> stageList;
};

}  // namespace qd

void LoadAllGuildTemplate();
void LoadAllGuildChapterTemplates();
