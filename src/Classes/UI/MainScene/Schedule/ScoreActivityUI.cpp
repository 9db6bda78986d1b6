#include "Classes/UI/MainScene/Schedule/ScoreActivityUI.h"

#include "Classes/UI/MainScene/Item/reward_slots.h"
#include "Classes/UI/MainScene/Schedule/ActivityInfoUI.h"
#include "Classes/UI/MainScene/Schedule/events.h"
#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/schedules/AccountSchedules.h"
#include "base/text.h"

using qd::LimitActivityScheduleStatus;

namespace {

constexpr float rowWidth = 535, stepHeight = 100;
constexpr float buttonRow = 60;  // the list gets its room when an activity has no buttons

RewardPieces piecesOf(const qd::LimitActivityContent& step) {
    RewardPieces pieces;
    for (const auto& item : step.itemList) pieces.push_back({uint32_t(item.itemId), item.amount});
    for (const auto& money : step.currencyList) pieces.push_back({uint32_t(money.type), money.amount, true});
    return pieces;
}

}  // namespace

// --- A step ---

void ScoreActivityRewardUI::initFields() {
    textPlace->setVisible(false);
    description = RichTextUI::create({500, 22}, false);
    description->setAnchorPoint(textPlace->getAnchorPoint());
    description->setPosition(textPlace->getPosition());
    addChild(description);
    tap(collectButton, [this] { net().getLimitActivityReward(scheduleId, actId, contentId); });
}

void ScoreActivityRewardUI::setLimitActivityData(const LimitActivityScheduleStatus* schedule, size_t index) {
    const auto* activity = schedule ? schedule->getActTmpl() : nullptr;
    if (!activity || index >= activity->contentList.size()) return;
    const qd::LimitActivityContent& step = activity->contentList[index];
    dataId = index;
    scheduleId = schedule->scheduleId;
    actId = activity->tmplId;
    contentId = step.contentId;
    const Color4 ink = textPlace->getTextColor();
    description->setContentData(base::format(step.contentDes, {step.intParam1, step.intParam2}), {ink.r, ink.g, ink.b},
                                textPlace->getFontSize());
    fillSlots(items, piecesOf(step));

    const bool isOver = schedule->status == LimitActivityScheduleStatus::over;
    over->setVisible(isOver);
    collectButton->setVisible(!isOver && schedule->canReward(contentId));
    const auto told = schedule->contents.find(contentId);  // what comes again isn't done yet
    const bool isLast = told != schedule->contents.end() && std::cmp_greater_equal(told->second.times, step.maxTimes);
    finished->setVisible(!isOver && isLast && schedule->isFinish(contentId));
}

// --- The page ---

void ScoreActivityUI::initFields() {
    frameSize = frame->getContentSize();
    tableSize = tableFrame->getContentSize();
    rankButtonPlace = rankButton->getPosition();
    tap(rankButton, [this] { raise(MsgName::enterScoreActivityRankUI, scheduleId); });
    tap(eventButton, [this] {
        const auto* activity = shown() ? shown()->getActTmpl() : nullptr;
        if (activity) raise(qd::Ev<uint32_t>{activity->actEventName.c_str()}, scheduleId);
    });
}

const LimitActivityScheduleStatus* ScoreActivityUI::shown() const {
    return account().schedules().getScheduleStatusById(scheduleId);
}

void ScoreActivityUI::setLimitActivityScheduleStatus(const LimitActivityScheduleStatus* schedule) {
    const auto* activity = schedule ? schedule->getActTmpl() : nullptr;
    if (!activity) return;
    const bool isSame = std::exchange(scheduleId, schedule->scheduleId) == schedule->scheduleId;
    setTableView(*activity);
    setResult(activity->resultDes, schedule->score);
    setAllServersScore(activity->allServersScore, schedule->totalScore);
    setBtn(*schedule, *activity);
    isSame ? table->reloadInPlace() : table->reloadData();
}

void ScoreActivityUI::setTableView(const qd::LimitActivityTemplate& activity) {
    const bool hasButtons = activity.isRank || !activity.actEventName.empty() || !activity.resultDes.empty();
    const float more = hasButtons ? 0 : buttonRow;
    frame->setContentSize({frameSize.width, frameSize.height + more});
    tableFrame->setContentSize({tableSize.width, tableSize.height + more});
    if (!table) {
        table = TableView::create(this, tableSize);
        table->setTopDown(true);
        table->setAnchorPoint({0.5f, 0.5f});
        tableFrame->addChild(table);
    }
    table->setViewSize(tableFrame->getContentSize());
    table->setPosition(tableFrame->getContentSize().width / 2, tableFrame->getContentSize().height / 2);
}

void ScoreActivityUI::setResult(Str caption, uint32_t points) {
    resultCaption->setVisible(!caption.empty());
    score->setVisible(!caption.empty());
    resultCaption->setString(caption);
    score->setString(std::to_string(points));
    score->setX(resultCaption->getX() + resultCaption->getContentSize().width);
}

void ScoreActivityUI::setAllServersScore(Str caption, uint32_t points) {
    totalCaption->setVisible(!caption.empty());
    totalScore->setVisible(!caption.empty());
    totalCaption->setString(caption);
    totalScore->setString(std::to_string(points));
}

// The event's button takes the ranking's place when there is none.
void ScoreActivityUI::setBtn(const LimitActivityScheduleStatus& schedule, const qd::LimitActivityTemplate& activity) {
    const bool hasRanking = activity.isRank || activity.allServer;
    rankButton->setVisible(hasRanking);
    const float aside = hasRanking ? rankButton->getContentSize().width + 5 : 0;
    eventButton->setPosition(rankButtonPlace - Vec2{aside, 0});
    eventButton->setVisible(!activity.actEventName.empty() && schedule.status != LimitActivityScheduleStatus::over);
    eventCaption->setString(activity.actEventShowName);
}

// The first row tells what the activity is about.

int ScoreActivityUI::numberOfCellsInTableView(TableView*) { return shown() ? 1 + int(shown()->contents.size()) : 0; }

Size ScoreActivityUI::tableCellSizeForIndex(TableView*, int index) {
    return {rowWidth, index == 0 ? ActivityInfoUI::getCellHeight(shown()) : stepHeight};
}

TableCell* ScoreActivityUI::tableCellAtIndex(TableView* view, int index) {
    TableCell* cell = view->takeFreeCell();
    if (!cell) cell = make<TableCell>();
    for (Node* child : cell->getChildren()) child->setVisible(false);
    const auto rowOf = [cell]<class Row>(Row*, Vec2 place) {
        auto* row = cell->getChild<Row>(className<Row>);
        if (!row) {
            row = newWidget<Row>();
            row->setName(className<Row>);
            cell->addChild(row);
        }
        row->setPosition(place);
        row->setVisible(true);
        return row;
    };
    if (index == 0) {
        const float height = ActivityInfoUI::getCellHeight(shown());
        rowOf(static_cast<ActivityInfoUI*>(nullptr), {rowWidth / 2, height})->setLimitActivityData(shown());
    } else {
        rowOf(static_cast<ScoreActivityRewardUI*>(nullptr), {5.5f, 0})->setLimitActivityData(shown(), index - 1);
    }
    return cell;
}
