#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/widgets/widget.h"

namespace engine {

enum class Way { vertical, horizontal, both };

// A window onto a larger container that the finger moves. The content offset is the container's position: vertically 0
// shows the end and view height − content height the start, horizontally 0 shows the start.
struct ScrollView : Panel {
    ScrollView();

    void setDirection(Way);
    Way getDirection() const;
    void setBounce(bool);  // may be pulled past its ends; at first it may
    // Never smaller than the view. Setting it shows the start.
    void setInnerContainerSize(const Size&);
    Size getInnerContainerSize() const;
    Node* getInnerContainer() const;  // children live in it

    void setContentOffset(Vec2, bool animated = false);  // not clamped
    Vec2 getContentOffset() const;
    // 0: left or upper end, 100: right or lower end.
    void jumpToPercent(float x, float y);
    void scrollToPercent(float x, float y, float seconds, bool attenuated = true);
    Vec2 getPercent() const;
    Fn<ScrollView*> onScroll;
    bool isTouched() const { return reporter; }                                  // or a widget in it
    bool isRunning() const;                                                      // by itself: a finger only stops it
    Vec2 getGoal() const { return gliding ? gliding->to : getContentOffset(); }  // where it comes to rest

    // Touches handed over by the game. Nothing happens when the view follows that finger already.
    void forward(TouchType, Touch&);

    void setContentSize(const Size&) override;

 protected:
    Node* holder() override;
    // A finger that may still become a tap: laid on, become a drag, lifted. Fingers on widgets inside are theirs.
    virtual void onFinger(Vec2 /*world*/) {}
    virtual void onFingerLost() {}
    virtual void onTap() {}
    // The container stands elsewhere.
    virtual void onMoved();
    // Where a released drag comes to rest.
    virtual Vec2 restingOffset(Vec2 target) const;

    Vec2 startOffset() const;
    Vec2 clamped(Vec2 offset) const;
    void resizeContainer(const Size&);  // keeps the distance from the start
    // Whether the followed finger lies on a widget within this node.
    bool isHeldWithin(const Node*) const;

 private:
    friend struct Widget;
    // Returns the view that moves with the finger: this one, one around it, or none.
    ScrollView* follow(TouchType, const Touch&, const void* reporter);
    ScrollView* scroller() override { return this; }
    void grab(const Touch&, const void* reporter);
    void drag(const Touch&);
    void letGo(bool tapped);
    void moveContainer(Vec2 offset);
    void glideTo(Vec2 target, float seconds, bool attenuated);
    void glide(float dt);

    Ref<Node> container;
    Size inner;  // as asked for
    Way way = Way::vertical;
    bool bounce = true;

    // The finger that is followed, and who reports it: the view's own listener, a widget inside, or the game.
    const void* reporter = nullptr;
    int finger = 0;
    bool dragging = false;
    bool stopped = false;  // it was on its way somewhere when the finger came
    Vec2 grabPoint;
    Vec2 grabOffset;

    // How fast the container is dragged, in points a second.
    Vec2 speed;
    Vec2 sampleOffset;
    int64_t sampleNs = 0;

    struct Glide {
        Vec2 from;
        Vec2 to;
        float seconds;
        bool attenuated;
        float passed = 0;
    };
    std::optional<Glide> gliding;
};

// Widgets one below the other, or side by side when the direction is horizontal.
struct ListView : ScrollView {
    void insertItem(Widget*, int at = -1);  // -1: at the end
    void removeItem(int at);
    void removeAllItems();
    std::vector<Widget*> getItems() const;
    void setMargin(float);  // between two items

    void setContentSize(const Size&) override;

 protected:
    void beforeDrawing() override;  // an item's size may have changed

 private:
    void placeItems();

    std::vector<Ref<Widget>> items;
    Size needed;
    float margin = 0;
};

// Panels side by side, each as large as the view; a swipe turns to the next.
struct PageView : ScrollView {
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

 protected:
    Vec2 restingOffset(Vec2 target) const override;
    void onMoved() override;

 private:
    void placePages();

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

// A long list that holds only the rows in sight, and asks its data source for each as it appears.
struct TableView : ScrollView {
    static TableView* create(TableViewDataSource*, Size view);

    void setDelegate(TableViewDelegate*);
    void setTopDown(bool);  // at first row 0 is at the bottom
    void setViewSize(const Size&);
    Size getViewSize() const;

    void reloadData();              // asks everything again and shows the first row
    void reloadInPlace();           // as far from its start as it was, if the new rows reach so far
    void updateCellAtIndex(int);    // builds one row anew and keeps the offset
    TableCell* getCell(int) const;  // null when the row is out of sight
    TableCell* takeFreeCell();      // one that has left the view, to be filled anew; null when there is none

    void onEnter() override;

 protected:
    void onFinger(Vec2 world) override;
    void onFingerLost() override;
    void onTap() override;
    void onMoved() override;

 private:
    void measureRows();
    void showRows();
    void showRow(int);
    void hideRow(int);
    float total() const;
    Vec2 placeOf(int row) const;
    std::pair<int, int> rowsInSight() const;  // the first, and the one behind the last

    TableViewDataSource* source = nullptr;
    TableViewDelegate* delegate = nullptr;
    std::vector<float> edges;  // where each row begins, measured from the first; at last the end
    std::map<int, Ref<TableCell>> cells;
    std::vector<Ref<TableCell>> freeCells;
    Ref<TableCell> pressed;
    bool topDown = false;
    bool loaded = false;
};

}  // namespace engine
