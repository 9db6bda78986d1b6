#include "Classes/UI/MainScene/Activity/ActivityCompetitionUI.h"

#include <algorithm>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/CompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/competition_rewards.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Activity/events.h"
#include "Classes/UI/MainScene/Item/reward_slots.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/activities/AccountActivities.h"
#include "account/activities/events.h"
#include "account/events.h"
#include "core/clock.h"
#include "guide/GuideEvent.h"
#include "world/GameWorld.h"

void ActivityCompetitionUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    tap(startButton, [this] { start(); });
    tap(rankingButton, [this] { net().getActBoard(activityId, 1, 10); });
    tap(rankRewardsButton, [this] {
        if (contest()) raise(ev::EventCompetitionRankRewardUIPage, contest());
    });
    tap(pointRewardsButton, [] { net().getActScoreRewardInfo(); });
    tap(shopButton, [] { net().getTraderInfo(qd::ServerConfigTemplate::getInstance()->competitionShopTmplId); });
    const auto& closed = qd::GameWorld::getInstance()->functionLimits;
    const bool hasRankings = std::ranges::count(closed, "EventRankingListEntrancePage") == 0;
    rankingButton->setVisible(hasRankings);
    rankingButton->setTouchEnabled(hasRankings);

    const auto askForNews = [this] { onceSeen([this] { net().getActMyInfo(activityId); }); };
    on(qd::ev::NewDay, [this, askForNews] {
        const bool goesOn = contest() && contest()->endTime > qd::serverSeconds();
        goesOn ? askForNews() : endAtNextPress();
    });
    on(qd::ev::showGetActScoreRewardOK, askForNews);
    on(qd::ev::onShowBoardUI, [this] {
        if (contest()) raise(ev::EventCompetitionRankEntrancePage, contest());
    });
    on(qd::ev::showActScoreReward, [this](std::vector<qd::ActScoreRewardInfo>& collected) {
        openScreen<CompetitionAccRewardUI>([collected, id = activityId](CompetitionAccRewardUI& rewards) {
            rewards.setData(collected, account().activities().getGameActivityByTmplId(id));
            rewards.show();
        });
    });
}

qd::GameActivity* ActivityCompetitionUI::contest() const {
    return account().activities().getGameActivityByTmplId(activityId);
}

void ActivityCompetitionUI::setData(uint32_t activity, uint32_t partner) {
    activityId = activity;
    partnerId = partner;
    refresh();
    scheduleUpdate();
}

void ActivityCompetitionUI::onEnter() {
    KLWidget::onEnter();
    ResourceBarUI::showVigourInTown(true);
    scheduleUpdate();
}

void ActivityCompetitionUI::onExit() {
    unscheduleUpdate();
    const bool isListNext = uiManager->findNode(className<CompetitionChooseUI>);  // which has asked for vigour already
    if (!isListNext) ResourceBarUI::showVigourInTown(false);
    KLWidget::onExit();
}

void ActivityCompetitionUI::update(float) {
    const int64_t left = contest() ? contest()->endTime - qd::serverSeconds() : -1;
    timeText->setString(remainingTime(left));
    if (left < 0) unscheduleUpdate();
}

void ActivityCompetitionUI::refresh() {
    if (!contest()) return;
    name->setString(contest()->getTemplate()->name);
    rules->setString(contest()->getTemplate()->description);
    showPicture(picture, contest()->getTemplate()->competitionBGImage);
    showRank();
    showPoints();
}

void ActivityCompetitionUI::showRank() {
    const int rank = contest()->ranking;
    for (int i = 0; i < std::ssize(medals); ++i) medals[i]->setVisible(rank == i + 1);
    rankText->setVisible(rank == qd::MessageActMyInfo::unranked || rank > std::ssize(medals));
    rankText->setString(rank == qd::MessageActMyInfo::unranked ? "---" : std::to_string(rank));
}

// Towards the next step that brings a reward; behind the last one the bar is full.
void ActivityCompetitionUI::showPoints() {
    const qd::ActivityTemplate& rules = *contest()->getTemplate();
    const int score = contest()->score;
    const qd::ScoreRewardTemplate* next = nullptr;
    int goal = 0;
    for (const auto& [index, step] : rules.scoreList) {
        if (step.value > score && (!next || step.value < next->value)) next = &step;
        if (step.value <= score) goal = step.value;
    }
    if (next) goal = next->value;
    scoreText->setString(std::to_string(score));
    prizeDot->setVisible(contest()->prizes > 0);
    barScore->setString(std::to_string(score));
    barGoal->setString(std::to_string(goal));
    bar->setPercent(percentOf(score, goal));

    const int rank = contest()->ranking;
    const auto reward = std::ranges::find_if(
        rules.boardList, [rank](const auto& range) { return range.min <= rank && rank <= range.max; });
    showRewards(reward == rules.boardList.end() ? 0 : reward->itemId, next);
}

// A single piece lies in the middle slot.
template <size_t count>
static void showReward(const Child<ItemButtonUI> (&slots)[count], int rewardId) {
    RewardPieces pieces = piecesOfReward(rewardId);
    const bool single = pieces.size() == 1;
    if (single) pieces.push_back(pieces.front());
    fillSlots(slots, pieces);
    if (single) slots[0]->setVisible(false);
}

void ActivityCompetitionUI::showRewards(int rankReward, const qd::ScoreRewardTemplate* next) {
    showReward(rankSlots, rankReward);
    showReward(pointSlots, next ? next->itemId : 0);
    if (rankReward != 0) rankRewardsButton->setVisible(true);
    rankRewardLabel->setVisible(rankReward != 0);
    noRankReward->setVisible(rankReward == 0);
    const bool hasPlace = contest()->ranking != qd::MessageActMyInfo::unranked;
    noRankReward->setString(getUIString(hasPlace ? "UI_SCHEDULE_NO_PRIZE" : "UI_NO_PLACE_YET"));
    if (next) pointRewardsButton->setVisible(true);
    for (Node* part : std::initializer_list<Node*>{nextRewardLabel, bar, barFrame}) part->setVisible(next != nullptr);
}

void ActivityCompetitionUI::start() const {
    if (!contest()) return;
    openScreen<ActivityCompetitionChooseUI>(
        [rules = contest()->getTemplate(), partner = partnerId](ActivityCompetitionChooseUI& page) {
            page.setData(rules, partner, false);
            page.show();
        });
}

void ActivityCompetitionUI::guideStartGameButton(GuideEvent* step) {
    start();
    step->onComplete();
}
