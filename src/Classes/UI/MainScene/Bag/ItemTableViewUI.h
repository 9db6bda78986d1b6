#pragma once

#include <vector>

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

// The bag's grid: the player's items of one kind, the most precious first. Only the rows in sight exist.
class ItemTableViewUI : public Widget, private TableViewDataSource, private TableViewDelegate {
 public:
    static ItemTableViewUI* create(Size view, unsigned visibleRows, unsigned columns, bool multiSelect,
                                   bool showAddSlot, bool includeEquippedChips);

    // Lists that kind from its start. Where one item is chosen at a time, that is the first.
    void reloadData(uint8_t showType);
    int getItemAmount() const { return static_cast<int>(items.size()); }
    int getRow() const;

    void setTableViewContentSize(Size);
    void setScrollBarPosition(Vec2 position) { scrollBar->setPosition(position); }
    Node* upArrow = nullptr;  // the owner's; shown while more rows lie that way
    Node* downArrow = nullptr;
    float columnSpacing = 0;
    uint8_t minQuality = 0;

    // --- Under a finger ---
    void setBtnItemCallBack(Fn<> act) { itemCallback = std::move(act); }  // after a tap, never after a drag
    void setBtnAddCallBack(Fn<> act) { addCallback = std::move(act); }    // the slot behind the last chip

    // --- One chosen ---
    uint64_t selectedItemId = 0;

    // --- Several chosen ---
    void addSelectItem(uint64_t id);
    void removeSelectItem(uint64_t id) { std::erase(selectedItems, id); }
    bool isSelectItem(uint64_t id) const;

    // --- Kept for other callers ---
    void setBtnItemTouchBeginCallBack(Fn<> act) { touchBeginCallback = std::move(act); }
    void setBtnItemTouchCanelCallBack(Fn<> act) { touchCancelCallback = std::move(act); }
    void removeAllSelectItem();
    void setSelectAllItem();

 private:
    void initTableView(Size view);
    bool hasAddSlot() const;
    bool wasDragged() const;

    int numberOfCellsInTableView(TableView*) override { return getRow(); }
    Size cellSizeForTable(TableView*) override;
    TableCell* tableCellAtIndex(TableView*, int row) override;
    void scrollViewDidScroll(ScrollView*) override;

    TableCell* makeCell();
    void showItem(ItemButtonUI&, uint64_t id);
    void showAddButton(ItemButtonUI&);
    void markIfChosen(ItemButtonUI&, uint64_t id);
    void tapItem(uint64_t id);

    std::vector<uint64_t> items;
    std::vector<uint64_t> selectedItems;
    TableView* tableView = nullptr;
    Node* scrollBar = nullptr;
    float touchStartOffsetY = 0;

    unsigned visibleRows = 4;
    unsigned columns = 4;
    uint8_t showType = 2;
    bool multiSelect = true;
    bool showAddSlot = false;
    bool includeEquippedChips = false;

    Fn<> touchBeginCallback;
    Fn<> touchCancelCallback;
    Fn<> itemCallback;
    Fn<> addCallback;
};
