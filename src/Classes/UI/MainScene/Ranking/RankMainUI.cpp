/*
 * Shows one ranking at a time, chosen in the navigation beside it. A choice there sends a request,
 * and the GetRankInfo event that follows makes onGetRankInfo read the account's board and fill the
 * list and the player's own row. The board on show, curBoard, changes only with that event, not
 * with the choice.
 */
#include "Classes/UI/MainScene/Ranking/RankMainUI.h"

#include "Classes/UI/MainScene/Ranking/rank_boards.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/rankings/AccountRankings.h"
#include "account/rankings/events.h"
#include "proto/ranking_messages.h"

// The child's tag is the board it was made for, so a place reused within one board keeps its row,
// and another board replaces it. For an unknown board the place stays empty.
void RankRowUI::setData(int op, const qd::RankData& data) {
    auto* row = dynamic_cast<BaseRankItem*>(getChildByTag(op));
    if (!row) {
        removeAllChildren();
        row = RankMainUI::getUI(op);
        if (!row) return;
        row->setTag(op);
        addChild(row);
    }
    row->setData(data, false);
}

void RankMainUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    returnButton->setLocalZOrder(10);
    returnButton->setY(Director::get().getVisibleSize().height / 2 * 0.9515f);
    for (Node* part : std::initializer_list<Node*>{titlePlate, title}) part->setY(returnButton->getY());
    titleShadow->setPosition(title->getX(), title->getY() - 2);
    for (Text* text : {&*title, &*titleShadow}) text->setOutline(text->getTextColor(), 1);
    tap(returnButton, 0.95f, [this] { close(); });
    tap(backdrop, 1, [this] { close(); });

    rows.view()->setPosition(10, 10);
    // Reads curBoard when a place is filled, so curBoard must be set before rows.show.
    rows.fill = [this](RankRowUI& row, const qd::Ref<qd::RankData>& data) { row.setData(curBoard, *data); };
    navigation = make<RankNavigationUI>();
    navigation->setScroll(navigationView);
    // A new day asks again for the board on show, if there is one.
    on(qd::ev::NewDay, [this] {
        if (const RankBoard* board = findRankBoard(curBoard)) (net().*board->request)();
    });
    on(qd::ev::GetRankInfo, [this](int& op) { onGetRankInfo(op); });
}

// Choosing the board in the navigation comes first, because the texts are read from its choice.
void RankMainUI::setData(int op) {
    navigation->setData(op);
    changeStr = navigation->getBoardInfo().change;
    description->setString(navigation->getBoardInfo().desc);
}

BaseRankItem* RankMainUI::getUI(int op) {
    if (const RankBoard* board = findRankBoard(op)) return board->newRow();
    logError("no create ui %d", op);
    return nullptr;
}

// The reference is to the map's own slot, so each board's row is made once and then kept. A failed
// creation leaves null there and is tried again next time.
BaseRankItem* RankMainUI::getMyRankItem(int op) {
    BaseRankItem*& item = myRankItems[op];
    if (item || !(item = getUI(op))) return item;
    item->setPosition(8, honourBoard->getContentSize().height - 80);
    honourBoard->addChild(item);
    return item;
}

void RankMainUI::onGetRankInfo(int op) {
    const qd::GameRankBoard& board = account().rankings().getRankBoard();
    changeStr = navigation->getBoardInfo().change;
    description->setString(navigation->getBoardInfo().desc);
    // exchange returns the former board: the old rows go only when the board differs, and curBoard
    // is already the new one.
    if (std::exchange(curBoard, op) != op) rows.show({});

    // Own rows of boards seen earlier remain children, so all are hidden before one is shown.
    for (const auto& [other, item] : myRankItems)
        if (item) item->setVisible(false);
    const qd::Ref<qd::RankData>& own = board.getMyRank();
    BaseRankItem* myRow = own ? getMyRankItem(op) : nullptr;
    if (myRow) {
        // Must precede setData, which reads the string to caption the change.
        myRow->setChangeStr(changeStr);
        myRow->setData(*own, true);
        myRow->setVisible(true);
    }
    const Size whole = honourBoard->getContentSize();
    // With a height of 600 the list gets 505 below the player's own row, or 580 without one.
    rows.view()->setViewSize({whole.width, whole.height - (own ? 95 : 20)});
    rows.show(board.getRankList());
    emptyNote->setVisible(board.getRankList().empty());
}
