#include "Classes/UI/MainScene/Schedule/LimitActivityUI.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Schedule/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/schedules/AccountSchedules.h"
#include "account/schedules/events.h"

using qd::LimitActivityScheduleStatus;

namespace {

// Only the largest unit counts: days, or else hours. Some activities outlast everybody.
std::string largestUnit(int64_t ms, Str sentenceKey, Str lastHourKey) {
    constexpr int64_t hour = 3'600'000, day = 24 * hour, year = 365 * day;
    if (ms >= year) return getUIString("UI_SCHEDULE_ALWAYS");
    if (ms >= day) return format(getUIString(sentenceKey), {int(ms / day), getUIString("STR_TIME_DAY")});
    if (ms >= hour) return format(getUIString(sentenceKey), {int(ms / hour), getUIString("STR_TIME_HOUR2")});
    return getUIString(lastHourKey);
}

const qd::AccountSchedules::Schedules& schedulesOf(int type) {
    qd::AccountSchedules& all = account().schedules();
    return type == LimitActivityScheduleStatus::openServer ? all.getShowOpenServer() : all.getShowLimitActivity();
}

}  // namespace

// --- An entry ---

void LimitActivityItemUI::setLimitActivityData(const LimitActivityScheduleStatus& schedule) {
    const int64_t left = schedule.getShowTime();
    if (schedule.status == LimitActivityScheduleStatus::running)
        remaining->setString(largestUnit(left, "LIMIT_ACTIVITY_OPENDING", "LIMIT_ACTIVITY_IMMEDIATELY_FINISH"));
    if (schedule.status == LimitActivityScheduleStatus::announced)
        remaining->setString(largestUnit(left, "LIMIT_ACTIVITY_PRESHOW", "LIMIT_ACTIVITY_IMMEDIATELY_OPEN"));
    if (schedule.status == LimitActivityScheduleStatus::over)
        remaining->setString(getUIString("LIMIT_ACTIVITY_FINISHSHOW"));
    notice->setVisible(schedule.canReward());
    const auto* activity = schedule.getActTmpl();
    if (!activity) return;
    SpriteFactory::getInstance()->loadTexture(icon, activity->icon);
    SpriteFactory::getInstance()->loadTexture(background, activity->bgp);
    name->setString(activity->name);
}

// --- The screen ---

void LimitActivityUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    body.closeBy(closeButton, backdrop);
    setStandardLabelString(titleShadow, title, titleShadow->getString());
    schedules.fill = [this](LimitActivityItemUI& row, const LimitActivityScheduleStatus& schedule) {
        row.setLimitActivityData(schedule);
        const auto& shown = schedules.getItems();
        row.showHighlight(selectedIndex < shown.size() && shown[selectedIndex].scheduleId == schedule.scheduleId);
    };
    schedules.tapped = [this](const LimitActivityScheduleStatus& schedule) { select(schedule.scheduleId); };

    using namespace qd::ev;
    for (const auto event : {LimitActivityChanged, OpenServerActivityChanged}) on(event, [this] { onDataUpdate(); });
    for (const auto event : {LimitActivityColsed, OpenServerActivityColsed, LimitActivityOpen, OpenServerActivityOpen})
        on(event, [this] { setLimitActivityType(activityType); });
    on(qd::ev::MessageLimitActivityGetReward, [] { net().getLimitActivityInfo(true); });
    on(qd::ev::updateItemUsePageUI, [] { net().getLimitActivityInfo(true); });
}

void LimitActivityUI::setLimitActivityType(int type) {
    activityType = type;
    const char* titleKey = type == LimitActivityScheduleStatus::openServer ? "STR_ACTIVITY_OPENSERVER_TITLE"
                           : type == LimitActivityScheduleStatus::dated    ? "STR_ACTIVITY_LIMIT_TITLE"
                                                                           : nullptr;
    setStandardLabelString(titleShadow, title, titleKey ? getUIString(titleKey) : "");
    selectedIndex = 0;
    schedules.show({});
    schedules.show(schedulesOf(type));
    showDetail();
}

// The place in the list stays chosen, whichever activity stands there now.
void LimitActivityUI::onDataUpdate() {
    const auto& list = schedulesOf(activityType);
    selectedIndex = list.empty() ? 0 : std::min(selectedIndex, list.size() - 1);
    schedules.show(list);
    showDetail();
}

void LimitActivityUI::select(uint32_t scheduleId) {
    const auto& list = schedules.getItems();
    const size_t index = std::ranges::find(list, scheduleId, &LimitActivityScheduleStatus::scheduleId) - list.begin();
    if (index == selectedIndex || index == list.size()) return;
    const size_t before = std::exchange(selectedIndex, index);
    for (const size_t row : {before, index}) schedules.view()->updateCellAtIndex(int(row));
    showDetail();
}

void LimitActivityUI::showDetail() {
    for (Node* page : detail->getChildren()) page->setVisible(false);
    const auto& list = schedules.getItems();
    emptyNote->setVisible(list.empty());
    const auto* activity = list.empty() ? nullptr : list[selectedIndex].getActTmpl();
    if (activity)
        raise(qd::Ev<LimitActivityShowInfo>{activity->showType.c_str()}, {list[selectedIndex].scheduleId, &*detail});
}
