#include "Classes/UI/hands_at_rest.h"

#include <algorithm>
#include <limits>

#include "Classes/Utils/staging.h"

using namespace engine;

void onceHandsRest(Node* node, float seconds, Fn<> act) {
    static constexpr float rest = 0.6f;
    constexpr int inFrontOfAll = std::numeric_limits<int>::max();
    const auto left = std::make_shared<float>(seconds);
    const auto waitOn = [left] { *left = std::max(*left, rest); };

    Node* ear = make<Node>();
    node->addChild(ear, inFrontOfAll);
    auto* fingers = make<TouchListener>();
    fingers->onTouchBegan = [waitOn](Touch&) {
        waitOn();
        return false;
    };
    Input::get().add(fingers, ear);
    auto* keys = make<KeyListener>();
    keys->onKeyPressed = [waitOn](int) { waitOn(); };
    Input::get().add(keys, ear);
    ear->schedule("rest", [ear, left, waitOn, act = std::move(act)](float dt) {
        if (Input::get().isHeld()) return waitOn();
        if ((*left -= dt) > 0) return;
        const Ref<Node> kept = ear;
        ear->removeFromParent();
        act();
    });
}

void coverUntilHandsRest(Node* screen) {
    constexpr float firstLook = 1;
    Panel* cover = make<Panel>();
    cover->setTouchEnabled(true);
    screen->addChild(cover, std::numeric_limits<int>::max());
    coverWindow(cover);
    onceHandsRest(screen, firstLook, [cover] { cover->removeFromParent(); });
}
