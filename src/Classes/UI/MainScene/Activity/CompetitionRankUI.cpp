#include "Classes/UI/MainScene/Activity/CompetitionRankUI.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/activities/AccountActivities.h"
#include "account/events.h"

namespace {

constexpr int pageSize = 10;
constexpr float placeHeight = 80;

}  // namespace

// --- A place ---

void CompetitionRankItemUI::initFields() {
    number = make<NumericLabel>(Align::left, &digits::competitionChars);
    number->setAnchorPoint(rankPlace->getAnchorPoint());
    number->setPosition(rankPlace->getPosition());
    rankPlace->setVisible(false);
    addChild(number);
}

void CompetitionRankItemUI::setRank(int rank) {
    for (int i = 0; i < std::ssize(medals); ++i) {
        medals[i]->setVisible(rank == i + 1);
        crowns[i]->setVisible(rank == i + 1);
    }
    number->setVisible(rank < 1 || rank > std::ssize(medals));
    number->setString(std::to_string(rank));
}

// --- The board ---

void CompetitionRankUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    rows.fill = [this](CompetitionRankItemUI& row, int rank) { showRow(row, rank); };
    rows.view()->onScroll = [this](ScrollView*) { scrolled(); };
    rows.view()->setTouchListener([this](Widget*, TouchType type) {
        if (type != TouchType::moved) isHeld = type == TouchType::began;
    });
    locateButton->setClickListener([this](Widget*) { locate(); });
    on(qd::ev::MessageError, [this] { canLoad = true; });
}

qd::GameActivity* CompetitionRankUI::contest() const {
    return account().activities().getGameActivityByTmplId(activityId);
}

void CompetitionRankUI::setData(qd::GameActivity& shown) { activityId = shown.getTmplId(); }

void CompetitionRankUI::onExit() {
    if (contest()) contest()->clearBoardList();
    requestFrom = 1;
    boardEnd = INT32_MAX;
    canLoad = false;
    KLWidget::onExit();
}

void CompetitionRankUI::refresh() {
    if (!contest()) return;
    const int rank = contest()->ranking;
    pointsText->setString(std::to_string(std::max(0, contest()->score)));
    rankText->setString(rank == qd::MessageActMyInfo::unranked ? "-" : std::to_string(rank));
    locateButton->setVisible(rank != qd::MessageActMyInfo::unranked);
    std::vector<int> ranks(contest()->getLowestRank());
    std::iota(ranks.begin(), ranks.end(), 1);
    rows.show(std::move(ranks));
}

void CompetitionRankUI::showRow(CompetitionRankItemUI& row, int rank) const {
    const qd::ActBoard* place = contest() ? contest()->findBoardByRank(rank) : nullptr;
    row.setRank(rank);
    row.setAccountName(place ? place->name : "");
    row.setAccumulatePoints(place ? std::to_string(place->score) : "");
    row.setAssociationName(place && !place->sociatyName.empty() ? "(" + place->sociatyName + ")" : "");
}

// --- Its pages ---

float CompetitionRankUI::offsetOf(int rank) const {
    return (rank - 1) * placeHeight + rows.view()->getViewSize().height - rows.view()->getInnerContainerSize().height;
}

void CompetitionRankUI::UpdateView() {
    if (!contest()) return;
    canLoad = true;
    if (!contest()->findBoardByRank(requestFrom)) {
        boardEnd = std::min(boardEnd, requestFrom);
        return;
    }
    refresh();
    lastJump = offsetOf(requestFrom);
    rows.view()->setContentOffset({rows.view()->getContentOffset().x, std::min(lastJump, std::max(0.0f, offsetOf(1)))});
}

void CompetitionRankUI::ask(int from, int lookAt) {
    canLoad = false;
    requestFrom = lookAt;
    net().getActBoard(activityId, from, from + pageSize - 1);
}

int CompetitionRankUI::rowsInView() const {
    return static_cast<int>(std::ceil(rows.view()->getViewSize().height / placeHeight));
}

// Pulled past its end, the list goes on; pulled up from where a jump has put it, it fills the gap above. It waits until
// it is let go: a page moves the rows, and the finger would drag them on.
void CompetitionRankUI::scrolled() {
    if (!contest() || !canLoad || isHeld) return;
    const float y = rows.view()->getContentOffset().y;
    const int top = static_cast<int>((y - offsetOf(1)) / placeHeight + 1);
    if (top < 1) return;
    if (!contest()->findBoardByRank(top)) {
        if (lastJump > 0 || lastJump > y) ask(std::max(1, top - pageSize + 1), top);
        return;
    }
    const int next = top + rowsInView();
    if (lastJump < 0 && y > 0 && next < boardEnd && !contest()->findBoardByRank(next)) ask(next, next);
}

void CompetitionRankUI::locate() {
    const int rank = contest() ? contest()->ranking : qd::MessageActMyInfo::unranked;
    if (rank < 1) return;
    requestFrom = rank;
    const int last = std::min(rank + rowsInView(), boardEnd) - 1;
    if (!contest()->findBoardByRank(rank) || !contest()->findBoardByRank(last)) return ask(rank, rank);
    rows.view()->setContentOffset({rows.view()->getContentOffset().x, std::min(0.0f, offsetOf(rank))}, true);
}
