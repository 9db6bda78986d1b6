#include "Classes/UI/keys.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>

#include "Classes/UI/KeyRing.h"
#include "Classes/Utils/cover.h"
#include "engine/widgets/key_mark.h"
#include "engine/widgets/tree.h"

using namespace engine;

namespace {

// A text only says where to tap; a button must take the tap itself.
bool mayBePressed(const Widget& widget) {
    return sight::takesTouches(widget) || (widget.isEnabled() && !dynamic_cast<const Button*>(&widget));
}

// Where a finger would have to tap; nothing while that is covered.
std::optional<Vec2> placeOf(const KeyMark& mark, const std::vector<Node*>& shown) {
    if (const auto* widget = dynamic_cast<const Widget*>(mark.getParent()))
        return mayBePressed(*widget) ? sight::openPlaceOf(*widget, shown) : std::nullopt;
    const Vec2 place = mark.toWorld({});
    return sight::isBehindAnother(mark, place, shown) ? std::nullopt : std::optional(place);
}

bool isArrow(int key) { return key >= keyLeft && key <= keyDown; }

struct Press {
    const Node* button;
    Vec2 place;
};

// In front first.
std::vector<Press> openFor(int key) {
    const std::vector<Node*> shown = sight::shownNodes();
    std::vector<Press> open;
    for (const Node* node : shown | std::views::reverse) {
        const auto* mark = dynamic_cast<const KeyMark*>(node);
        if (!mark || std::ranges::count(mark->keys, key) == 0) continue;
        if (const std::optional<Vec2> place = placeOf(*mark, shown)) open.push_back({mark->getParent(), *place});
    }
    return open;
}

bool isReadBefore(const Press& a, const Press& b) {
    constexpr float line = 20;
    return std::abs(a.place.y - b.place.y) > line ? a.place.y > b.place.y : a.place.x < b.place.x;
}

void listenToKeys(Node* node, Fn<int> onPressed, Fn<int> onReleased) {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = std::move(onPressed);
    keys->onKeyReleased = std::move(onReleased);
    Input::get().add(keys, node);
}

// The front one, and of a list's rows the first.
std::optional<Press> frontFor(int key) {
    std::vector<Press> open = openFor(key);
    if (open.empty()) return {};
    // The rows of a list have buttons of one name.
    const std::string name = open.front().button->getName();
    if (name.empty()) open.resize(1);
    std::erase_if(open, [&](const Press& other) { return other.button->getName() != name; });
    return *std::ranges::min_element(open, isReadBefore);
}

void tapAt(Vec2 place, int key) {
    for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, place, -key);
}

// What only shows where to tap, as the guide's sheets do, has heard Space itself.
bool pressPagesButton() {
    const std::optional<Press> front = frontFor('\r');
    if (!front || !dynamic_cast<const Widget*>(front->button)) return false;
    tapAt(front->place, keyFire);
    return true;
}

}  // namespace

std::optional<Vec2> placeForKey(int key) {
    const std::optional<Press> front = frontFor(key);
    return front ? std::optional(front->place) : std::nullopt;
}

// The guide puts its mark to sleep there.
std::optional<Vec2> placeOfPaidAdvice() {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return {};
    for (const Node* node : NodeTree::inDrawingOrder(*scene)) {
        const auto* mark = dynamic_cast<const KeyMark*>(node);
        const Node* parent = node->getParent();
        if (mark && !mark->isVisible() && parent->isShown() && std::ranges::count(mark->keys, '\r'))
            return mark->toWorld({});
    }
    return {};
}

bool liesInFront(const Node& node) {
    const Size window = Director::get().getWindowSize();
    const Node* front = sight::takerAt({window.width / 2, window.height / 2}, sight::shownNodes());
    return !front || sight::isWithin(front, node);
}

bool pressByKey(int key) {
    const std::optional<Vec2> place = placeForKey(key);
    if (place) tapAt(*place, key);
    return place.has_value();
}

// Where nobody fights, Space is Enter's twin, and does what the guide's hand points at even when that pays.
void goOnByKeys(Node* node, std::function<bool()> isTaken, Fn<> otherwise) {
    const auto goOn = [isTaken = std::move(isTaken), otherwise = std::move(otherwise)](int key) {
        const bool isFree = !isTaken || !isTaken();
        if (isArrow(key)) return KeyRing::onArrow(key, isFree);
        const bool isEnter = key == '\r';
        if ((!isEnter && key != keyFire) || !isFree || KeyRing::press(key) || pressByKey(key)) return;
        if (!isEnter && (isTaken || pressPagesButton())) return;
        const bool isAdvised = placeOfPaidAdvice().has_value();
        if (KeyRing::showPaidAdvice()) {
            if (!isEnter && isAdvised) KeyRing::press(key);
        } else if (otherwise) {
            otherwise();
        }
    };
    listenToKeys(node, goOn, [](int key) {
        if (key == '\r' || key == keyFire) KeyRing::letGo();
    });
}

void goBackByKey(Node* node, Fn<> leave) {
    const auto goBack = [node, leave = std::move(leave)](int key) {
        if (key == keyBack && !pressByKey(key) && node->isShown() && liesInFront(*node)) leave();
    };
    listenToKeys(node, {}, goBack);
}
