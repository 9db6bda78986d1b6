#include <gmock/gmock.h>

#include "engine/widgets/wheel.h"
#include "finger.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct CountingCell : TableCell {
    int entered = 0;
    void onEnter() override {
        TableCell::onEnter();
        ++entered;
    }
};

struct ListTest : FingerStage, TableViewDataSource, TableViewDelegate {
    int rows = 10;
    int built = 0;
    std::vector<std::string> heard;

    int numberOfCellsInTableView(TableView*) override { return rows; }
    Size cellSizeForTable(TableView*) override { return {300, 100}; }
    TableCell* tableCellAtIndex(TableView* table, int) override {
        ++built;
        TableCell* free = table->takeFreeCell();
        return free ? free : make<CountingCell>();
    }
    void tableCellTouched(TableView*, TableCell* cell) override { tell("touched", cell); }
    void tableCellHighlight(TableView*, TableCell* cell) override { tell("highlight", cell); }
    void tableCellUnhighlight(TableView*, TableCell* cell) override { tell("unhighlight", cell); }
    void tell(Str what, TableCell* cell) { heard.push_back(what + " " + std::to_string(cell->getIndex())); }

    TableView* table(bool topDown = true) {
        TableView* made = TableView::create(this, {300, 400});
        made->setDelegate(this);
        made->setTopDown(topDown);
        scene->addChild(made);
        return made;
    }

    static std::vector<int> shown(TableView* table) {
        std::vector<int> indices;
        for (int i = 0; i < 20; ++i) {
            if (table->getCell(i)) indices.push_back(i);
        }
        return indices;
    }
};

}  // namespace

TEST_F(ListTest, TableOffsetsAndRowsInSight) {
    TableView* list = table();
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -600));
    EXPECT_THAT(shown(list), ElementsAre(0, 1, 2, 3));
    list->setContentOffset({0, 0});
    EXPECT_THAT(shown(list), ElementsAre(6, 7, 8, 9));
    list->updateCellAtIndex(7);
    EXPECT_EQ(list->getContentOffset(), Vec2(0, 0));
    list->reloadData();
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -600));

    TableView* upwards = table(false);
    EXPECT_THAT(shown(upwards), ElementsAre(0, 1, 2, 3));
    EXPECT_EQ(upwards->getCell(0)->getPosition(), Vec2(0, 0));

    list->setContentOffset({0, -250});
    rows = 8;
    list->reloadInPlace();
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -50)) << "as far from its start";
    rows = 5;
    list->reloadInPlace();
    EXPECT_EQ(list->getContentOffset(), Vec2(0, 0)) << "at its end";
    EXPECT_THAT(shown(list), ElementsAre(1, 2, 3, 4));

    rows = 2;  // short content sits at the top
    for (TableView* each : {list, upwards}) {
        each->reloadData();
        const float upper = std::max(each->getCell(0)->toWorld({0, 0}).y, each->getCell(1)->toWorld({0, 0}).y);
        EXPECT_EQ(upper, 300);
    }
}

TEST_F(ListTest, TheWheelMovesTheViewThatAFingerWouldMove) {
    TableView* list = table();
    const auto offsetAfter = [&](Vec2 at, float notches) {
        turnWheel(*scene, at, {0, notches});
        return list->getContentOffset().y;
    };
    EXPECT_EQ(offsetAfter({100, 100}, 1), -600) << "already at the start";
    EXPECT_EQ(offsetAfter({100, 100}, -1), -480);
    EXPECT_EQ(offsetAfter({900, 100}, -1), -480) << "beside it";
    Panel* const cover = onScene(make<Panel>());
    cover->setContentSize({200, 200});
    cover->setTouchEnabled(true);
    EXPECT_EQ(offsetAfter({100, 100}, -1), -480) << "covered";
    EXPECT_EQ(offsetAfter({100, 300}, -9), 0);
}

TEST_F(ListTest, RowsThatLeaveComeBackAsFreeCells) {
    TableView* list = table();
    const Ref<CountingCell> first = static_cast<CountingCell*>(list->getCell(0));
    const int before = built;
    list->setContentOffset({0, -450});  // rows 1 to 5
    EXPECT_EQ(built, before + 2);
    EXPECT_EQ(first->getIndex(), 4);
    EXPECT_EQ(first->entered, 2);
}

TEST_F(ListTest, ATapTouchesARowAndADragScrolls) {
    TableView* list = table();
    tap({10, 350});
    EXPECT_THAT(heard, ElementsAre("highlight 0", "unhighlight 0", "touched 0"));
    heard.clear();
    swipe({10, 250}, {10, 300});
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -550));
    EXPECT_THAT(heard, ElementsAre("highlight 1", "unhighlight 1"));
}

TEST_F(ListTest, AFingerRollsALittleAndStillTapsFartherItDragsWithoutAJump) {
    TableView* list = table();
    const auto go = [&](float from, float to, float step) {  // as fast as it comes
        float widest = 0;
        Input::get().touch(TouchType::began, {10, from});
        for (float y = from + step; y <= to; y += step) {
            const float before = list->getContentOffset().y;
            frame();
            Input::get().touch(TouchType::moved, {10, y});
            widest = std::max(widest, list->getContentOffset().y - before);
        }
        Input::get().touch(TouchType::ended, {10, to});
        return widest;
    };
    EXPECT_EQ(go(320, 339, 1), 0);
    EXPECT_EQ(heard.back(), "touched 0");
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -600));
    heard.clear();
    EXPECT_LE(go(200, 260, 4), 8);
    EXPECT_GE(list->getContentOffset().y, -540) << "under the finger again";
    EXPECT_THAT(heard, ElementsAre("highlight 1", "unhighlight 1"));

    list->reloadData();
    go(200, 230, 10);  // a short flick
    frame(1);
    frame(1);
    EXPECT_GT(list->getContentOffset().y, -540);
}

TEST_F(ListTest, AFingerStopsARunningListWithoutTouchingARow) {
    TableView* list = table();
    swipe({10, 350}, {10, 100});  // pulled past its start, on its way back
    EXPECT_EQ(list->getContentOffset().y, -725) << "half as far as the finger";
    frame();
    heard.clear();
    tap({10, 200});
    EXPECT_THAT(heard, ElementsAre());
    frame(1);
    frame(1);
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -600));
    tap({10, 350});
    EXPECT_EQ(heard.back(), "touched 0");
}

TEST_F(ListTest, WidgetsInRowsByTheirSwallowFlag) {
    for (bool swallow : {true, false}) {
        TableView* list = table();
        list->setContentOffset({0, -300});
        Panel* button = make<Panel>();
        button->setContentSize({300, 100});
        button->setSwallowTouches(swallow);
        std::vector<TouchType> types;
        button->setTouchListener([&](Widget*, TouchType type) {
            if (type != TouchType::moved) types.push_back(type);
        });
        list->getCell(5)->addChild(button);
        heard.clear();
        swipe({10, 130}, {10, 180});  // still on the button, which moved along
        EXPECT_EQ(list->getContentOffset(), Vec2(0, -250)) << swallow;
        EXPECT_THAT(types, ElementsAre(TouchType::began, swallow ? TouchType::cancelled : TouchType::ended));
        EXPECT_EQ(std::count(heard.begin(), heard.end(), "touched 5"), 0);
        list->removeFromParent();
    }
}

TEST_F(ListTest, ADragOutlivesTheRowItBeganOn) {
    TableView* list = table();
    Panel* button = make<Panel>();
    button->setContentSize({300, 100});
    button->setTouchEnabled(true);
    list->getCell(3)->addChild(button);
    swipe({10, 50}, {10, 900});
    frame(1);
    frame(1);
    EXPECT_EQ(list->getContentOffset(), Vec2(0, 0));
    EXPECT_THAT(shown(list), ElementsAre(6, 7, 8, 9));
    tap({10, 50});  // the view follows the next finger
    EXPECT_EQ(heard.back(), "touched 9");
}

TEST_F(ListTest, AListenerOnTheTableHearsWhatTheTableTakes) {
    TableView* list = table();
    float offsetAtStart = 1;
    auto listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->onTouchBegan = [&](Touch&) {
        offsetAtStart = list->getContentOffset().y;
        return true;
    };
    Input::get().add(listener, list);
    tap({10, 10});
    EXPECT_EQ(offsetAtStart, -600);
}

TEST_F(ListTest, ForwardedTouchesCountOnce) {
    TableView* list = table();
    auto listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->onTouchBegan = [&](Touch& touch) {
        list->forward(TouchType::began, touch);
        return true;
    };
    listener->onTouchMoved = [&](Touch& touch) { list->forward(TouchType::moved, touch); };
    listener->onTouchEnded = [&](Touch& touch) { list->forward(TouchType::ended, touch); };
    Input::get().add(listener, list);
    swipe({10, 200}, {10, 260});
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -540));
    list->setTouchEnabled(false);
    list->setTouchEnabled(true);
    tap({10, 10});
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "touched 4"), 1);
}

TEST_F(ListTest, NestedViewsGiveTheFingerToTheOneItsWayFits) {
    ScrollView* outer = make<ScrollView>();
    outer->setContentSize({400, 400});
    outer->setInnerContainerSize({400, 1000});
    scene->addChild(outer);
    ScrollView* inner = make<ScrollView>();
    inner->setDirection(Way::horizontal);
    inner->setContentSize({400, 100});
    inner->setInnerContainerSize({1000, 100});
    inner->setPosition(0, 600);
    outer->addChild(inner);

    swipe({200, 50}, {100, 55});
    EXPECT_EQ(inner->getContentOffset(), Vec2(-100, 0));
    EXPECT_EQ(outer->getContentOffset(), Vec2(0, -600));
    swipe({200, 50}, {205, 150});
    EXPECT_EQ(inner->getContentOffset(), Vec2(-100, 0));
    EXPECT_EQ(outer->getContentOffset(), Vec2(0, -500));
    EXPECT_NEAR(outer->getPercent().y, 100 / 6.0, 0.01);
    outer->jumpToPercent(0, 75);
    EXPECT_EQ(outer->getContentOffset(), Vec2(0, -150));
    outer->setContentOffset({0, -500});
    swipe({200, 150}, {260, 350});  // which it has begun to follow
    EXPECT_EQ(inner->getContentOffset(), Vec2(-100, 0));
    EXPECT_EQ(outer->getContentOffset(), Vec2(0, -300));
}

TEST_F(ListTest, ListsPlaceItemsAndPagesTurnOneByOne) {
    ListView* list = make<ListView>();
    list->setContentSize({200, 300});
    list->setMargin(10);
    for (int i = 0; i < 5; ++i) {
        Panel* item = make<Panel>();
        item->setContentSize({200, 90});
        list->insertItem(item, 0);
    }
    EXPECT_EQ(list->getInnerContainerSize().height, 490);
    EXPECT_EQ(list->getItems()[0]->getPosition(), Vec2(0, 400));
    list->removeItem(0);
    list->setContentOffset({0, -50});
    Panel* last = make<Panel>();
    last->setContentSize({200, 90});
    list->insertItem(last);
    EXPECT_EQ(list->getContentOffset(), Vec2(0, -150)) << "as far from its start";
    EXPECT_EQ(list->getItems().back(), last);
    list->removeItem(4);
    EXPECT_EQ(list->getItems().size(), 4u);
    EXPECT_EQ(list->getItems()[3]->getPosition(), Vec2(0, 0));

    PageView* pages = make<PageView>();
    pages->setContentSize({400, 400});
    for (int i = 0; i < 3; ++i) pages->insertPage(make<Panel>());
    scene->addChild(pages);
    std::vector<int> turned;
    pages->onPageTurned = [&](PageView* view) { turned.push_back(view->getCurrentPage()); };
    for (const float to : {-500, 100, 100}) {  // one by one, however far
        swipe({390, 100}, {to, 100});
        frame(1);
        frame(1);
    }
    EXPECT_THAT(turned, ElementsAre(1, 2));
    turnWheel(*scene, {100, 100}, {0, 1});
    frame(1);
    EXPECT_EQ(turned.back(), 1) << "back by one notch";
    pages->removeAllPages();
    pages->insertPage(make<Panel>());
    EXPECT_EQ(pages->getContentOffset(), Vec2(0, 0));
}
