#include "Classes/UI/MainScene/Adventure/AdventurePageUI.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Adventure/events.h"
#include "Classes/UI/MainScene/Item/reward_slots.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "account/adventure/events.h"
#include "guide/GuideEvent.h"

namespace {

constexpr int panelsAPage = 3;
constexpr float pageInset = 35;
constexpr int zDot = 50, zCurrentDot = 100;

}  // namespace

// --- An adventure ---

void AdventurePanelItemUI::initFields() {
    initContentSize();
    background->setTouchEnabled(true);
    background->setClickListener([this](Widget*) { onPanelTouch(); });
}

void AdventurePanelItemUI::setData(const qd::AdventureTemplate* shown) {
    adventure = shown;
    if (!adventure) return;
    level->setString(std::to_string(adventure->avatarLevel));
    name->setString(adventure->name);
    showPicture(picture, adventure->icon);
    const bool isOpen = account().getLevel() >= adventure->level;
    lock->setVisible(!isOpen);
    setGrey(this, !isOpen);
}

void AdventurePanelItemUI::onPanelTouch() {
    if (!adventure) return;
    if (lock->isVisible())
        return SystemMessageUI::showText(format(getUIString("STR_ADVENTURE_LEVEL_LIMIT"), {adventure->level}));
    if (callback) callback(this);
}

// --- The map ---

void AdventurePageUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    dotPlace->setVisible(false);
    currentDot->setLocalZOrder(zCurrentDot);
    pages->onPageTurned = [this](PageView*) { showPage(); };
    tap(leftButton, [this] { pages->scrollToPage(std::max(0, pages->getCurrentPage() - 1)); });
    tap(rightButton, [this] { pages->scrollToPage(std::min(pages->getPageCount() - 1, pages->getCurrentPage() + 1)); });
    for (const auto& [id, adventure] : *qd::TemplateManager<qd::AdventureTemplate>::getInstance())
        adventures.push_back(adventure.get());
    std::ranges::sort(adventures, {},
                      [](const auto* adventure) { return std::tuple(adventure->level, adventure->tmplId); });
    on(qd::ev::AdventureCountTold, [this] { showCount(); });
}

void AdventurePageUI::showCount() {
    const int most = qd::ServerConfigTemplate::getInstance()->adventureCount;
    const int begun = static_cast<int>(account().adventure().getCountType(qd::AccountAdventure::openings));
    countText->setString(std::to_string(std::max(0, most - begun)) + "/" + std::to_string(most));
}

void AdventurePageUI::refresh() {
    showCount();
    badge.showFor(qd::DoubleRewardType::adventure);
    pages->removeAllPages();
    panels.clear();
    for (int first = 0; first < std::ssize(adventures); first += panelsAPage) addPage(first);
    addDots(pages->getPageCount());
    showPage();
}

void AdventurePageUI::addPage(int first) {
    auto* page = make<Panel>();
    page->setContentSize(pages->getContentSize());
    auto* row = newWidget<AdventurePageViewItemUI>();
    row->setPosition(pageInset, 0);
    page->addChild(row);
    for (int i = 0; i < panelsAPage; ++i) {
        AdventurePanelItemUI* panel = row->panels[i];
        panel->setVisible(first + i < std::ssize(adventures));
        if (!panel->isVisible()) continue;
        panel->setTag(first + i);
        panel->setCallBack([this](AdventurePanelItemUI* chosen) { onCellClick(chosen); });
        panel->setData(adventures[first + i]);
        panels.push_back(panel);
    }
    pages->insertPage(page);
}

// In a row around the middle one.
void AdventurePageUI::addDots(int count) {
    for (Node* dot : dots) dot->removeFromParent();
    dots.clear();
    if (count < 2) return;
    const float step = dotPlace->getContentSize().width;
    for (int i = 0; i < count; ++i) {
        Node* dot = SpriteFactory::getInstance()->createImageView("ui/stage/yuandian-1.png");
        dot->setPosition(dotPlace->getX() + (i - (count - 1) / 2.0f) * step, dotPlace->getY());
        addChild(dot, zDot);
        dots.push_back(dot);
    }
}

void AdventurePageUI::showPage() {
    const int current = pages->getCurrentPage();
    leftButton->setVisible(current > 0);
    rightButton->setVisible(current + 1 < pages->getPageCount());
    currentDot->setVisible(!dots.empty());
    if (current < std::ssize(dots)) currentDot->setPosition(dots[current]->getPosition());
}

void AdventurePageUI::onCellClick(AdventurePanelItemUI* panel) {
    raise(MsgName::enterAdventureDifficultyPageUI, uint32_t(adventures[panel->getTag()]->tmplId));
}

AdventurePanelItemUI* AdventurePageUI::getAdventurePanelItem(int index) const {
    return index >= 0 && index < std::ssize(panels) ? panels[index] : nullptr;
}

void AdventurePageUI::guideAdventurePanelItem(AdventurePanelItemUI* panel, GuideEvent* step) {
    if (panel) onCellClick(panel);
    step->onComplete();
}

// --- Its difficulties ---

void AdventureDifficultyPageUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    tap(goButton, [this] { go(); });
    for (int i = 0; i < std::ssize(buttons); ++i) {
        marks[i]->setVisible(false);
        tap(buttons[i], [this, i] { setSelectedDifficulty(i); });
    }
}

void AdventureDifficultyPageUI::refreashData(const qd::AdventureTemplate* shown) {
    adventure = shown;
    if (!adventure) return;
    for (int i = 0; i < std::ssize(buttons); ++i) {
        const bool exists = i < std::ssize(adventure->difficultyList);
        const auto* difficulty =
            exists ? qd::getTemplate<qd::AdventureDifficultyTemplate>(adventure->difficultyList[i]) : nullptr;
        buttons[i]->setVisible(exists);
        names[i]->setString(difficulty ? difficulty->name : "");
        if (difficulty) setGrey(buttons[i], account().getLevel() < difficulty->level);
    }
    setSelectedDifficulty(0);
    panel->setData(adventure);
}

// What all its fights bring together: who goes farther finds other things, and more.
void AdventureDifficultyPageUI::showFinds(const qd::AdventureDifficultyTemplate& difficulty) {
    constexpr int stagesBeforeBoss = qd::AccountAdventure::stagesBeforeBoss;
    std::map<uint32_t, int> finds;
    int gold = 0;
    const auto add = [&](int rewardId, int fights) {
        for (const RewardPiece& piece : piecesOfReward(rewardId))
            (piece.isMoney ? gold : finds[piece.tmplId]) += fights * piece.amount;
    };
    add(int(difficulty.monsterRewardId), stagesBeforeBoss);
    if (!difficulty.bossStageList.empty()) add(difficulty.bossStageList.front().bossRewardId, 1);
    gains->setString(format(getUIString("UI_ADVENTURE_GAINS"),
                            {gold, int(stagesBeforeBoss * difficulty.monsterExp + difficulty.bossExp)}));

    drops->removeAllChildren();
    for (float x = 0; const auto& [itemId, count] : finds) {
        const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
        if (!item) continue;
        FrameWidget* frame = FrameWidget::createItemFrame(itemId);
        frame->setAnchorPoint({0, 0});
        frame->setScale(0.9f);
        frame->setPosition(x, 0);
        frame->setTips(TipsUI::create(frame, FrameWidget::item, item));
        frame->setLabel(std::to_string(count));
        const auto listed = std::ranges::find(adventure->dropTableList, itemId, &qd::AdventureDrop::tmplId);
        if (listed != adventure->dropTableList.end() && listed->isSpecial) frame->setMarkType(1);
        drops->addChild(frame);
        x += frame->getContentSize().width * frame->getScaleX();
    }
}

void AdventureDifficultyPageUI::setSelectedDifficulty(int index) {
    if (!adventure || index >= std::ssize(adventure->difficultyList)) return;
    marks[selected]->setVisible(false);
    buttons[selected]->setTouchEnabled(true);
    selected = index;
    marks[selected]->setVisible(true);
    buttons[selected]->setTouchEnabled(false);
    const auto* difficulty = qd::getTemplate<qd::AdventureDifficultyTemplate>(adventure->difficultyList[selected]);
    if (!difficulty || difficulty->monsterStageList.empty()) return;
    FunctionOpenPanelUI::coverBelow(difficulty->level, account().getLevel(), goButton);
    showFinds(*difficulty);
    power->setString(std::to_string(difficulty->monsterStageList.front().recommendFight));
    cost->setString(
        format(getUIString("UI_ADVENTURE_COST"), {int(difficulty->monsterEnergy), int(difficulty->bossEnergy)}));
}

void AdventureDifficultyPageUI::go() {
    if (!adventure || selected >= std::ssize(adventure->difficultyList)) return;
    const auto* difficulty = qd::getTemplate<qd::AdventureDifficultyTemplate>(adventure->difficultyList[selected]);
    if (difficulty && account().getLevel() < difficulty->level)
        return SystemMessageUI::showText(format(getUIString("STR_ADVENTURE_LEVEL_LIMIT"), {difficulty->level}));
    net().openAdventure(adventure->tmplId, adventure->difficultyList[selected]);
    close();
}

void AdventureDifficultyPageUI::guideGoButton(GuideEvent*) { go(); }
