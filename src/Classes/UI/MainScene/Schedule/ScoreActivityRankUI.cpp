#include "Classes/UI/MainScene/Schedule/ScoreActivityRankUI.h"

#include <algorithm>

#include "Classes/UI/MainScene/Item/reward_slots.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/schedules/events.h"
#include "core/clock.h"

namespace {

constexpr uint32_t lastNumber = 1000;

}  // namespace

// --- Rows ---

void ScoreActivityRankItemUI::initFields() { rank = addNumber(rankPlace, digits::competitionChars); }

void ScoreActivityRankItemUI::refreashData(uint32_t iconId, Str name, uint16_t level, uint64_t points, uint32_t place) {
    player->refreashData(iconId, name, level);
    rank->setString(std::to_string(place));
    score->setString(std::to_string(points));
}

void ScoreActivityRankRewardUI::initFields() { ranks = addNumber(rankPlace, digits::competitionChars); }

void ScoreActivityRankRewardUI::refreashData(uint32_t minRank, uint32_t maxRank, int rewardId) {
    ranks->setString(writtenRanks(minRank, maxRank));
    fillSlots(items, piecesOfReward(rewardId));
}

// --- The pop-up ---

void ScoreActivityRankUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    card->setTouchEnabled(true);
    tap(backdrop, 1, [this] {
        if (!card->hasActions()) body.close();  // not before it has opened
    });
    rankLabel = addNumber(rankPlace, digits::competitionChars);
    tap(collectButton, [this] { collect(); });
    tap(rankingTab, [this] { refreashTableView(ranking); });
    tap(rewardTab, [this] { refreashTableView(rewards); });

    players.rowPosition = places.rowPosition = {5.5f, 0};
    players.fill = [](ScoreActivityRankItemUI& row, const qd::LimitActivityRankInfo& player) {
        row.refreashData(player.iconId, player.name, uint16_t(player.level), player.score, player.rank);
    };
    places.fill = [](ScoreActivityRankRewardUI& row, const qd::ScoreRankReward& tier) {
        row.refreashData(tier.minRank, tier.maxRank, tier.rewardId);
    };
    on(qd::ev::GetLimitActivityGetRankRewardFinished, [this] { collectButton->setVisible(false); });
    on(qd::ev::GetCrossServersRankRewardFinished, [this] { collectButton->setVisible(false); });
}

void ScoreActivityRankUI::setLimitActivityScheduleStatus(const qd::LimitActivityScheduleStatus* ranked) {
    if (!ranked) return;
    schedule = *ranked;
    if (const auto* activity = schedule.getActTmpl()) setStandardLabelString(titleShadow, title, activity->name);
}

void ScoreActivityRankUI::setRankData(uint32_t rank, int64_t points, int64_t updateTime,
                                      std::vector<qd::LimitActivityRankInfo> list, bool canReceived) {
    std::ranges::stable_sort(list, {}, &qd::LimitActivityRankInfo::rank);
    emptyNote->setVisible(list.empty());
    players.show(std::move(list));
    places.show(tiers());
    me->refreashData(account().getIcon(), account().name, uint16_t(account().getLevel()));
    rankLabel->setString(rank >= 1 && rank <= lastNumber ? std::to_string(rank) : "1000+");
    score->setString(std::to_string(points));
    updated->setString(qd::getTimeString(updateTime, "%H:%M"));
    refreashTableView(ranking);
    const bool isOver = schedule.status == qd::LimitActivityScheduleStatus::over;
    collectButton->setVisible(isOver && canReceived);
    received->setVisible(isOver && !canReceived);
    setItems(rank);
}

const std::vector<qd::ScoreRankReward>& ScoreActivityRankUI::tiers() const {
    static const std::vector<qd::ScoreRankReward> none;
    const auto* activity = schedule.getActTmpl();
    const auto* rewards = activity ? qd::getTemplate<qd::ScoreRankTemplate>(activity->scoreRankId) : nullptr;
    if (!rewards) return none;
    return activity->isRank ? rewards->rewardList : activity->allServer ? rewards->allRewardList : none;
}

void ScoreActivityRankUI::setItems(uint32_t rank) {
    RewardPieces pieces;
    for (const qd::ScoreRankReward& tier : tiers())
        if (uint32_t(tier.minRank) <= rank && rank <= uint32_t(tier.maxRank))
            std::ranges::copy(piecesOfReward(tier.rewardId), std::back_inserter(pieces));
    const bool wins = fillSlots(items, pieces) > 0;
    noReward->setVisible(!wins && !tiers().empty());  // some boards are for the honour
    hasReward->setVisible(wins);
    if (wins) return;
    collectButton->setVisible(false);
    received->setVisible(false);
}

void ScoreActivityRankUI::refreashTableView(LimitActivityRankType type) {
    rankingTab->setVisible(type != ranking);
    rewardTab->setVisible(type != rewards && !tiers().empty());
    players.view()->setVisible(type == ranking);
    places.view()->setVisible(type == rewards);
    emptyNote->setVisible(type == ranking && players.getItems().empty());
}

void ScoreActivityRankUI::collect() const {
    const auto* activity = schedule.getActTmpl();
    if (!activity || tiers().empty()) return;
    activity->isRank ? net().getLimitActivityRankReward(schedule.scheduleId)
                     : net().getCrossServersRankReward(schedule.scheduleId);
}
