#include "Classes/UI/MainScene/Bag/ItemTableViewUI.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

namespace {

constexpr float gridRowHeight = 95;
constexpr float gridColumnWidth = 97;
const Vec2 firstSlot{10, 8};  // the highlight reaches beyond the frame
constexpr float gridTapReach = 5;

}  // namespace

ItemTableViewUI* ItemTableViewUI::create(Size view, unsigned visibleRows, unsigned columns, bool multiSelect,
                                         bool showAddSlot, bool includeEquippedChips) {
    auto* grid = make<ItemTableViewUI>();
    grid->visibleRows = visibleRows;
    grid->columns = std::max(1u, columns);
    grid->multiSelect = multiSelect;
    grid->showAddSlot = showAddSlot;
    grid->includeEquippedChips = includeEquippedChips;
    grid->initTableView(view);
    return grid;
}

void ItemTableViewUI::initTableView(Size view) {
    tableView = TableView::create(this, view);
    tableView->setDirection(Way::vertical);
    tableView->setTopDown(true);
    tableView->setDelegate(this);
    addChild(tableView);
    setTableViewContentSize(view);
    tableView->setTouchListener([this](Widget*, TouchType type) {
        if (type != TouchType::moved) scrollBar->setOpacity(type == TouchType::began ? 255 : 0);
    });
}

void ItemTableViewUI::setTableViewContentSize(Size view) {
    using namespace ResourceName;
    setContentSize(view);
    tableView->setViewSize(view);
    if (scrollBar) scrollBar->removeFromParent();
    scrollBar = ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, tableView, ScrollBar::vertical);
    scrollBar->setPosition(0, view.height / 2);
    scrollBar->setScale(1, 0.98f);
    scrollBar->runAction(fadeOut(1));
    addChild(scrollBar);
}

void ItemTableViewUI::reloadData(uint8_t type) {
    const bool isSame = std::exchange(showType, type) == type;
    auto listed = account().getGameItemListByShowType(type, includeEquippedChips, minQuality);
    std::ranges::stable_sort(listed, [](const auto& a, const auto& b) { return qd::GameItemContainer::compare(a, b); });
    items.clear();
    for (const auto& item : listed) items.push_back(item->getId());

    const bool staysChosen = std::ranges::find(items, selectedItemId) != items.end();
    if (multiSelect || !staysChosen) selectedItemId = multiSelect || items.empty() ? 0 : items.front();
    const bool fits = getRow() <= int(visibleRows) && getRow() * gridRowHeight <= getContentSize().height;
    tableView->setTouchEnabled(!fits);
    isSame ? tableView->reloadInPlace() : tableView->reloadData();
    scrollViewDidScroll(tableView);
}

bool ItemTableViewUI::hasAddSlot() const { return showAddSlot && showType == qd::ITEM_SHOW_CHIPS; }

int ItemTableViewUI::getRow() const { return static_cast<int>((items.size() + hasAddSlot() + columns - 1) / columns); }

// --- The rows ---

Size ItemTableViewUI::cellSizeForTable(TableView*) { return {getContentSize().width, gridRowHeight}; }

TableCell* ItemTableViewUI::makeCell() {
    TableCell* cell = make<TableCell>();
    for (unsigned column = 0; column < columns; ++column) {
        auto* slot = newWidget<ItemButtonUI>();
        slot->setPosition(firstSlot.x + column * (gridColumnWidth + columnSpacing), firstSlot.y);
        cell->addChild(slot, 0, int(column));
    }
    return cell;
}

TableCell* ItemTableViewUI::tableCellAtIndex(TableView*, int row) {
    TableCell* cell = tableView->takeFreeCell();
    if (!cell) cell = makeCell();
    for (unsigned column = 0; column < columns; ++column) {
        auto& slot = static_cast<ItemButtonUI&>(*cell->getChildByTag(int(column)));
        const size_t index = row * columns + column;
        slot.setVisible(index < items.size() + hasAddSlot());
        if (index < items.size()) {
            showItem(slot, items[index]);
        } else if (slot.isVisible()) {
            showAddButton(slot);
        }
    }
    return cell;
}

void ItemTableViewUI::showItem(ItemButtonUI& slot, uint64_t id) {
    const qd::GameItem* item = account().getGameItem(id);
    if (!item) return slot.setVisible(false);
    using enum ItemButtonHiglightType;
    slot.setName("item" + std::to_string(item->getItemTemplateId()));
    slot.refreshData(id);
    slot.setBtnHiglightType(multiSelect ? choose2 : isFragment(*item->getTemplate()) ? chooseFragment : choose1);
    markIfChosen(slot, id);
    slot.touchBeganCallback = [this] {
        touchStartOffsetY = tableView->getContentOffset().y;
        if (touchBeginCallback) touchBeginCallback();
    };
    slot.touchCanceledCallback = [this] {
        if (touchCancelCallback) touchCancelCallback();
    };
    slot.touchEndedCallback = [this, id] { tapItem(id); };
}

void ItemTableViewUI::showAddButton(ItemButtonUI& slot) {
    slot.setName("add");
    slot.setIcon(ResourceName::pictureJia);
    slot.setFrameIcon(ResourceName::pictureItemLockFrame);
    slot.setIsShowAmount(false);
    slot.setFramentMark(0);
    slot.isExpired(false);
    slot.setBtnHiglightType(ItemButtonHiglightType::choose1);
    slot.setBtnNormal();
    slot.touchBeganCallback = [this, &slot] {
        touchStartOffsetY = tableView->getContentOffset().y;
        slot.setBtnHiglight();
    };
    slot.touchCanceledCallback = [&slot] { slot.setBtnNormal(); };
    slot.touchEndedCallback = [this, &slot] {
        slot.setBtnNormal();
        if (!wasDragged() && addCallback) addCallback();
    };
}

void ItemTableViewUI::scrollViewDidScroll(ScrollView*) {
    const float offset = tableView->getContentOffset().y;
    const float start = tableView->getViewSize().height - tableView->getInnerContainerSize().height;
    if (downArrow) downArrow->setVisible(offset <= -0.5f);
    if (upArrow) upArrow->setVisible(offset >= start + 0.5f);
}

// --- Choosing ---

bool ItemTableViewUI::wasDragged() const {
    return std::abs(tableView->getContentOffset().y - touchStartOffsetY) > gridTapReach;
}

void ItemTableViewUI::markIfChosen(ItemButtonUI& slot, uint64_t id) {
    (multiSelect ? isSelectItem(id) : id == selectedItemId) ? slot.setBtnHiglight() : slot.setBtnNormal();
}

void ItemTableViewUI::tapItem(uint64_t id) {
    if (wasDragged()) return;
    selectedItemId = id;
    if (multiSelect) isSelectItem(id) ? removeSelectItem(id) : addSelectItem(id);
    for (size_t index = 0; index < items.size(); ++index) {
        if (TableCell* cell = tableView->getCell(int(index / columns)))
            markIfChosen(static_cast<ItemButtonUI&>(*cell->getChildByTag(int(index % columns))), items[index]);
    }
    if (itemCallback) itemCallback();
}

bool ItemTableViewUI::isSelectItem(uint64_t id) const {
    return std::ranges::find(selectedItems, id) != selectedItems.end();
}

void ItemTableViewUI::addSelectItem(uint64_t id) {
    if (!isSelectItem(id)) selectedItems.push_back(id);
}

void ItemTableViewUI::removeAllSelectItem() {
    selectedItems.clear();
    reloadData(showType);
}

void ItemTableViewUI::setSelectAllItem() {
    selectedItems = items;
    reloadData(showType);
}
