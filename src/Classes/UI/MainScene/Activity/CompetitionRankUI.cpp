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
    for (int rank = requestFrom; rank < requestFrom + pageSize; ++rank) {
        if (!contest()->findBoardByRank(rank)) boardEnd = std::min(boardEnd, rank);
    }
    refresh();
    if (isLocating) showOwnPlace(false);
    canLoad = true;
    scrolled();
}

void CompetitionRankUI::ask(int from) {
    canLoad = false;
    isLocating = false;
    requestFrom = from;
    net().getActBoard(activityId, from, from + pageSize - 1);
}

int CompetitionRankUI::rowsInView() const {
    return static_cast<int>(std::ceil(rows.view()->getViewSize().height / placeHeight));
}

// Whatever has moved the list: the first place in sight, or right below, that hasn't come is asked for with its page.
// A page that comes stops the list, so none is asked for on the way.
void CompetitionRankUI::scrolled() {
    if (!contest() || !canLoad || rows.view()->isRunning()) return;
    const int above = static_cast<int>((rows.view()->getContentOffset().y - offsetOf(1)) / placeHeight);
    const int top = std::max(0, above) + 1;
    for (int rank = top; rank <= top + rowsInView() && rank < boardEnd; ++rank) {
        if (!contest()->findBoardByRank(rank)) return ask((rank - 1) / pageSize * pageSize + 1);
    }
}

void CompetitionRankUI::locate() {
    const int rank = contest() ? contest()->ranking : qd::MessageActMyInfo::unranked;
    if (rank < 1) return;
    const int last = std::min(rank + rowsInView(), boardEnd) - 1;
    if (contest()->findBoardByRank(rank) && contest()->findBoardByRank(last)) return showOwnPlace(true);
    ask(rank);
    isLocating = true;
}

void CompetitionRankUI::showOwnPlace(bool animated) {
    rows.view()->setContentOffset({0, std::min(0.0f, offsetOf(contest()->ranking))}, animated);
}
