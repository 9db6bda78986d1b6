#include "Classes/UI/MainScene/Tower/ClimbMainUI.h"

#include <cmath>

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/MainScene/Ranking/RankMainUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Tower/ClimbRuleUI.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/tower/AccountTower.h"
#include "guide/GuideEvent.h"
#include "net/NetHandler.h"
#include "proto/ranking_messages.h"
#include "world/GameWorld.h"

namespace {

constexpr qd::Ev<qd::None> startBattle{"startBattle"};
constexpr float towerPressedScale = 0.8f;
constexpr float floorHeight = 116;

qd::GameClimbTower* climbTower() { return account().tower().getClimbTower(); }

std::string pictureOfFloor(const qd::GameClimbTower& tower, int index, bool box) {
    const qd::ClimbState& state = tower.getState();
    const bool passed = index < state.curLevel || state.curLevel == qd::GameClimbTower::noFloorLeft;
    const bool won = index == state.curLevel && state.isCross;
    const bool boss = tower.getStage(index)->isBoss;
    if (!box) return format("ui/climb/icon-%s-%d.png", {boss ? "BOSS" : "jingYing", passed || won ? 2 : 1});
    const char* size = index == tower.getLayerCount() - 1 ? "guandi" : boss ? "da" : "xiao";
    return format("ui/common/Baoxiang-%s-%d.png", {size, passed ? 3 : won ? 2 : 1});
}

}  // namespace

// --- A door or a box ---

void ClimbStageItem::initFields() {
    power = make<NumericLabel>(Align::left, &digits::recommendFightFont, "", -1);
    powerPlace->addChild(power);
    advice->setVisible(false);
    powerPlace->setVisible(false);
    button->setSwallowTouches(false);
    button->setTouchListener([this](Widget*, TouchType type) {
        if (type == TouchType::moved) return;
        const float scale = type == TouchType::began ? towerPressedScale : 1;
        button->setScale(std::copysign(scale, button->getScaleX()), scale);  // a mirrored box stays so
        if (type == TouchType::ended) box ? net().climbReceiveReward() : raise(startBattle);
    });
}

void ClimbStageItem::setData(int layer, bool isBox) {
    const qd::GameClimbTower* tower = climbTower();
    const int index = layer - 1;
    if (!tower || !tower->getStage(index)) return;
    const bool current = index == tower->getState().curLevel;
    box = isBox;
    advice->setVisible(current && !box);
    powerPlace->setVisible(current && !box);
    power->setString(std::to_string(tower->getStage(index)->recommendFight));
    name->setVisible(!box);
    namePlate->setVisible(!box);
    name->setString(format(getUIString("STR_CLIMB_LAYER"), {layer}));
    SpriteFactory::getInstance()->loadTexture(button, pictureOfFloor(*tower, index, box));
    button->setScale(box && index % 2 == 0 ? -1 : 1, 1);
    showMarker(current && box == (tower->getState().isCross != 0));
}

void ClimbStageItem::showMarker(bool isNext) {
    marker->stopAllActions();
    marker->setVisible(isNext);
    marker->setScale(0.6f);
    if (isNext) marker->runAction(repeatForever(sequence(scaleTo(0.5f, 0.7f), scaleTo(0.5f, 0.5f))));
    hand->setVisible(isNext);
    button->setTouchEnabled(isNext);
}

void ClimbLayerItem::setData(int layer, bool hideAll) {
    for (const int i : {0, 1}) {
        items[i]->setVisible(!hideAll);
        if (!hideAll) items[i]->setData(layer, i == 1);
    }
}

// --- The screen ---

void ClimbMainUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    fitWindow();
    floors.fill = [this](ClimbRowUI& row, int layer) { fillRow(row, layer); };
    tap(battleButton, towerPressedScale, [this] { goOn(); });
    tap(resetButton, towerPressedScale, [this] { offerReset(); });
    tap(closeButton, towerPressedScale, [this] { close(); });
    tap(shopButton, towerPressedScale, [] {
        if (const auto* tower = climbTower()) net().getTraderInfo(tower->getTemplate()->climbTraderId);
    });
    tap(rankButton, towerPressedScale, [] {
        openScreen<RankMainUI>([](RankMainUI& rankings) {
            rankings.setData(qd::MessageClimbRank::op);
            rankings.show();
        });
    });
    tap(ruleButton, towerPressedScale, [] {
        if (climbTower()) ClimbRuleUI::open(climbTower()->getTemplate()->description);
    });
    const auto& closed = qd::GameWorld::getInstance()->functionLimits;
    rankButton->setVisible(std::ranges::count(closed, "EventRankingListEntrancePage") == 0);

    on(qd::ev::getClimbInfo, [this] {
        refresh();
        account().tower().leaveBattle();
    });
    on(startBattle, [this] { onStartBattle(); });
    on(qd::ev::climbReceiveReward, [this](qd::MessageClimbReceiveReward& box) { showBox(box); });
}

void ClimbMainUI::fitWindow() {
    const float height = Director::get().getVisibleSize().height / 2;
    floors.view()->setViewSize({floors.view()->getViewSize().width, height});
    floors.view()->setBounce(false);
    mask->setY(height);
    closeButton->setY(height * 0.9435f);
}

// The floors stand between two bare ones.
void ClimbMainUI::refresh() {
    const qd::GameClimbTower* tower = climbTower();
    if (!tower) return;
    std::vector<int> layers;
    for (int layer = tower->getLayerCount() + 1; layer >= 0; --layer) layers.push_back(layer);
    floors.show(layers);
    showCurStage();
    score->setString(std::to_string(tower->getState().curScore));
    bestScore->setString(std::to_string(tower->getState().maxScore));
    rank->setString(tower->getRank() > 0 ? std::to_string(tower->getRank()) : "–");
    const int patrons = qd::AccountTower::getResetClimbTowerCountOpenLevel();
    resetHint->setString(format(getUIString("STR_CLIMB_RESET_DESC"), {tower->getTemplate()->resetEveryDayTime}));
    patronsHint->setVisible(account().getVipLevel() < patrons);
    patronsHint->setString(format(getUIString("UI_TOWER_RESET_PATRONS"), {patrons}));
    const bool isDone = tower->getState().curLevel == qd::GameClimbTower::noFloorLeft;
    battleCaption->setString(getUIString(isDone                      ? "UI_TOWER_DONE"
                                         : tower->getState().isCross ? "STR_CLIMB_RECEIVE_REWARD"
                                                                     : "STR_CLIMB_START_BATTLE"));
    battleButton->setEnabled(!isDone);
}

void ClimbMainUI::fillRow(ClimbRowUI& row, int layer) const {
    const int fromTop = floors.getCount() - 1 - layer;
    for (const int kind : {0, 1}) row.kinds[kind]->setVisible(kind == fromTop % 2);
    row.kinds[fromTop % 2]->setData(layer, fromTop == 0 || layer == 0);
    if (Node* cell = row.getParent()) cell->setLocalZOrder(-fromTop);
}

void ClimbMainUI::showCurStage() {
    TableView* table = floors.view();
    const float lowest = std::min(0.0f, table->getViewSize().height - floorHeight * floors.getCount());
    const int floor = climbTower()->getState().curLevel;
    const float y = floor == qd::GameClimbTower::noFloorLeft ? lowest : std::clamp(-floorHeight * floor, lowest, 0.0f);
    table->setContentOffset({table->getContentOffset().x, y}, true);
}

void ClimbMainUI::goOn() {
    const qd::GameClimbTower* tower = climbTower();
    if (!tower || tower->getState().curLevel == qd::GameClimbTower::noFloorLeft) return;
    tower->getState().isCross ? net().climbReceiveReward() : raise(startBattle);
}

void ClimbMainUI::guideChanlenceClick(GuideEvent* step) {
    goOn();
    step->onComplete();
}

void ClimbMainUI::onStartBattle() {
    qd::GameClimbTower* tower = climbTower();
    const qd::ClimbStage* floor = tower ? tower->getStage(tower->getState().curLevel) : nullptr;
    if (!floor) return;
    if (tower->checkCrossDay()) return net().getClimbInfo();
    tower->inBattle = true;
    raise(MsgName::showStageAvartarChooseUI, qd::BattleEntranceData{.logicName = "ClimbBattleEntranceLogic",
                                                                    .recommendPower = floor->recommendFight,
                                                                    .formationType = qd::towerFormation});
}

void ClimbMainUI::offerReset() const {
    if (!isPatronOrHearsOfIt(qd::AccountTower::getResetClimbTowerCountOpenLevel())) return;
    const qd::VipTemplate* vip = account().getVipTemplate();
    if (!vip || !climbTower() || climbTower()->getState().resetCount >= vip->resetClimbTowerCount - 1) {
        return SystemMessageUI::showText(getUIString("STR_CLIMB_RESET_LIMIT"));
    }
    if (climbTower()->isUntouched()) return SystemMessageUI::showText(getUIString("STR_CLIMB_RESET_NEEDLESS"));
    if (climbTower()->getState().isCross) return SystemMessageUI::showText(getUIString("UI_TOWER_CHEST_FIRST"));
    PromptUI::showWithCallback(getUIString("STR_CLIMB_RESET_CONFIRM"), [] { net().resetClimb(); });
}

void ClimbMainUI::showBox(const qd::MessageClimbReceiveReward& box) {
    GetRewardData rewards{getUIString("STR_CLIMB_GET_REWARD")};
    for (const qd::ItemTmp& item : box.items) rewards.itemRewards.emplace_back(item.itemId, item.stack);
    rewards.moneyRewards.assign(box.finances.begin(), box.finances.end());
    std::ranges::sort(rewards.moneyRewards);
    auto* popup = newWidget<GetRewardUI>();
    popup->setData(rewards);
    popup->easeShow();
    refresh();
}
