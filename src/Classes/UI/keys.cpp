#include "Classes/UI/keys.h"

#include <optional>
#include <ranges>

#include "Classes/Utils/cover.h"
#include "engine/widgets/key_mark.h"

using namespace engine;

namespace {

// A text only says where to tap; a button must take the tap itself.
bool leadsBack(const Node& node) {
    const auto* widget = dynamic_cast<const Widget*>(&node);
    return widget && KeyMark::names(*widget, keyBack) &&
           (sight::takesTouches(*widget) || (widget->isEnabled() && !dynamic_cast<const Button*>(widget)));
}

}  // namespace

bool pressBack() {
    const std::vector<Node*> shown = sight::shownNodes();
    for (const Node* node : shown | std::views::reverse) {
        const auto place =
            leadsBack(*node) ? sight::openPlaceOf(static_cast<const Widget&>(*node), shown) : std::nullopt;
        if (!place) continue;
        for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, *place, -keyBack);
        return true;
    }
    return false;
}

bool liesInFront(const Node& node) {
    const Size window = Director::get().getWindowSize();
    const Node* front = sight::takerAt({window.width / 2, window.height / 2}, sight::shownNodes());
    return !front || sight::isWithin(front, node);
}

void goBackByKey(Node* node, Fn<> leave) {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyReleased = [node, leave = std::move(leave)](int key) {
        if (key == keyBack && !pressBack() && node->isShown() && liesInFront(*node)) leave();
    };
    Input::get().add(keys, node);
}
