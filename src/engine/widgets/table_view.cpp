#include <algorithm>

#include "base/seek.h"
#include "engine/widgets/list.h"

namespace engine {

TableView* TableView::create(TableViewDataSource* source, Size view) {
    TableView* made = make<TableView>();
    made->source = source;
    made->setContentSize(view);
    return made;
}

void TableView::setDelegate(TableViewDelegate* next) { delegate = next; }

void TableView::setTopDown(bool down) {
    if (topDown == down) return;
    topDown = down;
    if (loaded) reloadData();
}

void TableView::setViewSize(const Size& size) {
    setContentSize(size);
    if (loaded) showRows();
}

Size TableView::getViewSize() const { return getContentSize(); }

void TableView::onEnter() {
    ScrollView::onEnter();
    if (!loaded) reloadData();
}

void TableView::reloadData() {
    measureRows();
    if (getDirection() != Way::horizontal && !topDown) setContentOffset({0, 0});
    loaded = true;
    onMoved();
}

void TableView::reloadInPlace() {
    const auto room = [this] {
        const Size view = getContentSize(), all = getInnerContainerSize();
        return Vec2{view.width - all.width, view.height - all.height};
    };
    const Vec2 scrolled = getContentOffset() - Vec2{0, room().y};
    measureRows();
    const Vec2 most = room();
    setContentOffset({std::clamp(scrolled.x, most.x, 0.0f), std::clamp(most.y + scrolled.y, most.y, 0.0f)});
    loaded = true;
    onMoved();
}

// None is shown meanwhile.
void TableView::measureRows() {
    loaded = false;
    pressed = nullptr;
    while (!cells.empty()) hideRow(cells.rbegin()->first);  // the first one last: each row gets its cell back

    const bool horizontal = getDirection() == Way::horizontal;
    const int count = source ? std::max(0, source->numberOfCellsInTableView(this)) : 0;
    edges.assign(1, 0);
    Size content;
    for (int i = 0; i < count; ++i) {
        const Size size = source->tableCellSizeForIndex(this, i);
        edges.push_back(edges.back() + std::max(0.0f, horizontal ? size.width : size.height));
        content = {std::max(content.width, size.width), std::max(content.height, size.height)};
    }
    (horizontal ? content.width : content.height) = edges.back();
    setInnerContainerSize(content);
}

void TableView::updateCellAtIndex(int row) {
    if (!cells.contains(row)) return;
    hideRow(row);
    showRow(row);
}

TableCell* TableView::getCell(int row) const { return base::seek(cells, row); }

TableCell* TableView::takeFreeCell() {
    if (freeCells.empty()) return nullptr;
    const Ref<TableCell> cell = freeCells.back();
    freeCells.pop_back();
    cell->retain();
    cell->autorelease();
    return cell;
}

// --- Rows ---

float TableView::total() const { return edges.empty() ? 0 : edges.back(); }

// Short content sits at the top, or at the left.
Vec2 TableView::placeOf(int row) const {
    if (getDirection() == Way::horizontal) return {edges[row], 0};
    const float height = getInnerContainerSize().height;
    return {0, topDown ? height - edges[row + 1] : height - total() + edges[row]};
}

std::pair<int, int> TableView::rowsInSight() const {
    const Vec2 offset = getContentOffset();
    const Size view = getContentSize();
    const float height = getInnerContainerSize().height;
    float from = -offset.x;
    float to = from + view.width;
    if (getDirection() != Way::horizontal) {
        const float bottom = -offset.y - (height - total());
        from = topDown ? height + offset.y - view.height : bottom;
        to = from + view.height;
    }
    const auto first = std::upper_bound(edges.begin(), edges.end(), from);
    const auto last = std::lower_bound(edges.begin(), edges.end(), to);
    const int count = static_cast<int>(edges.size()) - 1;
    return {std::clamp(static_cast<int>(first - edges.begin()) - 1, 0, count),
            std::clamp(static_cast<int>(last - edges.begin()), 0, count)};
}

void TableView::showRows() {
    if (edges.empty()) return;
    const auto [first, last] = rowsInSight();
    std::vector<int> gone;
    for (const auto& [row, cell] : cells) {
        // A row whose widget holds the finger stays, or the drag would end with it.
        if ((row < first || row >= last) && !isHeldWithin(cell)) gone.push_back(row);
    }
    for (int row : gone) hideRow(row);
    for (int row = first; row < last; ++row) {
        if (!cells.contains(row)) showRow(row);
    }
}

void TableView::showRow(int row) {
    TableCell* cell = source->tableCellAtIndex(this, row);
    if (!cell) return;
    cell->index = row;
    cell->setAnchorPoint({0, 0});
    cell->setContentSize(source->tableCellSizeForIndex(this, row));
    cell->setPosition(placeOf(row));
    if (!cell->getParent()) addChild(cell);
    cells[row] = cell;
}

void TableView::hideRow(int row) {
    const Ref<TableCell> cell = cells[row];
    cells.erase(row);
    cell->removeFromParentAndCleanup(false);
    freeCells.push_back(cell);
}

void TableView::onMoved() {
    if (!loaded) return;
    showRows();
    if (delegate) delegate->scrollViewDidScroll(this);
    ScrollView::onMoved();
}

// --- Fingers ---

void TableView::onFinger(Vec2 world) {
    const Vec2 at = getInnerContainer()->toLocal(world);
    const bool horizontal = getDirection() == Way::horizontal;
    for (const auto& [row, cell] : cells) {
        const Vec2 place = placeOf(row);
        const float length = edges[row + 1] - edges[row];
        const float distance = horizontal ? at.x - place.x : at.y - place.y;
        if (distance < 0 || distance >= length) continue;
        pressed = cell;
        if (delegate) delegate->tableCellHighlight(this, cell);
        return;
    }
}

void TableView::onFingerLost() {
    const Ref<TableCell> cell = pressed;
    pressed = nullptr;
    if (cell && delegate) delegate->tableCellUnhighlight(this, cell);
}

void TableView::onTap() {
    const Ref<TableCell> cell = pressed;
    onFingerLost();
    if (cell && delegate) delegate->tableCellTouched(this, cell);
}

}  // namespace engine
