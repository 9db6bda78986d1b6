#include "Classes/UI/MainScene/Adventure/adventure_pages.h"

#include <algorithm>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Adventure/events.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Stage/frame_rows.h"
#include "Classes/UI/MainScene/Stage/purchases.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "account/adventure/events.h"
#include "guide/GuideEvent.h"
#include "world/instance/BattleEntranceData.h"

namespace {

constexpr uint8_t bossType = 3;
constexpr int alertSkeleton = 109713;
constexpr float alertSeconds = 3;
constexpr int bossDropsARow = 3;

const qd::AccountAdventure& run() { return account().adventure(); }

const qd::AdventureDifficultyTemplate& rules() {
    static const qd::AdventureDifficultyTemplate none;
    const auto* found = qd::getTemplate<qd::AdventureDifficultyTemplate>(run().getCurrentDifficultyId());
    return found ? *found : none;
}

std::vector<unsigned> shownItems(int rewardId) {
    std::vector<unsigned> ids;
    if (const auto* reward = qd::getTemplate<qd::ActivityRewardTemplate>(rewardId))
        for (const auto& item : reward->showItemList) ids.push_back(item.itemId);
    return ids;
}

void offerToAbandon() {
    PromptUI::showWithEventNameAndTitle(getUIString("STR_ABANDON_TIP"), getUIString("OK"), getUIString("CANCEL"),
                                        "RequestCloseAdventure", "CancelRequestCloseAdventure");
}

// What both pages hear.
void listenToRun(auto& page) {
    page.on(qd::ev::CloseAdventureSuccess, [] {
        MainSceneUIManager::getInstance()->hideAll();
        raise(ev::EventExploreModelPage);
    });
    page.on(ev::CancelRequestCloseAdventure, [&page] { page.onGainFocus(); });
}

}  // namespace

// --- The stages ---

AdventureMonsterChoosePageUI::StageButton::StageButton(KLWidget* screen, int number)
    : button(screen, format("btnStage%d", {number})),
      name(button, "name"),
      stars{{button, "starBg1/star1"}, {button, "starBg2/star2"}, {button, "starBg3/star3"}},
      clearedMark(screen, format("starBg%d/star%d", {number, number})) {}

void AdventureMonsterChoosePageUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    for (StageButton& stage : stages) tap(stage.button, [this, &stage] { choose(stage); });
    tap(abandonButton, offerToAbandon);
    tap(goButton, [this] { onGoButtonClick(); });
    listenToRun(*this);
}

void AdventureMonsterChoosePageUI::onEnter() {
    KLWidget::onEnter();
    arrow->stopAllActions();
    arrow->runAction(repeatForever(sequence(scaleTo(0.32f, 0.85f), scaleTo(0.32f, 1))));
}

void AdventureMonsterChoosePageUI::refresh() {
    costText->setString(std::to_string(rules().monsterEnergy));
    badge.showFor(qd::DoubleRewardType::adventure);
    selectedStageId = recommendFight = 0;
    const auto& list = run().getAdventureMonsterList(run().getCurrentAdventureId());
    StageButton* first = nullptr;
    auto entry = list.begin();
    for (StageButton& stage : stages) {
        const bool exists = entry != list.end();
        stage.button->setVisible(exists);
        stage.clearedMark->setVisible(exists && entry->second);
        if (!exists) continue;
        const auto [stageId, isCleared] = *entry++;
        stage.stageId = stageId;
        const auto* record = qd::getTemplate<qd::StageTemplate>(stageId);
        stage.name->setString(record ? record->name : "");
        stage.button->setTouchEnabled(!isCleared);
        for (Node* star : stage.stars) star->setVisible(isCleared);
        if (first || isCleared) continue;
        first = &stage;
        const auto place = static_cast<size_t>(&stage - stages);
        if (place < rules().monsterStageList.size()) recommendFight = rules().monsterStageList[place].recommendFight;
    }
    recommendText->setString(std::to_string(recommendFight));
    if (first) choose(*first);
}

void AdventureMonsterChoosePageUI::choose(StageButton& stage) {
    arrow->setPosition(stage.button->getPosition());
    const auto& cleared = run().getAdventureMonsterList(run().getCurrentAdventureId());
    for (StageButton& other : stages) {
        const auto entry = cleared.find(other.stageId);
        other.button->setTouchEnabled(&other != &stage && entry != cleared.end() && !entry->second);
    }
    setStageId(stage.stageId);
}

void AdventureMonsterChoosePageUI::setStageId(uint32_t stageId) {
    selectedStageId = stageId;
    layItemFrames(drops, shownItems(rules().monsterRewardId));
    const auto* stage = qd::getTemplate<qd::StageTemplate>(stageId);
    if (!stage) return;
    name->setString(stage->name);
    nameShadow->setString(stage->name);
    layMonsterFrames(enemies, stage->enemyTable, rules().stageLevel);
    comments.show(static_cast<int>(stageId), qd::GameBarrageManager::adventure);
}

void AdventureMonsterChoosePageUI::onGoButtonClick() const {
    if (!hasEnergyOrOffersIt(rules().monsterEnergy)) return;
    raise(MsgName::showStageAvartarChooseUI, qd::BattleEntranceData{.logicName = "ActivityMonsterBattleEntranceLogic",
                                                                    .stageId = selectedStageId,
                                                                    .adventureId = run().getCurrentAdventureId(),
                                                                    .recommendPower = recommendFight,
                                                                    .formationType = qd::adventureFormation});
}

void AdventureMonsterChoosePageUI::guideGoButton(GuideEvent* step) {
    onGoButtonClick();
    step->onComplete();
}

// --- The boss ---

void AdventureBossPageUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    tap(returnButton, [] { MainSceneUIManager::getInstance()->hideAll(); });
    tap(abandonButton, offerToAbandon);
    tap(goButton, [this] { go(); });
    listenToRun(*this);
}

void AdventureBossPageUI::onEnter() {
    KLWidget::onEnter();
    showAlert();
    comments.show(static_cast<int>(run().getAdventureBossId(run().getCurrentAdventureId())),
                  qd::GameBarrageManager::adventure);
}

void AdventureBossPageUI::refresh() {
    badge.showFor(qd::DoubleRewardType::adventure);
    costText->setString(std::to_string(rules().bossEnergy));
    const int stageId = static_cast<int>(run().getAdventureBossId(run().getCurrentAdventureId()));
    const auto entry = std::ranges::find(rules().bossStageList, stageId, &qd::StageWeight::stageId);
    const bool isListed = entry != rules().bossStageList.end();
    recommendFight = isListed ? entry->recommendFight : 0;
    recommendText->setString(std::to_string(recommendFight));
    layItemFrames(drops, shownItems(isListed ? entry->bossRewardId : 0), 1, bossDropsARow);
    const auto* stage = qd::getTemplate<qd::StageTemplate>(stageId);
    if (!stage) return;
    name->setString(stage->name);
    nameShadow->setString(stage->name);
    description->setString(stage->description);
    showBoss(stage->enemyTable, rules().stageLevel);
}

void AdventureBossPageUI::showBoss(const std::vector<unsigned>& enemies, int level) {
    for (const unsigned monsterId : enemies) {
        const auto* monster = qd::getTemplate<qd::MonsterTemplate>(monsterId);
        if (!monster || monster->type != bossType) continue;
        if (Node* figure = showSkeleton(bossPlace, monster->animationResourceId, "stand"))
            figure->setScale(-monster->bossScale, monster->bossScale);
        bossLevel->setString(std::to_string(level));
        bossName->setString(monster->name);
        bossDescription->setString(monster->description);
        return;
    }
}

void AdventureBossPageUI::showAlert() {
    auto* holder = make<Node>();
    holder->setPosition(bossPlace->getX(), getContentSize().height / 2);
    holder->setScale(0.7f);  // beside what is written of the boss
    addChild(holder);
    showSkeleton(holder, alertSkeleton, "stand");
    holder->runAction(sequence(delay(alertSeconds), removeSelf()));
}

void AdventureBossPageUI::go() const {
    if (!hasEnergyOrOffersIt(rules().bossEnergy)) return;
    raise(MsgName::showStageAvartarChooseUI, qd::BattleEntranceData{.logicName = "ActivityBossBattleEntranceLogic",
                                                                    .adventureId = run().getCurrentAdventureId(),
                                                                    .recommendPower = recommendFight,
                                                                    .formationType = qd::adventureFormation});
}

// --- Done ---

void AdventureSuccessUI::initFields() {
    setResourcebarShowType(ResourcebarHidden);
    tap(panel, 1, [this] { close(); });
}

void AdventureSuccessUI::onEnter() {
    KLWidget::onEnter();
    showSkeleton(light, feastLight, "stand");
}
