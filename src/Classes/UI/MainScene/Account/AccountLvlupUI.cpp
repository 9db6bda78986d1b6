#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "rules/modes/battle_course.h"
#include "world/strategies.h"

namespace {

constexpr float rowHeight = 32.5f;
constexpr float sheetMargin = 28;  // below the last row
constexpr int lightSkeleton = 109716;

const qd::AccountLevelInfoTemplate* rulesOfLevel(const qd::GameAccount& account, int level) {
    const auto& levels = account.getTemplate()->accountLevelInfoTable;
    if (const auto found = levels.find(level); found != levels.end()) return &found->second;
    logError("the account's table has no level %d", level);
    return nullptr;
}

}  // namespace

void AccountLvlupUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    firstRow = vigourLimit.row->getPosition();
    level = addNumber(levelHolder, digits::accountLvlup);
    tap(backdrop, 1, [this] { finish(); });
}

void AccountLvlupUI::onEnter() {
    KLWidget::onEnter();
    backdrop->setEnabled(true);
}

void AccountLvlupUI::refreashData(uint32_t energyBefore, uint32_t energyAfter, uint16_t levelBefore) {
    level->setString(std::to_string(account().getLevel()));

    // Without the rules of both levels only the energy can be told.
    const auto* was = rulesOfLevel(account(), levelBefore);
    const auto* is = rulesOfLevel(account(), account().getLevel());
    const qd::AccountLevelInfoTemplate unknown;
    if (!was || !is) was = is = &unknown;
    const int firstChipBag = account().getTemplate()->warehouseInitCapacity;

    rowsShown = 0;
    const bool isVigourKnown = account().isOpenByFunctionName(qd::FunctionName::competition);
    showGrowth(vigourLimit, was->vigourLimit, isVigourKnown ? is->vigourLimit : was->vigourLimit);
    showGrowth(energy, energyBefore, energyAfter);
    showGrowth(energyLimit, was->energyLimit, is->energyLimit);
    showGrowth(avatarLimit, was->playerLevelLimit, is->playerLevelLimit);
    showGrowth(partnerLimit, was->partnerLevelLimit, is->partnerLevelLimit);
    const auto* knownChipBag = account().isOpenByFunctionName(qd::FunctionName::chip) ? is : was;
    showGrowth(chipBag, firstChipBag + was->warehouseCapacity, firstChipBag + knownChipBag->warehouseCapacity);
    feature->setString(is->openFunctionDesc);
    showRow(featureRow, !is->openFunctionDesc.empty());
    fitSheet();
    celebrate();
}

// Both are from before the battle's cost was booked.
void AccountLvlupUI::refreashData(const qd::StageEndMsg& end) {
    stageEnd = end;
    const qd::GameStage* stage = qd::foughtStage();
    const bool costsEnergy = stage && std::cmp_equal(stage->getTemplate()->consumeResourceType,
                                                     qd::getMoneyTmplIdByTypeName(qd::FinanceName::energy));
    const int cost = costsEnergy ? qd::kindOfBattle().costOf(*stage, end.won) : 0;
    stageEnd->accountEnergy = std::max(0, end.accountEnergy - cost);
    refreashData(stageEnd->accountEnergy, std::max(0, end.energyAfter - cost), end.accountLevel);
}

void AccountLvlupUI::showGrowth(Growth& growth, int64_t before, int64_t after) {
    growth.before->setString(std::to_string(before));
    growth.after->setString(std::to_string(after));
    showRow(growth.row, before != after);
}

void AccountLvlupUI::showRow(Node* row, bool shown) {
    row->setVisible(shown);
    if (shown) row->setPosition(firstRow.x, firstRow.y - rowHeight * rowsShown++);
}

// The sheet hangs from its upper edge and ends below the last row.
void AccountLvlupUI::fitSheet() {
    for (int i = 0; i < std::ssize(stripes); ++i) stripes[i]->setVisible(2 * i < rowsShown);
    const float belowRows = firstRow.y - rowHeight * (rowsShown - 0.5f);
    sheet->setContentSize({sheet->getContentSize().width, sheet->getY() - belowRows + sheetMargin});
}

void AccountLvlupUI::celebrate() {
    showSkeleton(light, lightSkeleton, "light", "lightLoop");
    badge->stopAllActions();
    badge->setScale(0.02f);
    badge->runAction(backIn(scaleTo(0.6f, 1)));
}

void AccountLvlupUI::finish() {
    backdrop->setEnabled(false);
    stageEnd ? showAfterAccountLevel(*getParent(), *stageEnd) : raise(ev::checkFunctionOpen);
    close();
}
