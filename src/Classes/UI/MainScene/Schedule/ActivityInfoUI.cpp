#include "Classes/UI/MainScene/Schedule/ActivityInfoUI.h"

#include <cmath>
#include <utility>

#include "Classes/Template/StringTemplate.h"
#include "core/clock.h"

namespace {

constexpr float gap = 5;

}  // namespace

std::string periodInWords(Str start, Str end) {
    constexpr int64_t year = 365 * 86400;
    if (qd::strToTime(end) - qd::serverSeconds() > year) return getUIString("UI_SCHEDULE_ALWAYS");
    const auto toTheMinute = [](Str time) { return time.substr(0, time.rfind(':')); };
    return toTheMinute(start) + getUIString("STR_NORMAL_ACTIVITY_LINK") + toTheMinute(end);
}

void ActivityInfoUI::initFields() {
    desc->setVisible(false);
    activityEndDesc->setVisible(false);
}

void ActivityInfoUI::setLimitActivityData(const qd::LimitActivityScheduleStatus* schedule) {
    const auto* activity = schedule ? schedule->getActTmpl() : nullptr;
    if (!activity) return;
    setTitle(activity->name);
    if (const auto* dated = schedule->getLimitActivityScheduleTmpl()) setTime(dated->startTime, dated->endTime);
    if (const auto* days = schedule->getOpenServerScheduleTmpl()) {
        constexpr int64_t secondsADay = 86400;
        const int64_t start = qd::getOpenServerTime() / 1000 + days->startDay * secondsADay;
        const auto inWords = [](int64_t seconds) { return qd::getTimeString(seconds, "%Y-%m-%d %H:%M:%S"); };
        setTime(inWords(start), inWords(start + days->duration * secondsADay));
    }
    setDesc(activity->description);
    if (schedule->status == qd::LimitActivityScheduleStatus::over)
        setActEndDesc(activity->isRank || activity->allServer ? getUIString("UI_SCHEDULE_PAYS_PLACES")
                                                              : activityEndDesc->getString());
    else if (endDescLabel)
        std::exchange(endDescLabel, nullptr)->removeFromParent();
}

void ActivityInfoUI::setTime(Str start, Str end) { time->setString(periodInWords(start, end)); }

Text* ActivityInfoUI::createLabel(Text* like) {
    Text* label = Text::create("", like->getFontName(), like->getFontSize(), like->getContentSize().width);
    label->copyStyle(like);
    label->setAnchorPoint(like->getAnchorPoint());
    label->setPosition(like->getPosition());
    addChild(label);
    return label;
}

void ActivityInfoUI::setDesc(Str text) {
    if (!descLabel) descLabel = createLabel(desc);
    descLabel->setString(text);
}

void ActivityInfoUI::setActEndDesc(Str text) {
    if (!endDescLabel) endDescLabel = createLabel(activityEndDesc);
    if (descLabel) endDescLabel->setY(descLabel->getY() - descLabel->getContentSize().height - gap);
    endDescLabel->setString(text);
}

float ActivityInfoUI::getHeight() const {
    const Text* last = endDescLabel ? endDescLabel : descLabel;
    return last ? std::abs(last->getY()) + last->getContentSize().height + gap : 0;
}

float ActivityInfoUI::getCellHeight(const qd::LimitActivityScheduleStatus* schedule) {
    if (!schedule) return 0;
    auto* measured = newWidget<ActivityInfoUI>();
    measured->setLimitActivityData(schedule);
    return measured->getHeight();
}
