#include "Classes/UI/KeyRing.h"

#include <algorithm>
#include <cmath>

#include "Classes/UI/hands_at_rest.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/cover.h"

using namespace engine;

namespace {

constexpr float secondsBetweenLooks = 0.1f;
constexpr float secondsToScroll = 0.2f;
constexpr float margin = 10;
constexpr float shareOfBackdrop = 0.5f;  // of the window: whatever is larger only closes what lies before it

Vec2 windowMiddle() {
    const Size window = Director::get().getWindowSize();
    return {window.width / 2, window.height / 2};
}

bool isChoice(const Widget& widget) {
    if (!sight::takesTouches(widget) || dynamic_cast<const ScrollView*>(&widget)) return false;
    const Size window = Director::get().getWindowSize();
    const Size size = widget.getContentSize();
    const Rect area = sight::inWorld(widget, {0, 0, size.width, size.height});
    return (widget.hasListener() || dynamic_cast<const TextField*>(&widget)) &&
           area.width * area.height < shareOfBackdrop * window.width * window.height;
}

std::vector<Widget*> choices() {
    const std::vector<Node*> shown = sight::shownNodes();
    std::vector<Widget*> open;
    for (Node* node : shown) {
        auto* widget = dynamic_cast<Widget*>(node);
        if (widget && isChoice(*widget) && sight::openPlaceOf(*widget, shown)) open.push_back(widget);
    }
    return open;
}

// What lies straight on is nearer than what lies aside. Negative: it doesn't lie that way.
float distance(Vec2 from, Vec2 to, Vec2 way, float steepest) {
    const Vec2 by = to - from;
    const float along = by.x * way.x + by.y * way.y;
    const float aside = std::abs(by.x * way.y) + std::abs(by.y * way.x);
    return along < margin || along < steepest * aside ? -1 : along + 2 * aside;
}

ScrollView* viewAround(Node* node, Vec2 way) {
    for (; node; node = node->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(node);
        if (view && view->getDirection() != (way.x != 0 ? Way::vertical : Way::horizontal)) return view;
    }
    return nullptr;
}

}  // namespace

bool KeyRing::init() {
    setVisible(false);
    SpriteFactory::getInstance()->loadTexture(this, "kit/key-ring.png");
    setInsets({20, 20, 20, 20});
    setNineSlice(true);
    place = windowMiddle();

    // Whoever comes from a fight still walks and fires.
    onceHandsRest(this, 0.6f, [this] {
        auto* keys = make<KeyListener>();
        keys->onKeyPressed = [this](int key) { onKey(key); };
        Input::get().add(keys, this);
    });
    auto* fingers = make<TouchListener>();
    fingers->onTouchBegan = [this](Touch& touch) {
        if (touch.finger >= 0) setVisible(false);
        return false;
    };
    Input::get().add(fingers, this);
    scheduleUpdate();
    return true;
}

void KeyRing::onKey(int key) {
    if (key == keyFire && isVisible()) return tap();
    if (key == keyLeft) move({-1, 0});
    if (key == keyRight) move({1, 0});
    if (key == keyUp) move({0, 1});
    if (key == keyDown) move({0, -1});
}

void KeyRing::move(Vec2 way) {
    const std::vector<Widget*> all = choices();
    for (const float steepest : {0.8f, 0.25f}) {
        Widget* next = nullptr;
        float least = 0;
        for (Widget* choice : all) {
            const float far = choice == target ? -1 : distance(place, sight::middleOf(*choice), way, steepest);
            if (far < 0 || (next && far >= least)) continue;
            next = choice;
            least = far;
        }
        if (next) return layOn(next);
    }
    if (isVisible()) return scroll(way);
    // A page that has just opened has all of its things on the other side.
    const auto nearest = std::ranges::min_element(
        all, {}, [this](const Widget* choice) { return (sight::middleOf(*choice) - place).length(); });
    if (nearest != all.end()) layOn(*nearest);
}

void KeyRing::scroll(Vec2 way) {
    ScrollView* view = viewAround(target.get(), way);
    if (!view) return;
    const Size inner = view->getInnerContainerSize();
    const Size outer = view->getContentSize();
    const Vec2 hidden{inner.width - outer.width, inner.height - outer.height};
    const Vec2 now = view->getPercent();
    const auto turned = [](float percent, float by, float page, float rest) {
        return rest <= 0 ? percent : std::clamp(percent + 60 * by * page / rest, 0.0f, 100.0f);
    };
    const Vec2 then{turned(now.x, way.x, outer.width, hidden.x), turned(now.y, -way.y, outer.height, hidden.y)};
    if ((then - now).length() >= 0.5f) view->scrollToPercent(then.x, then.y, secondsToScroll, false);
}

void KeyRing::layOn(Widget* widget) {
    target = widget;
    setVisible(true);
    sinceLook = secondsBetweenLooks;
    update(0);
}

void KeyRing::update(float dt) {
    if (!isVisible()) return;
    if (!target || !target->isShown()) return setVisible(false);
    const Size size = target->getContentSize();
    const Rect area = sight::inWorld(*target, {0, 0, size.width, size.height});
    place = {area.x + area.width / 2, area.y + area.height / 2};
    setScale(2);
    setContentSize({(area.width + 2 * margin) / 2, (area.height + 2 * margin) / 2});
    setPosition(getParent()->toLocal(place));
    if ((sinceLook += dt) < secondsBetweenLooks) return;
    sinceLook = 0;
    if (sight::takesTouches(*target) && sight::openPlaceOf(*target, sight::shownNodes())) return;
    setVisible(false);
    place = windowMiddle();  // a page has opened over it
}

void KeyRing::tap() const {
    const auto at = target ? sight::openPlaceOf(*target, sight::shownNodes()) : std::nullopt;
    if (!at) return;
    for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, *at, -keyFire);
}
