#include "Classes/UI/hands_at_rest.h"

#include <limits>

#include "Classes/Utils/cover.h"
#include "Classes/Utils/staging.h"

using namespace engine;

namespace {

// Stands in a thing as long as that is told of.
struct Words : Node {
    static constexpr const char* name = "words";

    explicit Words(Fn<bool> tell) : tell(std::move(tell)) { setName(name); }

    void onEnter() override {
        Node::onEnter();
        fingers->onTouchBegan = [this](Touch& touch) {  // the thing itself hears of its own
            if (!static_cast<Widget*>(getParent())->isTouchedAt(touch.now)) removeFromParent();
            return false;
        };
        Input::get().add(fingers, std::numeric_limits<int>::min());
        const auto keys = Ref<KeyListener>::adopt(new KeyListener);
        keys->onKeyPressed = [this](int key) {
            if (key != '\r' && key != keyFire && key != keyBack) removeFromParent();
        };
        Input::get().add(keys, this);
        place = sight::middleOf(*getParent());
        scheduleUpdate();
        tell(true);
    }
    void update(float) override {
        constexpr float away = 20;  // with its list, which is swiped
        if ((sight::middleOf(*getParent()) - place).length() > away) removeFromParent();
    }
    void onExit() override {
        Input::get().remove(fingers);
        tell(false);
        Node::onExit();
        removeFromParent();  // a row may come back
    }

    const Fn<bool> tell;
    const Ref<TouchListener> fingers = Ref<TouchListener>::adopt(new TouchListener);
    bool isRead = false;
    Vec2 place;
};

}  // namespace

void onceHandsRest(Node* node, float seconds, Fn<> act) {
    constexpr float rest = 0.6f;
    Node* wait = make<Node>();
    node->addChild(wait);
    wait->schedule("rest", [wait, act = std::move(act), left = seconds](float dt) mutable {
        if ((left -= dt) > 0 || Input::get().secondsAtRest() < rest) return;
        const Ref<Node> kept = wait;
        wait->removeFromParent();
        act();
    });
}

void coverUntilHandsRest(Node* screen) {
    constexpr float firstLook = 1.2f;
    Panel* cover = make<Panel>();
    cover->setTouchEnabled(true);
    screen->addChild(cover, std::numeric_limits<int>::max());
    coverWindow(cover);
    onceHandsRest(screen, firstLook, [cover] { cover->removeFromParent(); });
}

void tellUntilNextPress(Widget& thing, TouchType type, const Fn<bool>& tell) {
    auto* words = static_cast<Words*>(thing.getChildByName(Words::name));
    if (type == TouchType::began && !words) return thing.addChild(make<Words>(tell));
    if (!words || type == TouchType::moved || type == TouchType::began) return;
    if (type == TouchType::cancelled || std::exchange(words->isRead, true)) words->removeFromParent();
}

bool stopTelling() {
    for (Node* node : sight::shownNodes()) {
        if (!dynamic_cast<Words*>(node)) continue;
        node->removeFromParent();
        return true;
    }
    return false;
}
