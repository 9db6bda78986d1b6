#include "Classes/UI/MainScene/Bag/BagPageUI.h"

#include <utility>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Bag/ItemInfoUI.h"
#include "Classes/UI/MainScene/Bag/ItemSellUI.h"
#include "Classes/UI/MainScene/Bag/ItemTableViewUI.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/MainScene/Chip/ChipInfoUI.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Stage/purchases.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/bag_events.h"
#include "account/events.h"
#include "base/text.h"
#include "engine/widgets/key_mark.h"

namespace {

enum BagLayer { zGrid = 10001, zChipTips, zItemTips, zDim, zSell };
constexpr float chipFootHeight = 70;
constexpr float sellPopSeconds = 0.2f;

unsigned countLooseChips() { return account().getGameItemListByShowType(qd::ITEM_SHOW_CHIPS, false, 0).size(); }

}  // namespace

void BagPageUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    beam->setY(Director::get().getWindowSize().height / 2);
    tableBgPosition = tableBg->getPosition();
    downPosition = down->getPosition();
    tableSize = tableBg->getContentSize();

    itemTable = ItemTableViewUI::create(tableSize, 4, 4, false, false, false);
    itemTable->setAnchorPoint({0.5f, 0.5f});
    itemTable->setBtnItemCallBack([this] { refreashTips(); });
    itemTable->setBtnAddCallBack([this] { showBagExpandDialog(); });
    itemTable->downArrow = down;
    itemTable->upArrow = up;
    tableBg->addChild(itemTable, zGrid);

    tabs.tapped = [this](int tab) { refreashData(tab + 1); };
    tap(btnSmelt, 0.95f, [] { raise(ev::EnterChipSmeltUI); });
    tap(btnExpand, [this] { showBagExpandDialog(); });
    refreshOn(qd::ev::onSellItem, qd::ev::updateItemUsePageUI, qd::ev::ChipBagExpandFinished);
    on(ev::SwitchShowTypeChip, [this] { refreashData(qd::ITEM_SHOW_CHIPS); });
}

void BagPageUI::onEnter() {
    wasCovered = false;
    KLWidget::onEnter();
    runAction(call([this] { checkItemExpired(); }));  // once the bag itself is on the stack
}

void BagPageUI::onExit() {
    KLWidget::onExit();
    hideChipTips();
    hideItemTips();
    showType = 1;
}

void BagPageUI::onGainFocus() {
    KLWidget::onGainFocus();
    if (std::exchange(wasCovered, false)) refresh();
}

void BagPageUI::refreashData(int type) {
    showType = type;
    if (getParent()) refresh();
}

void BagPageUI::refresh() {
    tabs.open(showType - 1);
    refreashTableView();
    hideSellNode();
    refreashTips();
    setChipCapacity(itemTable->getItemAmount(), account().getChipCapacity());
}

void BagPageUI::refreashTableView() {
    const float foot = showType == qd::ITEM_SHOW_CHIPS ? chipFootHeight : 0;
    const Size size{tableSize.width, tableSize.height - foot};
    tableBg->setPosition(tableBgPosition.x, tableBgPosition.y + foot / 2);
    tableBg->setContentSize(size);
    down->setPosition(downPosition.x, downPosition.y + foot);
    itemTable->setTableViewContentSize(size);
    itemTable->setPosition(size.width / 2, size.height / 2);
    itemTable->setScrollBarPosition({-11, size.height / 2});  // beside the first column
    itemTable->reloadData(showType);
    emptyNote->setVisible(itemTable->getItemAmount() == 0);
}

void BagPageUI::checkItemExpired() {
    std::vector<uint64_t> expired;
    account().forEachGameItem([&](const qd::GameItem* item) {
        if (item->isExpired()) expired.push_back(item->getId());
    });
    if (!expired.empty()) raise(MsgName::enterAutoSellItemUI, &expired);
}

// --- Chips ---

void BagPageUI::setChipCapacity(unsigned count, unsigned capacity) {
    chipFoot->setVisible(showType == qd::ITEM_SHOW_CHIPS);
    chipCount->setString(std::to_string(count));
    chipCapacity->setString("/" + std::to_string(capacity));
    chipCount->setX(chipCapacity->getX() - chipCapacity->getContentSize().width);
}

bool BagPageUI::checkChipCapacity() const { return int(countLooseChips()) < account().getChipCapacity(); }

void BagPageUI::showBagExpandDialog() {
    if (account().getExpandConsumes() == 0) return SystemMessageUI::showText(getUIString("STR_BAG_EXPAND_LIMIT"));
    const std::string question =
        base::format(getUIString("STR_BAG_EXPAND"), {account().getExpandConsumes(), account().getExpandOnceCapacity()});
    askToPay(question, account().getExpandConsumes(), [] { net().chipBagExpand(); });
}

// --- The chosen item ---

qd::GameItem* BagPageUI::chosenItem() const { return account().getGameItem(itemTable->selectedItemId); }

void BagPageUI::refreashTips() {
    const qd::GameItem* item = chosenItem();
    const bool isChip = item && item->getTemplate()->showType == qd::ITEM_SHOW_CHIPS;
    isChip ? showChipTips() : hideChipTips();
    item && !isChip ? showItemTips() : hideItemTips();
}

void BagPageUI::showChipTips() {
    if (!chipTips) {
        chipTips = newWidget<ChipInfoUI>();
        chipTips->setPosition(tipsPlace->getPosition());
        chipTips->onSell = [this] { showSellNode(); };
        addChild(chipTips, zChipTips);
    }
    chipTips->refreashData(ChipTipsType::bag, chosenItem()->getId(), -1);
}

void BagPageUI::hideChipTips() {
    if (chipTips) std::exchange(chipTips, nullptr)->removeFromParent();
}

void BagPageUI::showItemTips() {
    if (!itemTips) {
        itemTips = newWidget<ItemInfoUI>();
        itemTips->setPosition(tipsPlace->getPosition());
        itemTips->setBtnSellCallBack([this] { showSellNode(); });
        itemTips->setBtnUseCallBack([this](unsigned count) { btnUseCallBack(count); });
        addChild(itemTips, zItemTips);
    }
    itemTips->refreashData(chosenItem()->getItemTemplateId(), 0, false);
}

void BagPageUI::hideItemTips() {
    if (itemTips) std::exchange(itemTips, nullptr)->removeFromParent();
}

void BagPageUI::btnUseCallBack(unsigned count) {
    const qd::GameItem* item = chosenItem();
    if (!item) return;
    uint64_t itemId = item->getId();
    if (item->isExpired()) return showHint("UI_BAG_EXPIRED");
    if (item->getTemplate()->logicType == "ExpSupplyLogic") return raise(MsgName::enterItemMedicineUsePage, &itemId);
    if (item->canUse(account().getId(), count)) net().useItem(account().getId(), itemId, count);
}

// --- Selling ---

void BagPageUI::showSellNode() {
    if (!chosenItem()) return;
    if (!sellNode) {
        sellNode = newWidget<ItemSellUI>();
        sellNode->setPosition(sellPlace->getPosition());
        sellNode->setBtnSellCallBack([this](unsigned count) { btnSellCallBack(count); });
        addChild(sellNode, zSell);
    }
    sellNode->setScale(0.5f);
    sellNode->runAction(backOut(scaleTo(sellPopSeconds, 1)));
    sellNode->refreashData(chosenItem()->getId());
    showBackground();
}

void BagPageUI::hideSellNode() {
    hideBackground();
    if (!sellNode) return;
    sellNode->stopAllActions();
    std::exchange(sellNode, nullptr)->runAction(sequence(backIn(scaleTo(sellPopSeconds, 0.5f)), removeSelf()));
}

void BagPageUI::showBackground() {
    if (dimLayer) return;
    dimLayer = make<Panel>();
    dimLayer->setName("dim");
    dimLayer->setAnchorPoint({0, 0});
    dimLayer->setContentSize(Director::get().getWindowSize());
    dimLayer->setBackground({0, 0, 0}, 127);
    tap(dimLayer, 1, [this] { hideSellNode(); });
    KeyMark::put(*dimLayer, {keyBack});
    addChild(dimLayer, zDim);
}

void BagPageUI::hideBackground() {
    if (dimLayer) std::exchange(dimLayer, nullptr)->removeFromParent();
}

// A panel that is shrinking away sells nothing any more.
void BagPageUI::btnSellCallBack(unsigned count) {
    const qd::GameItem* item = sellNode ? account().getGameItem(sellNode->getGameItemId()) : nullptr;
    if (!item || !item->isSalable(count)) return;
    net().sellItem({{item->getId(), count}});
    hideSellNode();
}
