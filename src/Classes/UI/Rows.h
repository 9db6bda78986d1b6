#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Classes/UI/Screen.h"

// What all lists share: a table that fills a panel of the layout and keeps only the rows in sight.
class RowList : private TableViewDataSource, private TableViewDelegate {
 public:
    // Arrows or fades, shown while more rows lie that way.
    Node* before = nullptr;
    Node* after = nullptr;
    Vec2 rowPosition;  // of a row in its cell

    // At the middle of the right, or the lower, edge. Called in initFields().
    Node* addScrollBar(bool onlyWhileTouched = false);

    TableView* view() const { return table; }
    int getCount() const { return count; }

 protected:
    RowList(KLWidget* screen, Str panel, Size row, Way way);
    void onceLifted(std::function<void()> refill);
    void reload(int rows);
    virtual KLWidget* makeRow() = 0;
    virtual void fillRow(KLWidget*, int index) = 0;
    virtual void tapRow(int index) = 0;
    virtual bool hearsTaps() const = 0;

 private:
    int numberOfCellsInTableView(TableView*) override { return count; }
    Size cellSizeForTable(TableView*) override { return rowSize; }
    TableCell* tableCellAtIndex(TableView*, int index) override;
    void tableCellTouched(TableView*, TableCell*) override;
    void scrollViewDidScroll(ScrollView*) override;
    void tryRefill();

    Child<Node> panel;
    TableView* table = nullptr;
    Size rowSize;
    Way way;
    int count = 0;
    std::function<void()> refillLater;
};

// A list in a panel of the layout: one row widget for each item.
//
//     Rows<MailItemUI> mails{this, "Panel_view", {445, 106}};
//
//     mails.fill = [](MailItemUI& row, uint64_t id) { row.setData(id); };
//     mails.show(account->mailIds());
template <class Row, class Item = uint64_t>
class Rows : public RowList {
 public:
    Rows(KLWidget* screen, Str panel, Size row, Way way = Way::vertical) : RowList(screen, panel, row, way) {}

    Fn<Row&, const Item&> fill;  // draws a row, whatever it showed before
    Fn<const Item&> tapped;      // not after a drag

    // Keeps its own copy. A list that is drawn anew keeps its place; show({}) comes before another one, which begins at
    // its start. Nothing changes under a finger: a list that is touched is drawn anew once that is lifted.
    void show(std::vector<Item> list) {
        next = std::move(list);
        onceLifted([this] {
            items = std::move(*next);
            next.reset();
            reload(static_cast<int>(items.size()));
        });
    }
    const std::vector<Item>& getItems() const { return next ? *next : items; }
    std::vector<Row*> inSight() const {
        std::vector<Row*> rows;
        for (int index = 0; index < getCount(); ++index) {
            if (const TableCell* cell = view()->getCell(index)) rows.push_back(cell->getChild<Row>("row"));
        }
        return rows;
    }

 private:
    KLWidget* makeRow() override { return newWidget<Row>(); }
    void fillRow(KLWidget* row, int index) override {
        if (fill) fill(*static_cast<Row*>(row), items[index]);
    }
    void tapRow(int index) override {
        const Item item = items[index];  // the handler may show another list
        if (tapped) tapped(item);
    }
    bool hearsTaps() const override { return static_cast<bool>(tapped); }

    std::vector<Item> items;
    std::optional<std::vector<Item>> next;
};

// The items of a grid, so many to a row: Rows<Row, std::vector<Item>> shows them.
template <class Item>
std::vector<std::vector<Item>> inRowsOf(size_t length, const std::vector<Item>& items) {
    std::vector<std::vector<Item>> rows;
    for (const Item& item : items) {
        if (rows.empty() || rows.back().size() == length) rows.emplace_back();
        rows.back().push_back(item);
    }
    return rows;
}
