#pragma once

#include <algorithm>

#include "Classes/UI/Rows.h"

// Scrolls a vertical list until a row is wholly in sight, as the tutorial needs it. Null when there is no such row.
template <class Row, class Item>
Row* revealRow(Rows<Row, Item>& rows, int index) {
    if (index < 0 || index >= rows.getCount()) return nullptr;
    TableView& view = *rows.view();
    const float all = view.getInnerContainerSize().height, seen = view.getViewSize().height;
    const float height = all / float(rows.getCount());
    if (all > seen)
        view.setContentOffset({0, std::min(0.f, seen - all + ((index + 1) * height > seen ? index * height : 0))});
    const TableCell* cell = view.getCell(index);
    return cell ? cell->getChild<Row>("row") : nullptr;
}
