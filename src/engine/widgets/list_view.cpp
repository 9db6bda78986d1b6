#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "engine/widgets/list.h"

namespace engine {

// --- ListView ---

void ListView::insertItem(Widget* item, int at) {
    addChild(item);
    if (item->getParent() != getInnerContainer()) return;
    const int count = static_cast<int>(items.size());
    items.emplace(items.begin() + (at < 0 || at > count ? count : at), item);
    placeItems();
}

void ListView::removeItem(int at) {
    const std::vector<Widget*> now = getItems();
    if (at < 0 || at >= static_cast<int>(now.size())) return;
    now[at]->removeFromParent();
    placeItems();
}

void ListView::removeAllItems() {
    for (Widget* item : getItems()) item->removeFromParent();
    placeItems();
}

// An item may have been taken out like any child.
std::vector<Widget*> ListView::getItems() const {
    std::vector<Widget*> present;
    for (const Ref<Widget>& item : items) {
        if (item->getParent() == getInnerContainer()) present.push_back(item);
    }
    return present;
}

void ListView::setMargin(float between) {
    margin = between;
    placeItems();
}

void ListView::setContentSize(const Size& size) {
    ScrollView::setContentSize(size);
    placeItems();
}

void ListView::beforeDrawing() { placeItems(); }

void ListView::placeItems() {
    std::erase_if(items, [this](const Ref<Widget>& item) { return item->getParent() != getInnerContainer(); });
    const bool horizontal = getDirection() == Way::horizontal;
    Size content;
    for (const Ref<Widget>& item : items) {
        const Rect box = item->getBoundingBox();
        content.width = horizontal ? content.width + box.width + margin : std::max(content.width, box.width);
        content.height = horizontal ? std::max(content.height, box.height) : content.height + box.height + margin;
    }
    if (!items.empty()) (horizontal ? content.width : content.height) -= margin;
    if (content != needed) resizeContainer(needed = content);

    const float top = getInnerContainerSize().height;
    float passed = 0;
    for (const Ref<Widget>& item : items) {
        const Rect box = item->getBoundingBox();
        const Vec2 corner = horizontal ? Vec2{passed, top - box.height} : Vec2{0, top - passed - box.height};
        item->setPosition(item->getPosition() + corner - Vec2{box.x, box.y});
        passed += (horizontal ? box.width : box.height) + margin;
    }
}

// --- PageView ---

PageView::PageView() { setDirection(Way::horizontal); }

void PageView::insertPage(Panel* page, int at) {
    addChild(page);
    if (page->getParent() != getInnerContainer()) return;
    const int count = getPageCount();
    pages.emplace(pages.begin() + (at < 0 || at > count ? count : at), page);
    placePages();
}

void PageView::removeAllPages() {
    for (const Ref<Panel>& page : pages) page->removeFromParent();
    pages.clear();
    placePages();
}

int PageView::getPageCount() const { return static_cast<int>(pages.size()); }

Panel* PageView::getPage(int index) const {
    return index >= 0 && index < getPageCount() ? pages[index].get() : nullptr;
}

int PageView::getCurrentPage() const { return current; }

void PageView::scrollToPage(int index) {
    if (index < 0 || index >= getPageCount()) return;
    setContentOffset({-index * getContentSize().width, 0}, true);
}

void PageView::setContentSize(const Size& size) {
    ScrollView::setContentSize(size);
    placePages();
}

void PageView::placePages() {
    const Size view = getContentSize();
    const int kept = std::clamp(current, 0, std::max(0, getPageCount() - 1));
    setInnerContainerSize({view.width * pages.size(), view.height});
    for (int i = 0; i < getPageCount(); ++i) {
        pages[i]->setContentSize(view);
        pages[i]->setAnchorPoint({0, 0});
        pages[i]->setPosition(i * view.width, 0);
    }
    setContentOffset({-kept * view.width, 0});
}

// A swipe turns by one page, however fast it was.
Vec2 PageView::restingOffset(Vec2 target) const {
    const float width = getContentSize().width;
    const float wanted = std::round(static_cast<float>(ratio(-target.x, width)));
    const float next = std::clamp(wanted, current - 1.0f, current + 1.0f);
    return clamped({-next * width, 0});
}

void PageView::onMoved() {
    ScrollView::onMoved();
    const float page = static_cast<float>(ratio(-getContentOffset().x, getContentSize().width));
    const int settled = static_cast<int>(std::round(page));
    if (std::abs(page - settled) > 0.001f || settled == current || !getPage(settled)) return;
    current = settled;
    if (const auto told = onPageTurned) told(this);
    tellEditorListener(turned);
}

}  // namespace engine
