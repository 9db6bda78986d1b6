#include "Classes/UI/MainScene/Activity/competition_rewards.h"

#include <algorithm>
#include <numeric>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/activities/AccountActivities.h"
#include "account/activities/events.h"

namespace {

constexpr float prizeHeight = 100;

std::string rankOf(const qd::GameActivity& contest) {
    return contest.ranking == qd::MessageActMyInfo::unranked ? "---" : std::to_string(contest.ranking);
}

std::vector<int> countTo(size_t count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

}  // namespace

// --- For places ---

void CompetitionRankRewardUI::initFields() {
    rows.fill = [this](RankRewardPanelUI& row, int index) {
        const qd::GameActivity* contest = account().activities().getGameActivityByTmplId(activityId);
        row.freshData(contest->getTemplate()->boardList[index], contest);
    };
}

void CompetitionRankRewardUI::setData(qd::GameActivity& contest) { activityId = contest.getTmplId(); }

void CompetitionRankRewardUI::refresh() {
    const qd::GameActivity* contest = account().activities().getGameActivityByTmplId(activityId);
    if (!contest) return;
    const bool ranked = contest->ranking != qd::MessageActMyInfo::unranked;
    unrankedHint->setVisible(!ranked);
    mailHint->setVisible(ranked);
    rankText->setString(rankOf(*contest));
    pointsText->setString(ranked ? std::to_string(contest->score) : "0");
    rows.show(countTo(contest->getTemplate()->boardList.size()));
}

// --- For points ---

void CompetitionAccRewardUI::initFields() {
    bar->setRotation(270);
    rows.view()->onScroll = [this](ScrollView*) { showProgress(); };
    rows.fill = [this](RewardPanelUI& row, int fromTop) {
        const auto& list = contest()->getTemplate()->scoreList;
        const qd::ScoreRewardTemplate& step = std::next(list.rbegin(), fromTop)->second;
        row.freshData(step, contest(), receivedIds.contains(step.itemId));
    };
    on(qd::ev::showGetActScoreRewardOK, [this](uint32_t& received) { receivedIds.insert(received); });
}

qd::GameActivity* CompetitionAccRewardUI::contest() const {
    return account().activities().getGameActivityByTmplId(activityId);
}

void CompetitionAccRewardUI::setData(const std::vector<qd::ActScoreRewardInfo>& collected,
                                     const qd::GameActivity* shown) {
    activityId = shown ? shown->getTmplId() : 0;
    receivedIds.clear();
    for (const qd::ActScoreRewardInfo& reward : collected)
        if (reward.actId == activityId) receivedIds.insert(reward.rewardId);
    refresh();
}

void CompetitionAccRewardUI::refresh() {
    if (!contest()) return;
    pointsText->setString(std::to_string(contest()->score));
    rankText->setString(rankOf(*contest()));
    steps.clear();
    for (const auto& [index, step] : contest()->getTemplate()->scoreList) steps.push_back(step.value);
    rows.show(countTo(steps.size()));
    showProgress();
}

void CompetitionAccRewardUI::onEnter() {
    KLWidget::onEnter();
    showLowestPrize();
}

// Of those that wait. The list begins with the highest, far above most players.
void CompetitionAccRewardUI::showLowestPrize() {
    if (!contest()) return;
    float below = 0;
    for (const auto& [index, step] : contest()->getTemplate()->scoreList) {
        if (step.value > contest()->score) return;
        if (!receivedIds.contains(step.itemId))
            return rows.view()->setContentOffset({0, std::max(rows.view()->getContentOffset().y, -below)});
        below += prizeHeight;
    }
}

CompetitionAccRewardUI::Edge CompetitionAccRewardUI::getCurScrollScore(bool bottomEdge) const {
    const float offset = rows.view()->getContentOffset().y;
    const float fromBottom = bottomEdge ? -offset : rows.view()->getViewSize().height - offset;
    const int count = static_cast<int>(steps.size());
    const float rowsBelow = std::clamp<float>(fromBottom / prizeHeight, 0, count);
    const int step = static_cast<int>(rowsBelow);
    const float fraction = rowsBelow - step;
    const int lower = step == 0 ? 0 : steps[step - 1];
    const int upper = step == count ? lower : steps[step];
    return {lower + static_cast<int>((upper - lower) * fraction), step, fraction};
}

float CompetitionAccRewardUI::fillBetween(const Edge& bottom, const Edge& top, int points) const {
    const float stepShare = 100 * prizeHeight / rows.view()->getViewSize().height;  // of the bar
    float filled = 0;
    for (int step = bottom.step; step < top.step; ++step) {
        float hidden = 0;  // of this step, beyond an edge
        int from = step == 0 ? 0 : steps[step - 1];
        if (step == bottom.step) {
            hidden = bottom.fraction;
            from = bottom.points;
        }
        const float share = (1 - hidden) * stepShare;
        if (points <= steps[step]) return filled + share * static_cast<float>(ratio(points - from, steps[step] - from));
        filled += share;
    }
    const int from = top.step == 0 ? 0 : steps[top.step - 1];
    return filled + top.fraction * stepShare * static_cast<float>(ratio(points - from, top.points - from));
}

void CompetitionAccRewardUI::showProgress() {
    if (!contest()) return;
    const Edge bottom = getCurScrollScore(true);
    const Edge top = getCurScrollScore(false);
    const int points = contest()->score;
    const float filled = points <= bottom.points ? 0
                         : points >= top.points  ? 100
                                                 : std::min(100.0f, fillBetween(bottom, top, points));
    bar->setPercent(filled);
    marker->setVisible(filled > 0);
    const float height = frame->getContentSize().height;
    marker->setY(filled / 100 * height + frame->getY() - height / 2 - marker->getContentSize().height / 2 + 10);
}
