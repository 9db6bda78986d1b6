#include "Classes/UI/keys.h"

#include <algorithm>
#include <optional>
#include <ranges>

#include "Classes/Utils/cover.h"
#include "engine/widgets/key_mark.h"

using namespace engine;

namespace {

// A text only says where to tap; a button must take the tap itself.
bool mayBePressed(const Widget& widget) {
    return sight::takesTouches(widget) || (widget.isEnabled() && !dynamic_cast<const Button*>(&widget));
}

// The middle, or a place near the edge: a shade has its panel before it.
std::optional<Vec2> openPlaceOf(const Widget& widget, const std::vector<Node*>& shown) {
    static constexpr float shares[] = {0.5f, 0.02f, 0.98f, 0.25f, 0.75f};
    const Size window = Director::get().getWindowSize();
    const Rect area = sight::inWorld(widget, widget.getTouchArea());
    const Vec2 low{std::max(area.x, 0.0f), std::max(area.y, 0.0f)};
    const Vec2 high{std::min(area.x + area.width, window.width), std::min(area.y + area.height, window.height)};
    if (!mayBePressed(widget) || high.x < low.x || high.y < low.y) return {};
    for (const float up : shares) {
        for (const float right : shares) {
            const Vec2 place{low.x + (high.x - low.x) * right, low.y + (high.y - low.y) * up};
            if (!widget.isClippedAt(place) && !sight::isBehindAnother(widget, place, shown)) return place;
        }
    }
    return {};
}

// Where a finger would have to tap; nothing while that is covered.
std::optional<Vec2> placeOf(const KeyMark& mark, const std::vector<Node*>& shown) {
    if (const auto* widget = dynamic_cast<const Widget*>(mark.getParent())) return openPlaceOf(*widget, shown);
    const Vec2 place = mark.toWorld({});
    return sight::isBehindAnother(mark, place, shown) ? std::nullopt : std::optional(place);
}

void listenToKeys(Node* node, Fn<int> onPressed, Fn<int> onReleased) {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = std::move(onPressed);
    keys->onKeyReleased = std::move(onReleased);
    Input::get().add(keys, node);
}

}  // namespace

bool pressByKey(int key) {
    const std::vector<Node*> shown = sight::shownNodes();
    for (const Node* node : shown | std::views::reverse) {
        const auto* mark = dynamic_cast<const KeyMark*>(node);
        if (!mark || std::ranges::count(mark->keys, key) == 0) continue;
        const std::optional<Vec2> place = placeOf(*mark, shown);
        if (!place) continue;
        for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, *place, -key);
        return true;
    }
    return false;
}

void goOnByKeys(Node* node, std::function<bool()> isFiring) {
    const auto goOn = [isFiring = std::move(isFiring)](int key) {
        if (key == '\r' || (key == keyFire && !(isFiring && isFiring()))) pressByKey(key);
    };
    listenToKeys(node, goOn, {});
}

void goBackByKey(Node* node, Fn<> leave) {
    const auto goBack = [node, leave = std::move(leave)](int key) {
        if (key != keyBack || pressByKey(key) || !node->isShown()) return;
        const Size window = Director::get().getWindowSize();
        const Node* front = sight::takerAt({window.width / 2, window.height / 2}, sight::shownNodes());
        if (!front || sight::isWithin(front, *node)) leave();
    };
    listenToKeys(node, {}, goBack);
}
