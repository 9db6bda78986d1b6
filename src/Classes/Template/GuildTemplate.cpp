#include "Classes/Template/GuildTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, GuildWorship& worship) {
    row.integer("type", worship.type);
    row.integer("goodsId", worship.goodsId);
    row.integer("energy", worship.energy);
    row.longInteger("gold", worship.gold);
    row.text("name", worship.name);
    row.refers<GoodsTemplate>("goodsId");
}

void read(Row row, GuildBadge& badge) {
    row.integer("badgeId", badge.badgeId);
    row.text("icon", badge.icon);
}

void read(Row row, GuildEvent& event) {
    row.integer("type", event.type);
    row.text("name", event.name);
    row.text("logText", event.logText);
}

void read(Row row, GuildLevel& level) {
    row.integer("level", level.level);
    row.integer("exp", level.exp);
    row.integer("activeLimit", level.activeLimit);
    row.integer("activeMax", level.activeMax);
    row.integer("memberCount", level.memberCount);
    row.integer("managerCount", level.managerCount);
}

void read(Row row, GuildFunction& function) {
    row.text("functionName", function.functionName);
    row.text("normal", function.normal);
    row.text("highlight", function.highlight);
    row.text("event", function.event);
}

void read(Row row, GuildTemplate& guild) {
    row.integer("tmplId", guild.tmplId);
    row.integer("moneyType", guild.moneyType);
    row.integer("goodsId", guild.goodsId);
    row.integer("dismissHesitate", guild.dismissHesitate);
    row.integer("dismissAuto", guild.dismissAuto);
    row.integer("exitPunish", guild.exitPunish);
    row.integer("applyCount", guild.applyCount);
    row.integer("nameLength", guild.nameLength);
    row.integer("noticeLength", guild.noticeLength);
    row.integer("mailLimit", guild.mailLimit);
    row.integer("mailId", guild.mailId);
    row.integer("joinWeekLimit", guild.joinWeekLimit);
    row.integer("leaderDeliver", guild.leaderDeliver);
    row.integer("traderId", guild.traderId);
    row.integer("randomListLength", guild.randomListLength);
    row.integer("logCacheDay", guild.logCacheDay);
    row.integer("mailCacheDay", guild.mailCacheDay);
    row.fraction("activeRatio", guild.activeRatio);
    row.fraction("expRatio", guild.expRatio);
    row.text("name", guild.name);
    row.mapLast("worshipList", guild.worshipList, &GuildWorship::type);
    row.mapLast("badgeList", guild.badgeList, &GuildBadge::badgeId);
    row.mapLast("eventList", guild.eventList, &GuildEvent::type);
    row.mapLast("levelList", guild.levelList, &GuildLevel::level);
    row.rows("functionList", guild.functionList);
    row.refers<MoneyTemplate>("moneyType");
    row.refers<ShopTemplate>("traderId");
}

void read(Row row, GuildStageConfigTemplate& config) {
    row.integer("tmplId", config.tmplId);
    row.integer("count", config.count);
    row.integer("prepareTime", config.prepareTime);
    row.integer("battleTime", config.battleTime);
    row.integer("hurtRewardDictId", config.hurtRewardDictId);
    row.integer("defaultChapterId", config.defaultChapterId);
    row.integer("mailId", config.mailId);
    row.integer("hurtTopCount", config.hurtTopCount);
    row.integer("passGroupStageDay", config.passGroupStageDay);
    row.integer("bossBloodRatio", config.bossBloodRatio);
    row.text("name", config.name);
    row.text("autoGovernStart", config.autoGovernStart);
    row.text("autoGovernEnd", config.autoGovernEnd);
    row.longInteger("rewardMoney", config.rewardMoney);
    row.longInteger("endAttackRewardMoney", config.endAttackRewardMoney);
    row.number("hurtRewardMoneyRatio", config.hurtRewardMoneyRatio);
    row.refers<CommonDictTemplate>("hurtRewardDictId");
    row.refers<GuildChapterTemplate>("defaultChapterId");
}

void read(Row row, GuildStageReward& reward) {
    row.integer("stagePlan", reward.stagePlan);
    row.integer("rewardId", reward.rewardId);
    row.refers<ItemTemplate>("rewardId");
}

void read(Row row, GuildStageTemplate& stage) {
    row.integer("stageId", stage.stageId);
    row.integer("suppressTmplId", stage.suppressTmplId);
    row.text("bossUrl", stage.bossUrl);
    row.number("recommendFight", stage.recommendFight);
    row.rows("rewardList", stage.rewardList);
    std::ranges::sort(stage.rewardList, {}, &GuildStageReward::stagePlan);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, GuildChapterTemplate& chapter) {
    row.integer("tmplId", chapter.tmplId);
    row.integer("configTmplId", chapter.configTmplId);
    row.integer("openConsume", chapter.openConsume);
    row.integer("resetStageConsume", chapter.resetStageConsume);
    row.integer("openStageId", chapter.openStageId);
    row.integer("extraReward", chapter.extraReward);
    row.text("name", chapter.name);
    row.text("resourceName", chapter.resourceName);
    row.text("desc", chapter.desc);
    row.number("hpDifficultRatio", chapter.hpDifficultRatio);
    row.number("damageDifficultRatio", chapter.damageDifficultRatio);
    row.rows("stageList", chapter.stageList);
    row.refers<GuildStageConfigTemplate>("configTmplId");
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
