#include "Classes/UI/MainScene/Stage/StageMessageUI.h"

#include <algorithm>

#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/drop_packs.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/MainScene/Stage/SweepSuccessUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Stage/frame_rows.h"
#include "Classes/UI/MainScene/Stage/purchases.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/CutSceneManager.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/schedules/AccountSchedules.h"
#include "account/trials/AccountTrials.h"
#include "guide/GuideEvent.h"
#include "net/NetHandler.h"
#include "proto/stage_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/BattleEntranceData.h"
#include "world/instance/scene_messages.h"

namespace {

constexpr int unlimited = -1;
constexpr int allStars = 3;
constexpr size_t mostDrops = 6;
constexpr uint32_t sweepOnce = 1;
constexpr uint32_t sweepAgainAndAgain = 2;
constexpr int cutSceneTouchPriority = -129;

}  // namespace

void StageMessageUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    sweepOneButton->setTouchListener(tapUnlessBusy([this] { sweep(battlesLeft() == 0 ? 0 : 1, sweepOnce); }));
    sweepMoreButton->setTouchListener(tapUnlessBusy([this] { sweepMore(); }));

    refreshOn(qd::ev::costStageCountOver, qd::ev::getElement, qd::ev::BattleFormationChanged);
    on(qd::ev::StopCutScene, [this] { onCutSceneStop(); });
    on(qd::ev::sweepStageOverEvent, [this](qd::MessageSweepStage& patrols) {
        openScreen<SweepSuccessUI>([told = qd::Ref<qd::MessageSweepStage>(&patrols)](SweepSuccessUI& report) {
            report.setData(*told);
            report.show();
        });
        refresh();
    });
}

Widget::TouchHandler StageMessageUI::onLocateTouchCallback(Str name) {
    if (name == "onBtnBattle") return tapUnlessBusy([this] { fight(); });
    if (name == "onBtnAdd") return tapUnlessBusy([this] { offerBattles(true); });
    return {};
}

Widget::TouchHandler StageMessageUI::tapUnlessBusy(Fn<> act) {
    return tapHandler([this, act] {
        if (stage && !cutScene) act();
    });
}

void StageMessageUI::setChapterAndStage(int chapter, int stageId, bool isElite) {
    chapterId = chapter;
    elite = isElite;
    stage = qd::getTemplate<qd::StageTemplate>(stageId);
    if (!stage) logError("no stage %d to show the notice of", stageId);
}

void StageMessageUI::setElementStage(const ElementStageData& chosen) {
    setChapterAndStage(0, chosen.stageId, false);
    trial = chosen;
}

void StageMessageUI::onEnter() {
    KLWidget::onEnter();
    dropIn(enemySheet, 12, 0.2f);
    dropIn(starSheet, 12, 0.2f, 0.05f);
    if (trial) {
        doubleReward.hide();
    } else {
        doubleReward.showFor(elite ? qd::DoubleRewardType::eliteStage : qd::DoubleRewardType::ordinaryStage);
    }
    if (!stage->isLamp()) comments.show(static_cast<int>(stage->tmplId), qd::GameBarrageManager::storyStage);
    scheduleUpdate();
}

void StageMessageUI::onExit() {
    if (cutScene) CutSceneManager::getInstance()->setCutScene(nullptr);
    unscheduleUpdate();
    KLWidget::onExit();
}

// --- What it knows ---

qd::GameStage* StageMessageUI::record() const { return account().getGameStageByTmplId(stage->tmplId); }

int StageMessageUI::battlesLeft() const {
    if (trial) return account().trials().getElementInstance().getInstanceCount(trial->stageGroupId);
    return record() ? record()->getCurCanBattleCount() : 0;
}

int StageMessageUI::starsWon() const { return trial ? trial->star : record() ? record()->star : 0; }

// One star can only be for winning; what two are for may be unknown.
std::optional<uint32_t> StageMessageUI::starMarks() const {
    if (starsWon() < 2) return starsWon();
    const uint32_t noted = trial ? trial->starMarks : record() ? record()->starMarks : 0;
    return noted ? std::optional(noted) : std::nullopt;
}

std::vector<unsigned> StageMessageUI::dropIds() const {
    if (!trial) return {stage->dropItemTable.begin(), stage->dropItemTable.end()};
    std::vector<unsigned> ids;
    if (const auto* prize = qd::getTemplate<qd::ActivityRewardTemplate>(trial->rewardId)) {
        for (const auto& item : prize->showItemList) ids.push_back(item.itemId);
    }
    return ids;
}

uint32_t StageMessageUI::recommendPower() const {
    if (trial) return trial->recommendFight;
    const auto* chapter = qd::getTemplate<qd::StageChapterTemplate>(chapterId);
    if (!chapter) return 0;
    const auto& listed = elite ? chapter->eliteStageChapter : chapter->stageChapter;
    const auto entry = std::ranges::find(listed, static_cast<int>(stage->tmplId), &qd::StageInfo::stageTmplId);
    return entry == listed.end() ? 0 : entry->recommendFight;
}

int StageMessageUI::sweepItemCount() const {
    const auto* pass = qd::getTemplate<qd::GoodsTemplate>(qd::ServerConfigTemplate::getInstance()->costPassStagGoodsId);
    return pass ? account().getItemStack(pass->itemId) : 0;
}

// --- Showing ---

void StageMessageUI::refresh() {
    if (!stage) return;
    nameText->setString(trial ? stage->name + " (" + trial->name + ")" : stage->name);
    costText->setString(std::to_string(stage->consumeResourceAmount));
    showPower();
    if (!stage->description.empty()) taskText->setString(stage->description);
    showStarsAndConditions();
    showBattleCount();
    showEnemies();
    showShelf();
    showSweeps();
}

bool StageMessageUI::isDangerous() const { return std::cmp_less(ownPower(), recommendPower()); }

// Of whoever sails there: where nobody has been chosen yet, it's the story's hero.
int StageMessageUI::ownPower() const {
    const auto heroOf = [](uint32_t mode) { return account().getBattleFormation(mode).avatarId; };
    const qd::Id chosen = trial ? heroOf(trial->formationKind) : 0;
    const qd::GameAvatar* hero = account().getGameAvatar(chosen ? chosen : heroOf(qd::storyFormation));
    return hero ? hero->getPower() : 0;
}

void StageMessageUI::showPower() {
    recommendText->setString(std::to_string(recommendPower()));
    ownPowerText->setString(std::to_string(ownPower()));
    const Color4 red{220, 0, 0, 255}, green{25, 141, 39, 255};  // as on the sail
    ownPowerText->setTextColor(isDangerous() ? red : green);
}

// With all stars won, the patrols take the place of the conditions.
void StageMessageUI::showStarsAndConditions() {
    const int won = starsWon();
    const bool canPatrol = !trial || trial->canSweep;
    const bool isOnceOnly = !trial && stage->isLamp();  // nobody patrols a lamp that is lit
    for (int i = 0; i < allStars; ++i) {
        stars[i]->setVisible(i < won);
        conditions[i]->setVisible(i == 0 && won < allStars);
    }
    for (const qd::StarEvaluationTemplate& condition : stage->starEvaluations) {
        if (condition.index < 0 || condition.index >= allStars) continue;
        conditions[condition.index]->setString(condition.evaluatName);
        conditions[condition.index]->setVisible(won < allStars);
    }
    const auto marks = starMarks();
    for (int i = 0; i < allStars; ++i) {
        const bool isMarked = conditions[i]->isVisible() && marks;
        const bool isMet = marks.value_or(0) >> i & 1;
        metMarks[i]->setVisible(isMarked && isMet);
        missedMarks[i]->setVisible(isMarked && !isMet);
    }
    patrolHint->setVisible(won < allStars && canPatrol);
    patrolHint->setString(getUIString(isOnceOnly ? "UI_LAMP_TERMS" : "UI_PATROL_TERMS"));
    sweepBlock->setVisible(won >= allStars && canPatrol);
}

void StageMessageUI::showBattleCount() {
    const bool limited = stage->count > 0;
    const bool usedUp = limited && battlesLeft() == 0;
    countLabel->setVisible(limited);
    countText->setVisible(limited);
    countText->setString((usedUp ? "" : std::to_string(battlesLeft())) + "/" + std::to_string(stage->count));
    noneLeftText->setVisible(usedUp);
    noneLeftText->setX(countText->getBoundingBox().x);
    addButton->setVisible(usedUp && !stage->isLamp());
}

void StageMessageUI::showEnemies() {
    layMonsterFrames(enemies, stage->enemyTable, trial ? trial->stageLevel : stage->stageLevel);
}

// Salvage, and beside it what the first win brings, all of one size. Many shrink.
void StageMessageUI::showShelf() {
    constexpr float room = 434, between = 14, widest = 0.9f, margin = 0.14f;
    drops->removeAllChildren();
    std::vector<FrameWidget*> frames;
    const auto put = [&](unsigned itemId, int count) {
        const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
        if (!item) return;
        FrameWidget* frame = FrameWidget::createItemFrame(itemId);
        if (count > 1) frame->setLabel(std::to_string(count));
        frame->setAnchorPoint({0, 0});
        frame->setTips(TipsUI::create(frame, FrameWidget::item, item));
        drops->addChild(frame);
        frames.push_back(frame);
    };
    for (const unsigned itemId : dropIds())
        if (frames.size() < mostDrops) put(itemId, 1);
    const size_t salvaged = frames.size();
    const auto fewest = [](int from, int) { return from; };
    if (!trial && !account().isStageFinished(stage->tmplId)) qd::openPack(stage->firstRewardTmplId, fewest, put);
    firstWinSign->setVisible(frames.size() > salvaged);
    if (frames.empty()) return;

    const float width = frames.front()->getContentSize().width, place = (room - between) / float(frames.size());
    const float scale = std::min(widest, place / (width * (1 - margin)));
    const float step = std::min(place, width * scale);
    const auto placeOf = [&](size_t i) { return float(i) * step + (i < salvaged ? 0 : between); };
    for (size_t i = 0; i < frames.size(); ++i) {
        frames[i]->setScale(scale);
        frames[i]->setPosition(placeOf(i), 0);
    }
    const float middle = (placeOf(salvaged) + placeOf(frames.size())) / 2;
    firstWinSign->setX(drops->getX() + middle * drops->getScaleX());
}

void StageMessageUI::showSweeps() {
    sweepItemText->setString(std::to_string(sweepItemCount()));
    const int left = battlesLeft();
    showReady(sweepOneButton, left != 0);
    setSweepMoreCount(left == unlimited ? qd::ServerConfigTemplate::getInstance()->maxPassStageCount : left);
    FunctionOpenPanelUI::coverBelow(qd::GameAccount::getContinuousSweepOpenLevel(), account().getVipLevel(),
                                    sweepMoreButton, "UI_CLOSED_UNTIL_VIP");
}

void StageMessageUI::setSweepMoreCount(int count) {
    sweepMoreCount = count;
    sweepMoreButton->setVisible(count > 1);  // its neighbour does the rest
    sweepMoreCaption->setString(count == 0 ? getUIString("STR_STAGE_SWEEP_NO")
                                           : format(getUIString("STR_STAGE_SWEEP_COUNT"), {count}));
}

// --- Fighting ---

void StageMessageUI::fight() {
    if (!hasEnergyOrOffersIt(stage->consumeResourceAmount)) return;
    if (battlesLeft() == 0 && trial) return SystemMessageUI::showText(getUIString("STR_ADVENTRUE_TIME_LIMIT"));
    if (battlesLeft() == 0) return offerBattles(false);
    if (!onCutSceneStart()) onshowStageAvartarChooseUI();
}

void StageMessageUI::offerBattles(bool offerVip) const {
    StageCountOffer offer{stage->tmplId, offerVip};
    raise(ev::enterBuyStageCountPage, &offer);
}

void StageMessageUI::onshowStageAvartarChooseUI() {
    qd::BattleEntranceData battle{
        .logicName = "OrdinaryBattleEntranceLogic", .stageId = stage->tmplId, .recommendPower = recommendPower()};
    if (trial) {
        battle.logicName = "ElementBattleEntranceLogic";
        battle.stageGroupId = trial->stageGroupId;
        battle.stageIndex = trial->index;
        battle.formationType = trial->formationKind;
    }
    raise(MsgName::showStageAvartarChooseUI, &battle);
}

bool StageMessageUI::onCutSceneStart() {
    if (cutScenePlayed || account().isStageFinished(stage->tmplId)) return false;
    const auto* script = qd::getTemplate<qd::CutSceneTemplate>(stage->stageBeginCutScene);
    qd::CutSceneMsg scene;
    if (!script || !qd::createCutSceneMsg(*script, scene)) return false;
    cutScenePlayed = true;
    uiManager->hideResourcebar();  // it would cover who speaks

    dimSprite = ColorLayer::create({0, 0, 0, 150});
    coverWindow(dimSprite);
    addChild(dimSprite, 11);

    cutScene = CutScene::create(scene.steps, scene.durationMs, true, cutSceneTouchPriority);
    coverWindow(cutScene);
    cutScene->setScale(0.5f);
    cutScene->setControlState(scene.isControl);
    addChild(cutScene, 10001);
    CutSceneManager::getInstance()->setCutScene(cutScene);
    return true;
}

void StageMessageUI::update(float dt) {
    if (const Ref<CutScene> playing = cutScene) playing->update(dt);
}

void StageMessageUI::onCutSceneStop() {
    const Ref<CutScene> played = std::exchange(cutScene, nullptr);
    if (!played) return;
    log("stop cutscene");
    played->destroy();
    played->removeFromParent();
    std::exchange(dimSprite, nullptr)->removeFromParent();
    CutSceneManager::getInstance()->setCutScene(nullptr);
    uiManager->displayUpResourcebar();
    onshowStageAvartarChooseUI();
}

void StageMessageUI::guideNormalButton(GuideEvent* step) {
    if (stage && !cutScene) fight();
    step->onComplete();
}

// --- Patrolling ---

void StageMessageUI::sweep(int count, uint32_t type) {
    if (!hasEnergyOrOffersIt(int64_t{type == sweepOnce ? 1 : count} * stage->consumeResourceAmount)) return;
    if (count == 0) return raise(ev::sweepCountNoEnoughEvent);
    const SweepOffer patrol{.stageId = stage->tmplId,
                            .stageGroupId = trial ? trial->stageGroupId : 0,
                            .index = trial ? trial->index : 0,
                            .count = static_cast<uint32_t>(count),
                            .type = type};
    sweepItemCount() >= count ? sendPatrol(patrol, false) : raise(ev::sweepItemCountNoEnoughEvent, SweepOffer(patrol));
}

void StageMessageUI::sweepMore() {
    if (isPatronOrHearsOfIt(qd::GameAccount::getContinuousSweepOpenLevel())) sweep(sweepMoreCount, sweepAgainAndAgain);
}
