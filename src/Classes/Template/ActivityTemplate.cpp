#include "Classes/Template/ActivityTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ScoreTransGold& entry) {
    row.integer("minScore", entry.minScore);
    row.integer("maxScore", entry.maxScore);
    row.fraction("transRatio", entry.transRatio);
}

void read(Row row, ActivityStageTemplate& stage) {
    row.integer("stageId", stage.stageId);
    row.integer("score", stage.score);
    row.integer("level", stage.level);
    row.integer("suppressTmplId", stage.suppressTmplId);
    row.text("difficulty", stage.difficulty);
    row.number("difficultRatio", stage.difficultRatio);
    row.number("recommendFight", stage.recommendFight);
    row.rows("scoreTransGoldTable", stage.scoreTransGoldTable);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ExtraRewardTemplate& bonus) {
    row.integer("param1", bonus.param1);
    row.integer("param2", bonus.param2);
    row.integer("rewardScore", bonus.rewardScore);
    row.text("logicType", bonus.logicType);
}

void read(Row row, RankingBoardRewardTemplate& reward) {
    row.integer("itemId", reward.itemId);
    row.integer("min", reward.min);
    row.integer("max", reward.max);
    row.text("sunshineImage", reward.sunshineImage);
    row.refers<ActivityRewardTemplate>("itemId");
}

void read(Row row, ScoreRewardTemplate& reward) {
    row.integer("itemId", reward.itemId);
    row.integer("value", reward.value);
    row.text("sunshineImage", reward.sunshineImage);
    row.refers<ActivityRewardTemplate>("itemId");
}

void read(Row row, HuntingPartner& partner) {
    row.integer("partnertmplId", partner.partnertmplId);
    row.integer("scoreAddPercent", partner.scoreAddPercent);
    row.integer("weight", partner.weight);
    row.refers<PartnerTemplate>("partnertmplId");
}

void read(Row row, ActivityTemplate& activity) {
    row.integer("tmplId", activity.tmplId);
    row.integer("functionId", activity.functionId);
    row.integer("level", activity.level);
    row.integer("count", activity.count);
    row.integer("subType", activity.subType);
    row.text("name", activity.name);
    row.text("description", activity.description);
    row.text("competitionBGImage", activity.competitionBGImage);
    row.longInteger("weekday", activity.weekday);
    row.longInteger("duration", activity.duration);
    row.longInteger("closeTime", activity.closeTime);
    if (auto type = row.id("type")) activity.type = static_cast<int>(*type - int64_t{1});
    row.rows("stageList", activity.stageList);
    row.rows("bonusList", activity.bonusList);
    row.rows("huntingPartnerList", activity.huntingPartnerList);
    row.rows("boardList", activity.boardList);
    row.each("scoreList", [&](Row entry) {
        ScoreRewardTemplate reward;
        read(entry, reward);
        const int next = static_cast<int>(activity.scoreList.size());
        activity.scoreList.try_emplace(entry.id("_index").value_or(next), std::move(reward));
    });
    row.refers<FunctionOpenTemplate>("functionId");
}

void read(Row row, ActivityItemTemplate& item) {
    row.integer("itemId", item.itemId);
    row.integer("count", item.count);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, ActivityFinance& finance) {
    row.integer("type", finance.type);
    row.integer("value", finance.value);
    row.refers<MoneyTemplate>("type");
}

void read(Row row, ActivityRewardTemplate& reward) {
    row.integer("tmplId", reward.tmplId);
    row.text("name", reward.name);
    row.longInteger("times", reward.times);
    row.rows("itemList", reward.itemList);
    row.rows("showItemList", reward.showItemList);
    row.rows("financeList", reward.financeList);
    row.values("dropList", "itemId", reward.dropList);
    row.refersIn<ItemTemplate>("dropList", "itemId");
}

void read(Row row, ActivityZoneTemplate& zone) {
    row.integer("tmplId", zone.tmplId);
    row.integer("index", zone.index);
    row.text("name", zone.name);
    row.text("raceActPic", zone.raceActPic);
    row.text("weeklyActPic", zone.weeklyActPic);
    row.text("adventureWorkingPic", zone.adventureWorkingPic);
    row.text("adventureWaitingPic", zone.adventureWaitingPic);
}

void read(Row row, ScoreRankReward& reward) {
    row.integer("rewardId", reward.rewardId);
    row.integer("minRank", reward.minRank);
    row.integer("maxRank", reward.maxRank);
    row.longInteger("score", reward.score);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, ScoreRankTemplate& rank) {
    row.natural("tmplId", rank.tmplId);
    row.integer("limitLevel", rank.limitLevel);
    row.integer("limitPower", rank.limitPower);
    row.text("name", rank.name);
    row.text("logicType", rank.logicType);
    row.pairsFirst("baseParams", "key", "value", rank.baseParams);
    row.rows("rewardList", rank.rewardList);
    row.rows("allRewardList", rank.allRewardList);
}

void read(Row row, BoardInfo& board) {
    row.integer("opCode", board.opCode);
    row.text("name", board.name);
    row.text("desc", board.desc);
    row.text("change", board.change);
}

void read(Row row, RankBoardTemplate& ranking) {
    row.integer("tmplId", ranking.tmplId);
    row.text("name", ranking.name);
    row.rows("boardList", ranking.boardList);
}

}  // namespace qd

void LoadAllActivityTemplates() { qd::loadTable<qd::ActivityTemplate>("template/tpl_scoreact.json"); }
void LoadAllActivityRewardTemplates() { qd::loadTable<qd::ActivityRewardTemplate>("template/tpl_reward.json"); }
void LoadAllActivityZoneTemplates() { qd::loadTable<qd::ActivityZoneTemplate>("template/tpl_zone.json"); }
void LoadAllScoreRankTemplate() { qd::loadTable<qd::ScoreRankTemplate>("template/tpl_scorerank.json", {qd::ErrorLog}); }

void LoadAllRankBoardTemplates() {
    qd::loadTable<qd::RankBoardTemplate>("template/tpl_rankBoard.json", {qd::ErrorLog, "tpl_rankBoard.json"});
}
