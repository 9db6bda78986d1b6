#include "Classes/UI/Rows.h"

#include <algorithm>
#include <utility>

#include "Classes/UI/KeyRing.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/looks.h"

namespace {

const std::string refillKey = "refill";

}  // namespace

RowList::RowList(KLWidget* screen, Str panelPath, Size row, Way way)
    : panel(screen, panelPath), rowSize(row), way(way) {
    screen->atBind([this] {
        table = TableView::create(this, panel->getContentSize());
        table->setDirection(this->way);
        table->setTopDown(true);
        table->setDelegate(this);
        panel->addChild(table);
    });
}

void RowList::onceLifted(std::function<void()> refill) {
    refillLater = std::move(refill);
    tryRefill();
}

// An empty list has nothing to lose.
void RowList::tryRefill() {
    if (count > 0 && table->isTouched()) {
        if (!table->isScheduled(refillKey)) table->schedule(refillKey, [this](float) { tryRefill(); });
        return;
    }
    table->unschedule(refillKey);
    if (const auto refill = std::exchange(refillLater, nullptr)) refill();
}

void RowList::reload(int rows) {
    count = rows;
    table->reloadInPlace();
    scrollViewDidScroll(table);
}

TableCell* RowList::tableCellAtIndex(TableView*, int index) {
    TableCell* cell = table->takeFreeCell();
    if (!cell) {
        cell = make<TableCell>();
        KLWidget* row = makeRow();
        row->setName("row");
        row->setPosition(rowPosition);
        cell->addChild(row);
        if (hearsTaps()) {
            TapPlace* place = make<TapPlace>();
            place->setContentSize(rowSize);
            cell->addChild(place);
        }
    }
    fillRow(cell->getChild<KLWidget>("row"), index);
    return cell;
}

void RowList::tableCellTouched(TableView*, TableCell* cell) {
    if (table->touch.stays()) tapRow(cell->getIndex());
}

void RowList::scrollViewDidScroll(ScrollView*) {
    const Vec2 offset = table->getContentOffset();
    const Size view = table->getViewSize();
    const Size all = table->getInnerContainerSize();
    const float fromStart = way == Way::vertical ? offset.y - (view.height - all.height) : -offset.x;
    const float toEnd = way == Way::vertical ? -offset.y : all.width - view.width + offset.x;
    if (before) before->setVisible(fromStart >= 0.5f);
    if (after) after->setVisible(toEnd >= 0.5f);
}

Node* RowList::addScrollBar(bool onlyWhileTouched) {
    using namespace ResourceName;
    const Size view = table->getViewSize();
    const bool down = way == Way::vertical;
    Node* bar = down ? ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, table, ScrollBar::vertical)
                     : ScrollBar::create(pictureScrollBarBg, pictureScrollBar, table, ScrollBar::horizontal);
    bar->setPosition(down ? Vec2{view.width, view.height / 2} : Vec2{view.width / 2, view.height});
    if (!down) bar->setScaleX(-1);  // by itself it begins at the right
    panel->addChild(bar);
    if (onlyWhileTouched) {
        bar->setOpacity(0);
        table->setTouchListener([bar](Widget*, TouchType type) {
            if (type != TouchType::moved) bar->setOpacity(type == TouchType::began ? 255 : 0);
        });
    }
    return bar;
}
