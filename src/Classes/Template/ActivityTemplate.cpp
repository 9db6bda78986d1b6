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
    row.ints("minScore", entry.minScore, "maxScore", entry.maxScore);
    row.reals("transRatio", entry.transRatio);
}

void read(Row row, ActivityStageTemplate& stage) {
    row.ints("stageId", stage.stageId, "score", stage.score, "level", stage.level,
             "suppressTmplId", stage.suppressTmplId);
    row.texts("difficulty", stage.difficulty);
    row.nums("difficultRatio", stage.difficultRatio, "recommendFight", stage.recommendFight);
    row.rows("scoreTransGoldTable", stage.scoreTransGoldTable);
    row.refers<StageTemplate>("stageId");
    row.refers<FightSuppressTemplate>("suppressTmplId");
}

void read(Row row, ExtraRewardTemplate& bonus) {
    row.ints("param1", bonus.param1, "param2", bonus.param2, "rewardScore", bonus.rewardScore);
    row.texts("logicType", bonus.logicType);
}

void read(Row row, RankingBoardRewardTemplate& reward) {
    row.ints("itemId", reward.itemId, "min", reward.min, "max", reward.max);
    row.texts("sunshineImage", reward.sunshineImage);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, ScoreRewardTemplate& reward) {
    row.ints("itemId", reward.itemId, "value", reward.value);
    row.texts("sunshineImage", reward.sunshineImage);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, HuntingPartner& partner) {
    row.ints("partnertmplId", partner.partnertmplId, "scoreAddPercent", partner.scoreAddPercent,
             "weight", partner.weight);
    row.refers<PartnerTemplate>("partnertmplId");
}

void read(Row row, ActivityTemplate& activity) {
    row.ints("tmplId", activity.tmplId, "functionId", activity.functionId, "level", activity.level,
             "count", activity.count, "subType", activity.subType);
    row.texts("name", activity.name, "description", activity.description,
              "competitionBGImage", activity.competitionBGImage);
    row.longs("weekday", activity.weekday, "duration", activity.duration, "closeTime", activity.closeTime);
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
    row.ints("itemId", item.itemId, "count", item.count);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, ActivityFinance& finance) {
    row.ints("type", finance.type, "value", finance.value);
    row.refers<MoneyTemplate>("type");
}

void read(Row row, ActivityRewardTemplate& reward) {
    row.ints("tmplId", reward.tmplId);
    row.texts("name", reward.name);
    row.longs("times", reward.times);
    row.rows("itemList", reward.itemList);
    row.rows("showItemList", reward.showItemList);
    row.rows("financeList", reward.financeList);
    row.values("dropList", "itemId", reward.dropList);
    row.refersIn<ItemTemplate>("dropList", "itemId");
}

void read(Row row, ActivityZoneTemplate& zone) {
    row.ints("tmplId", zone.tmplId, "index", zone.index);
    row.texts("name", zone.name, "raceActPic", zone.raceActPic, "weeklyActPic", zone.weeklyActPic,
              "adventureWorkingPic", zone.adventureWorkingPic, "adventureWaitingPic", zone.adventureWaitingPic);
}

void read(Row row, ScoreRankReward& reward) {
    row.ints("rewardId", reward.rewardId, "minRank", reward.minRank, "maxRank", reward.maxRank);
    row.longs("score", reward.score);
    row.refers<ActivityRewardTemplate>("rewardId");
}

void read(Row row, ScoreRankTemplate& rank) {
    row.uints("tmplId", rank.tmplId);
    row.ints("limitLevel", rank.limitLevel, "limitPower", rank.limitPower);
    row.texts("name", rank.name, "logicType", rank.logicType);
    row.pairsFirst("baseParams", "key", "value", rank.baseParams);
    row.rows("rewardList", rank.rewardList);
    row.rows("allRewardList", rank.allRewardList);
}

void read(Row row, BoardInfo& board) {
    row.ints("opCode", board.opCode);
    row.texts("name", board.name, "desc", board.desc, "change", board.change);
}

void read(Row row, RankBoardTemplate& ranking) {
    row.ints("tmplId", ranking.tmplId);
    row.texts("name", ranking.name);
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
