#include "Classes/Template/ActivityTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ScoreTransGold& entry) { row.FIELDS(entry.minScore, entry.maxScore, entry.transRatio); }

void read(Row row, ActivityStageTemplate& stage) {
    row.FIELDS(stage.stageId, stage.score, stage.level, stage.suppressTmplId, stage.difficulty, stage.difficultRatio);
    row.number("recommendFight", stage.recommendFight);
    row.rows("scoreTransGoldTable", stage.scoreTransGoldTable);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ExtraRewardTemplate& bonus) {
    row.FIELDS(bonus.param1, bonus.param2, bonus.rewardScore, bonus.logicType);
}

void read(Row row, RankingBoardRewardTemplate& reward) {
    row.FIELDS(reward.itemId, reward.min, reward.max, reward.sunshineImage);
    row.refers<ActivityRewardTemplate>("itemId");
}

void read(Row row, ScoreRewardTemplate& reward) {
    row.FIELDS(reward.itemId, reward.value, reward.sunshineImage);
    row.refers<ActivityRewardTemplate>("itemId");
}

void read(Row row, HuntingPartner& partner) {
    row.FIELDS(partner.partnertmplId, partner.scoreAddPercent, partner.weight);
    row.refers<PartnerTemplate>("partnertmplId");
}

void read(Row row, ActivityTemplate& activity) {
    row.FIELDS(activity.tmplId, activity.functionId, activity.level, activity.count, activity.subType, activity.name,
               activity.description, activity.competitionBGImage, activity.weekday, activity.duration,
               activity.closeTime);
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
    row.FIELDS(item.itemId, item.count);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, ActivityFinance& finance) {
    row.FIELDS(finance.type, finance.value);
    row.refers<MoneyTemplate>("type");
}

void read(Row row, ActivityRewardTemplate& reward) {
    row.FIELDS(reward.tmplId, reward.name, reward.times);
    row.rows("itemList", reward.itemList);
    row.rows("showItemList", reward.showItemList);
    row.rows("financeList", reward.financeList);
    row.values("dropList", "itemId", reward.dropList);
    row.refersIn<ItemTemplate>("dropList", "itemId");
}

void read(Row row, ActivityZoneTemplate& zone) {
    row.integer("tmplId", zone.tmplId);
    row.integer("index", zone.index);
    row.FIELDS(zone.name, zone.raceActPic, zone.weeklyActPic, zone.adventureWorkingPic, zone.adventureWaitingPic);
}

void read(Row row, ScoreRankReward& reward) {
    row.FIELDS(reward.rewardId, reward.minRank, reward.maxRank, reward.score);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, ScoreRankTemplate& rank) {
    row.natural("tmplId", rank.tmplId);
    row.FIELDS(rank.limitLevel, rank.limitPower, rank.name, rank.logicType);
    row.pairsFirst("baseParams", "key", "value", rank.baseParams);
    row.rows("rewardList", rank.rewardList);
    row.rows("allRewardList", rank.allRewardList);
}

void read(Row row, BoardInfo& board) { row.FIELDS(board.opCode, board.name, board.desc, board.change); }

void read(Row row, RankBoardTemplate& ranking) {
    row.FIELDS(ranking.tmplId, ranking.name);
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
