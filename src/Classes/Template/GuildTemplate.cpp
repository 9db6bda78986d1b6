#include "Classes/Template/GuildTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, GuildWorship& worship) {
    row.ints("type", worship.type, "goodsId", worship.goodsId, "energy", worship.energy);
    row.longs("gold", worship.gold);
    row.texts("name", worship.name);
    row.refers<GoodsTemplate>("goodsId");
}

void read(Row row, GuildBadge& badge) {
    row.ints("badgeId", badge.badgeId);
    row.texts("icon", badge.icon);
}

void read(Row row, GuildEvent& event) {
    row.ints("type", event.type);
    row.texts("name", event.name, "logText", event.logText);
}

void read(Row row, GuildLevel& level) {
    row.ints("level", level.level, "exp", level.exp, "activeLimit", level.activeLimit, "activeMax", level.activeMax,
             "memberCount", level.memberCount, "managerCount", level.managerCount);
}

void read(Row row, GuildFunction& function) {
    row.texts("functionName", function.functionName, "normal", function.normal, "highlight", function.highlight,
              "event", function.event);
}

void read(Row row, GuildTemplate& guild) {
    row.ints("tmplId", guild.tmplId, "moneyType", guild.moneyType, "goodsId", guild.goodsId,
             "dismissHesitate", guild.dismissHesitate, "dismissAuto", guild.dismissAuto, "exitPunish", guild.exitPunish,
             "applyCount", guild.applyCount, "nameLength", guild.nameLength, "noticeLength", guild.noticeLength,
             "mailLimit", guild.mailLimit, "mailId", guild.mailId, "joinWeekLimit", guild.joinWeekLimit,
             "leaderDeliver", guild.leaderDeliver, "traderId", guild.traderId,
             "randomListLength", guild.randomListLength, "logCacheDay", guild.logCacheDay,
             "mailCacheDay", guild.mailCacheDay);
    row.reals("activeRatio", guild.activeRatio, "expRatio", guild.expRatio);
    row.texts("name", guild.name);
    row.mapLast("worshipList", guild.worshipList, &GuildWorship::type);
    row.mapLast("badgeList", guild.badgeList, &GuildBadge::badgeId);
    row.mapLast("eventList", guild.eventList, &GuildEvent::type);
    row.mapLast("levelList", guild.levelList, &GuildLevel::level);
    row.rows("functionList", guild.functionList);
    row.refers<MoneyTemplate>("moneyType");
    row.refers<ShopTemplate>("traderId");
}

void read(Row row, GuildStageConfigTemplate& config) {
    row.ints("tmplId", config.tmplId, "count", config.count, "prepareTime", config.prepareTime,
             "battleTime", config.battleTime, "hurtRewardDictId", config.hurtRewardDictId,
             "defaultChapterId", config.defaultChapterId, "mailId", config.mailId, "hurtTopCount", config.hurtTopCount,
             "passGroupStageDay", config.passGroupStageDay, "bossBloodRatio", config.bossBloodRatio);
    row.texts("name", config.name, "autoGovernStart", config.autoGovernStart, "autoGovernEnd", config.autoGovernEnd);
    row.longs("rewardMoney", config.rewardMoney, "endAttackRewardMoney", config.endAttackRewardMoney);
    row.nums("hurtRewardMoneyRatio", config.hurtRewardMoneyRatio);
    row.refers<CommonDictTemplate>("hurtRewardDictId");
    row.refers<GuildChapterTemplate>("defaultChapterId");
}

void read(Row row, GuildStageReward& reward) {
    row.ints("stagePlan", reward.stagePlan, "rewardId", reward.rewardId);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, GuildStageTemplate& stage) {
    row.ints("stageId", stage.stageId, "suppressTmplId", stage.suppressTmplId);
    row.texts("bossUrl", stage.bossUrl);
    row.nums("recommendFight", stage.recommendFight);
    row.rows("rewardList", stage.rewardList);
    std::ranges::sort(stage.rewardList, {}, &GuildStageReward::stagePlan);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, GuildChapterTemplate& chapter) {
    row.ints("tmplId", chapter.tmplId, "configTmplId", chapter.configTmplId, "openConsume", chapter.openConsume,
             "resetStageConsume", chapter.resetStageConsume, "openStageId", chapter.openStageId,
             "extraReward", chapter.extraReward);
    row.texts("name", chapter.name, "resourceName", chapter.resourceName, "desc", chapter.desc);
    row.nums("hpDifficultRatio", chapter.hpDifficultRatio, "damageDifficultRatio", chapter.damageDifficultRatio);
    row.rows("stageList", chapter.stageList);
    row.refers<GuildStageConfigTemplate>("configTmplId");
    row.refers<ActivityRewardTemplate>("extraReward");
}

}  // namespace qd

void LoadAllGuildTemplate() {
    qd::loadTable<qd::GuildTemplate>("template/tpl_guild.json", {qd::DebugLog, "guild template.json"});
}

void LoadAllGuildChapterTemplates() {
    using namespace qd;
    loadTable<GuildStageConfigTemplate>("template/tpl_groupStageConfig.json",
                                        {ErrorLog, "tpl_group_stage_config.json"}) &&
        loadTable<GuildChapterTemplate>("template/tpl_groupStageChapter.json",
                                        {ErrorLog, "tpl_group_stage_chapter.json"});
}
