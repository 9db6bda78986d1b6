#pragma once

#include "engine/widget.h"

#include <set>

namespace engine {

enum class Way { vertical, horizontal, both };

// A window onto a larger container that the finger moves. Offsets are the container's position:
// vertically 0 shows the end and view height − content height the start, horizontally 0 the start.
struct ScrollView : Panel {
    ScrollView();

    void setDirection(Way);
    Way getDirection() const;
    void setBounce(bool);  // may be pulled past its ends
    // Never smaller than the view. Shows the start.
    void setInnerContainerSize(const Size&);
    Size getInnerContainerSize() const;
    Node* getInnerContainer() const;  // the children live in it

    void setContentOffset(Vec2, bool animated = false);  // not clamped
    Vec2 getContentOffset() const;
    // 0: left or top edge, 100: right or bottom edge.
    void jumpToPercent(float x, float y);
    void scrollToPercent(float x, float y, float seconds, bool attenuated = true);
    Vec2 getPercent() const;
    Fn<ScrollView*> onScroll;

    // Touches handed over by the game. Nothing happens when the view follows that finger already.
    void forward(TouchType, Touch&);

    void setContentSize(const Size&) override;
    void update(float dt) override;
    void onExit() override;

 protected:
    Node* holder() override;
    void onWidgetTouch(TouchType) override;
    // A finger lies on the view, drags it, or has left it without dragging (a tap).
    virtual void onFinger(Vec2 world) {}
    virtual void onDragStart() {}
    virtual void onTap(Vec2 world) {}
    virtual void onMoved();
    Vec2 startOffset() const;
    Vec2 clamped(Vec2 offset) const;

 private:
    friend struct Widget;
    // Returns whether this view, or one around it, drags: then the touch is no longer the widget's.
    bool follow(TouchType, const Touch&, const void* source);
    void drag(const Touch&);
    void release();
    void glideTo(Vec2 target, float seconds, bool attenuated);
    void moveTo(Vec2 offset);
    bool mayMove(Vec2 distance) const;

    Ref<Node> container;
    Way way = Way::vertical;
    bool bounce = false;

    const void* source = nullptr;  // who reports the finger that is followed; null: none
    int finger = 0;
    bool dragging = false;
    Vec2 speed;

    struct Glide {
        Vec2 from, to;
        float seconds = 0, passed = 0;
        bool attenuated = true;
    };
    std::optional<Glide> glide;
};

// Widgets one below the other, or side by side when the direction is horizontal.
struct ListView : ScrollView {
    void insertItem(Widget*, int at = -1);  // -1: at the end
    void removeItem(int at);
    void removeAllItems();
    std::vector<Widget*> getItems() const;
    void setMargin(float);  // between two items

    void removeChild(Node*, bool cleanup = true) override;
    void setContentSize(const Size&) override;

 private:
    void placeItems();

    std::vector<Ref<Widget>> items;
    float margin = 0;
};

// Panels of the view's own size; a swipe turns to the next.
struct PageView : Panel {
    enum Event { turned };  // for the editor listener

    PageView();

    void insertPage(Panel*, int at = -1);  // -1: at the end
    void removeAllPages();
    int getPageCount() const;
    Panel* getPage(int) const;  // null when there is none
    int getCurrentPage() const;
    void scrollToPage(int);
    Fn<PageView*> onPageTurned;

    void setContentSize(const Size&) override;

 private:
    struct Pager;
    Ref<Pager> pager;
    std::vector<Ref<Panel>> pages;
    int current = 0;
};

struct TableView;

struct TableCell : Node {
    int getIndex() const { return index; }

 private:
    friend struct TableView;
    int index = -1;
};

struct TableViewDataSource : Interface {
    virtual int numberOfCellsInTableView(TableView*) = 0;
    virtual TableCell* tableCellAtIndex(TableView*, int) = 0;
    virtual Size tableCellSizeForIndex(TableView* table, int) { return cellSizeForTable(table); }
    virtual Size cellSizeForTable(TableView*) { return {}; }
};

struct TableViewDelegate : Interface {
    virtual void tableCellTouched(TableView*, TableCell*) {}
    virtual void tableCellHighlight(TableView*, TableCell*) {}
    virtual void tableCellUnhighlight(TableView*, TableCell*) {}
    virtual void scrollViewDidScroll(ScrollView*) {}
    virtual void scrollViewDidZoom(ScrollView*) {}
};

// A long list that holds only the rows in sight and asks its data source for each as it appears.
struct TableView : ScrollView {
    static TableView* create(TableViewDataSource*, Size view);

    void setDelegate(TableViewDelegate*);
    void setTopDown(bool);  // at first row 0 is at the bottom
    void setViewSize(const Size&);
    Size getViewSize() const;

    void reloadData();  // asks everything again and shows the first row
    void updateCellAtIndex(int);  // rebuilds one row and keeps the offset
    TableCell* getCell(int) const;  // null when the row is not in sight
    TableCell* takeFreeCell();  // one that has left the view, to be filled anew; null when there is none

 protected:
    void onFinger(Vec2 world) override;
    void onDragStart() override;
    void onTap(Vec2 world) override;
    void onMoved() override;

 private:
    void showVisibleRows();
    void showRow(int);
    void hideRow(int);
    Vec2 rowPosition(int) const;
    int rowAt(float distanceFromFirst) const;
    void unhighlight();

    TableViewDataSource* source = nullptr;
    TableViewDelegate* delegate = nullptr;
    std::vector<float> edges;  // where each row begins, seen from the first; the last entry is the end
    std::map<int, Ref<TableCell>> cells;
    std::vector<Ref<TableCell>> freeCells;
    Ref<TableCell> pressed;
    bool topDown = false;
};

}  // namespace engine
