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
    row.FIELDS(worship.type, worship.goodsId, worship.energy, worship.gold, worship.name);
    row.refers<GoodsTemplate>("goodsId");
}

void read(Row row, GuildBadge& badge) { row.FIELDS(badge.badgeId, badge.icon); }

void read(Row row, GuildEvent& event) { row.FIELDS(event.type, event.name, event.logText); }

void read(Row row, GuildLevel& level) {
    row.FIELDS(level.level, level.exp);
    row.integer("activeLimit", level.activeLimit);
    row.integer("activeMax", level.activeMax);
    row.FIELDS(level.memberCount, level.managerCount);
}

void read(Row row, GuildFunction& function) {
    row.FIELDS(function.functionName, function.normal, function.highlight, function.event);
}

void read(Row row, GuildTemplate& guild) {
    row.FIELDS(guild.tmplId, guild.moneyType, guild.goodsId, guild.dismissHesitate, guild.dismissAuto, guild.exitPunish,
               guild.applyCount, guild.nameLength, guild.noticeLength, guild.mailLimit, guild.mailId,
               guild.joinWeekLimit, guild.leaderDeliver, guild.traderId, guild.randomListLength, guild.logCacheDay,
               guild.mailCacheDay, guild.activeRatio, guild.expRatio, guild.name);
    row.mapLast("worshipList", guild.worshipList, &GuildWorship::type);
    row.mapLast("badgeList", guild.badgeList, &GuildBadge::badgeId);
    row.mapLast("eventList", guild.eventList, &GuildEvent::type);
    row.mapLast("levelList", guild.levelList, &GuildLevel::level);
    row.rows("functionList", guild.functionList);
    row.refers<MoneyTemplate>("moneyType");
    row.refers<ShopTemplate>("traderId");
}

void read(Row row, GuildStageConfigTemplate& config) {
    row.FIELDS(config.tmplId, config.count, config.prepareTime, config.battleTime, config.hurtRewardDictId,
               config.defaultChapterId, config.mailId, config.hurtTopCount, config.passGroupStageDay,
               config.bossBloodRatio, config.name, config.autoGovernStart, config.autoGovernEnd, config.rewardMoney,
               config.endAttackRewardMoney, config.hurtRewardMoneyRatio);
    row.refers<CommonDictTemplate>("hurtRewardDictId");
    row.refers<GuildChapterTemplate>("defaultChapterId");
}

void read(Row row, GuildStageReward& reward) {
    row.FIELDS(reward.stagePlan, reward.rewardId);
    row.refers<ItemTemplate>("rewardId");
}

void read(Row row, GuildStageTemplate& stage) {
    row.FIELDS(stage.stageId, stage.suppressTmplId, stage.bossUrl);
    row.number("recommendFight", stage.recommendFight);
    row.rows("rewardList", stage.rewardList);
    std::ranges::sort(stage.rewardList, {}, &GuildStageReward::stagePlan);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, GuildChapterTemplate& chapter) {
    row.FIELDS(chapter.tmplId, chapter.configTmplId, chapter.openConsume, chapter.resetStageConsume,
               chapter.openStageId, chapter.extraReward, chapter.name, chapter.resourceName, chapter.desc,
               chapter.hpDifficultRatio, chapter.damageDifficultRatio);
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
