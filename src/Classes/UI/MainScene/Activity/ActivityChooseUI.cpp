#include "Classes/UI/MainScene/Activity/ActivityChooseUI.h"

#include <ctime>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Adventure/events.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "account/names.h"
#include "core/clock.h"

namespace {

constexpr int zTime = 100;

tm localToday() {
    const time_t now = qd::GetCurrentTime() / 1000;
    tm today{};
    localtime_r(&now, &today);
    return today;
}

}  // namespace

ActivityChooseUI::Poster::Poster(KLWidget* screen, int number) : picture(screen, format("acvitityImage%d", {number})) {}

void ActivityChooseUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    levelText->setOutline({0, 177, 235, 255}, 1);
    dateText->setOutline({0, 125, 212, 255}, 1);
    tap(adventureButton, [] { enterAdventure(); });
    tap(openAdventureButton, [] { enterAdventure(); });
}

void ActivityChooseUI::refresh() {
    for (Poster& poster : posters) {
        poster.picture->setVisible(false);
        poster.endTime = 0;
    }
    const tm today = localToday();
    for (const qd::ActZone& zone : zones) hang(zone, today.tm_wday);
    dateText->setString(std::to_string(today.tm_year + 1900) + getUIString("STR_TIME_YEAR") +
                        std::to_string(today.tm_mon + 1) + getUIString("STR_TIME_MONTH") +
                        std::to_string(today.tm_mday) + getUIString("STR_TIME_DAY2"));
    scheduleUpdate();
    refreashAdventure();
}

void ActivityChooseUI::hang(const qd::ActZone& zone, int weekday) {
    const auto* activity = qd::getTemplate<qd::ActivityTemplate>(zone.actId);
    const auto* place = qd::getTemplate<qd::ActivityZoneTemplate>(zone.zoneId);
    if (!activity || !place || zone.zoneId < 1 || zone.zoneId > std::size(posters)) return;
    const bool isDaily = activity->isDaily();
    if (isDaily ? activity->weekday != weekday : zone.endTime <= qd::serverSeconds()) return;

    Poster& poster = posters[zone.zoneId - 1];
    poster.endTime = isDaily ? 0 : zone.endTime;
    poster.picture->setVisible(true);
    showPicture(poster.picture, isDaily ? place->weeklyActPic : place->raceActPic);
    poster.nameText->setString(activity->name);
    poster.timeText->setVisible(!isDaily);
    poster.timeText->setLocalZOrder(zTime);
    poster.touchArea->setTouchListener([node = poster.picture.operator->(), id = zone.actId](Widget*, TouchType type) {
        if (type != TouchType::moved) node->setScale(type == TouchType::began ? 0.9f : 1);
        if (type == TouchType::ended) choose(id);
    });
}

void ActivityChooseUI::update(float) {
    bool counting = false;
    for (Poster& poster : posters) {
        const int64_t left = poster.endTime - qd::serverSeconds();
        if (poster.endTime == 0 || left < 0) continue;
        poster.timeText->setString(remainingTime(left));
        counting = true;
    }
    if (!counting) unscheduleUpdate();
}

void ActivityChooseUI::onExit() {
    unscheduleUpdate();
    KLWidget::onExit();
}

void ActivityChooseUI::onGainFocus() {
    KLWidget::onGainFocus();
    refreashAdventure();
    raise(ev::hideFunctionButtonWithAction);
}

void ActivityChooseUI::choose(uint32_t activityId) {
    const auto* activity = qd::getTemplate<qd::ActivityTemplate>(activityId);
    const auto* feature = qd::getTemplate<qd::FunctionOpenTemplate>(activity->functionId);
    if (feature && !account().isOpenByFunctionName(feature->typeName))
        return FunctionOpenPanelUI::showFuntionOpenTips(feature->typeName);
    if (activity->level > account().getLevel())
        return PromptUI::showMessage(format(getUIString("ACTIVITY_LEVEL_TIP"), {activity->level}));
    activity->isDaily() ? net().getActExtraInfo() : net().getActMyInfo(activityId);
}

void ActivityChooseUI::refreashAdventure() {
    const bool isOpen = account().adventure().isOpenAdventure();
    adventureButton->setVisible(!isOpen);
    openAdventureButton->setVisible(isOpen);
}

void ActivityChooseUI::enterAdventure() {
    if (!account().isOpenByFunctionName(qd::FunctionName::adventure))
        return FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::adventure);
    if (!account().adventure().isOpenAdventure()) return raise(MsgName::enterAdventurePageUI);
    showScreen(account().adventure().isMonsterStageComplete() ? "AdventureBossPageUI" : "AdventureMonsterChoosePageUI");
}
