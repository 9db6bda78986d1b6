#include "Classes/UI/MainScene/Activity/ActivityCommonUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Activity/difficulty.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Stage/frame_rows.h"
#include "Classes/UI/MainScene/Stage/purchases.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/activities/AccountActivities.h"
#include "account/events.h"
#include "account/names.h"
#include "guide/GuideEvent.h"
#include "world/instance/BattleEntranceData.h"

namespace {

constexpr int commonActivity = 0;
constexpr Color3 readyColour{255, 255, 255};
constexpr Color3 offColour{128, 128, 128};

}  // namespace

// --- A difficulty ---

void DifficultyButtonUI::initFields() {
    for (Node* part : std::initializer_list<Node*>{recommended, recommendedFight, plate}) part->setVisible(false);
}

void DifficultyButtonUI::setButtonTag(int tag) {
    panel->setTag(tag);
    showPicture(normal, format("ui/competition/nandu%d.png", {tag + 1}));
}

int DifficultyButtonUI::getButtonTag() const {
    return difficulty ? static_cast<int>(difficulty->tmplId) : stage ? stage->stageId : 0;
}

bool DifficultyButtonUI::isActive() const {
    const int needed = difficulty ? difficulty->level : stage ? stage->level : 0;
    return account().getLevel() >= needed;
}

void DifficultyButtonUI::setActiveTmplData(const qd::ActivityStageTemplate* shown) {
    stage = shown;
    difficulty = nullptr;
    if (!stage) return;
    showTitle(stage->difficulty, stage->level);
    recommendedFight->setString(std::to_string(stage->recommendFight));
}

void DifficultyButtonUI::setData(const qd::AdventureDifficultyTemplate* shown) {
    difficulty = shown;
    stage = nullptr;
    if (difficulty) showTitle(difficulty->name, difficulty->level);
}

void DifficultyButtonUI::showTitle(Str title, int level) {
    choose->setVisible(false);
    name->setString(title);
    chosenName->setString(title);
    levelText->setString(std::to_string(level));
    setGrey(panel, !isActive());
    unable->setVisible(!isActive());
}

void DifficultyButtonUI::setBtnSelect(bool selected) {
    choose->setVisible(selected);
    panel->setTouchEnabled(isActive());
    for (Node* part : std::initializer_list<Node*>{recommended, recommendedFight, plate}) part->setVisible(selected);
    name->setVisible(!selected);
    chosenName->setVisible(selected);
    normal->setScale(selected ? 0.65f : 1);
}

// --- The page ---

void ActivityCommonUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    reward->setVisible(false);
    on(qd::ev::NewDay, [this] {  // each day has its own
        if (activity && activity->weekday != gameWeekday()) endAtNextPress();
    });
    for (int i = 0; i < std::ssize(difficulties); ++i) {
        difficulties[i]->setButtonTag(i);
        difficulties[i]->setCallback([this, i] { freshData(i); });
    }
}

Widget::TouchHandler ActivityCommonUI::onLocateTouchCallback(Str callback) {
    return callback == "onTouchBtn" ? tapHandler([this] { start(); }) : TouchHandler{};
}

void ActivityCommonUI::setActivityTemplate(uint32_t activityId) {
    activity = qd::getTemplate<qd::ActivityTemplate>(activityId);
    refresh();
}

// Also back from a battle, whose experience may have opened a difficulty.
void ActivityCommonUI::refresh() {
    const int count = activity ? static_cast<int>(activity->stageList.size()) : 0;
    for (int i = 0; i < std::ssize(difficulties); ++i) {
        difficulties[i]->setVisible(i < count);
        if (i >= count) continue;
        difficulties[i]->setActiveTmplData(&activity->stageList[i]);
        difficulties[i]->setBtnSelect(false);
    }
    if (!activity) return;
    showPicture(picture, activity->competitionBGImage);
    freshData(difficultyOf(*activity));
}

void ActivityCommonUI::onEnter() {
    KLWidget::onEnter();
    if (activity) comments.show(static_cast<int>(activity->tmplId), qd::GameBarrageManager::activity);
}

const qd::StageTemplate* ActivityCommonUI::chosenStage() const {
    return chosen ? qd::getTemplate<qd::StageTemplate>(chosen->getButtonTag()) : nullptr;
}

int ActivityCommonUI::playsLeft() const {
    const qd::GameActivity* record = activity ? account().activities().createActivity(activity->tmplId) : nullptr;
    return record ? std::max(0, activity->count - record->getTimes()) : 0;
}

void ActivityCommonUI::freshData(int index) {
    if (chosen) chosen->setBtnSelect(false);
    if (activity) rememberDifficulty(*activity, index);
    chosen = difficulties[index];
    chosen->setBtnSelect(true);
    const qd::StageTemplate* stage = activity ? chosenStage() : nullptr;
    const bool ready = stage && chosen->isActive() && playsLeft() > 0;
    goButton->setTouchEnabled(ready);
    goButton->setColor(ready ? readyColour : offColour);
    goButton->setTitleText(playsLeft() > 0 ? getUIString("UI_FIGHT") : againTomorrow());
    if (!stage) return;
    name->setString(stage->name);
    description->setString(stage->description);
    costText->setString(std::to_string(stage->consumeResourceAmount));
    playsText->setString(std::to_string(playsLeft()));
    showDrops(*stage);
}

void ActivityCommonUI::showDrops(const qd::StageTemplate& stage) {
    if (layItemFrames(drops, {stage.dropItemTable.begin(), stage.dropItemTable.end()}, 0.9f) > 0) return;
    auto* gold = newWidget<ItemButtonUI>();
    gold->setMoney(qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold), 1);
    gold->setIsShowAmount(false);
    gold->setAnchorPoint({0, 0});
    drops->addChild(gold);
}

void ActivityCommonUI::start() {
    const qd::StageTemplate* stage = chosenStage();
    if (!stage || !activity) return;
    if (!hasEnergyOrOffersIt(stage->consumeResourceAmount)) return;
    raise(MsgName::showStageAvartarChooseUI,
          qd::BattleEntranceData{.logicName = entranceLogicName,
                                 .stageId = stage->tmplId,
                                 .actId = activity->tmplId,
                                 .actType = commonActivity,
                                 .recommendPower = chosen->getStage()->recommendFight,
                                 .formationType = qd::dailyFormation});
}

void ActivityCommonUI::guideGoClick(GuideEvent* step) {
    start();
    step->onComplete();
}
