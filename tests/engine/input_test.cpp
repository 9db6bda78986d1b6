#include "engine/stage.h"

using namespace engine;

namespace {

struct InputTest : Stage {
    std::string heard;

    TouchListener* listener(const char* name, bool claims = true, bool swallows = false) {
        auto* const made = make<TouchListener>();
        made->onTouchBegan = [=, this](Touch&) {
            heard += name;
            return claims;
        };
        made->onTouchMoved = [=, this](Touch&) { heard += std::string(name) + "m"; };
        made->onTouchEnded = [=, this](Touch&) { heard += std::string(name) + "e"; };
        made->onTouchCancelled = [=, this](Touch&) { heard += std::string(name) + "c"; };
        made->setSwallowTouches(swallows);
        listeners.push_back(made);
        return made;
    }

    std::string touch(TouchType type, int finger = 0) {
        if (type == TouchType::began) Input::get().letAllGo();
        heard.clear();
        Input::get().touch(type, {1, 2}, finger);
        return heard;
    }

    void TearDown() override {
        for (const auto& made : listeners) Input::get().remove(made);
        Stage::TearDown();
    }

    std::vector<Ref<TouchListener>> listeners;
};

}  // namespace

TEST_F(InputTest, AsksByPriorityThenTopmostFirst) {
    Node* const below = onScene(make<Node>());
    Node* const above = onScene(make<Node>());
    Node* const child = make<Node>();
    below->addChild(child);
    Input::get().add(listener("after"), 1);
    Input::get().add(listener(" below "), below);
    Input::get().add(listener(" child"), child);
    Input::get().add(listener("above"), above);
    Input::get().add(listener("second "), -128);
    Input::get().add(listener("first "), -129);
    EXPECT_EQ(touch(TouchType::began), "first second above child below after");
    below->setGlobalZOrder(1);
    EXPECT_EQ(touch(TouchType::began), "first second  below above childafter");
    above->setVisible(false);
    EXPECT_EQ(touch(TouchType::began), "first second  below above childafter") << "hidden nodes hear it, too";
    child->pause();
    above->removeFromParent();
    EXPECT_EQ(touch(TouchType::began), "first second  below after");
}

TEST_F(InputTest, OnlyClaimersFollowTheFinger) {
    Node* const node = onScene(make<Node>());
    Input::get().add(listener("a", false), -3);
    Input::get().add(listener("b"), -2);
    Input::get().add(listener("c", true, true), node);
    Input::get().add(listener("d"), 1);
    EXPECT_EQ(touch(TouchType::began), "abc") << "swallowed by c";
    EXPECT_EQ(touch(TouchType::moved), "bmcm");
    EXPECT_EQ(touch(TouchType::moved, 7), "") << "another finger";
    node->pause();
    EXPECT_EQ(touch(TouchType::cancelled), "bc");
    EXPECT_EQ(touch(TouchType::ended), "") << "over already";
    node->resume();
    touch(TouchType::began, 1);
    heard.clear();
    Input::get().touch(TouchType::began, {}, 1);
    EXPECT_EQ(heard, "bcccabc") << "an end that got lost";
}

TEST_F(InputTest, ListenersMayGoInTheMiddle) {
    Node* const node = onScene(make<Node>());
    auto* const first = listener("a");
    auto* const second = listener("b");
    first->onTouchBegan = [this, second, first](Touch&) {
        Input::get().remove(second);
        Input::get().remove(first);
        heard += "a";
        return true;
    };
    Input::get().add(first, -1);
    Input::get().add(second, node);
    EXPECT_EQ(touch(TouchType::began), "a");
    EXPECT_EQ(touch(TouchType::ended), "");
}

TEST_F(InputTest, KeysAndTextReachWhoListens) {
    Node* const node = onScene(make<Node>());
    auto* const keys = make<KeyListener>();
    keys->onKeyPressed = [this](int code) { heard += "+" + std::to_string(code); };
    keys->onKeyReleased = [this](int code) { heard += "-" + std::to_string(code); };
    Input::get().add(keys, node);
    Input::get().key(keyLeft, true);
    Input::get().key(keyLeft, false);
    node->pause();
    Input::get().key(keyBack, true);
    Input::get().key(keyBack, false);
    EXPECT_EQ(heard, "+26-26");

    heard.clear();
    Input::get().setTypingListener(this, [this](Str text) { heard += text; });
    Input::get().type("é");
    Input::get().endTyping(node);
    Input::get().type("\b");
    Input::get().endTyping(this);
    Input::get().type("x");
    EXPECT_EQ(heard, "é\b");

    heard.clear();
    node->resume();
    Input::get().setTypingListener(this, [this](Str text) { heard += text; });
    for (const int code : std::vector<int>{keyBack, '\r'}) Input::get().key(code, true);
    EXPECT_EQ(heard, "+6+13") << "keys without a letter are heard also while somebody types";
    Input::get().endTyping(this);
}

TEST_F(InputTest, AKeyWhoseReleaseGotLostIsWellAgain) {
    enum { arrow = 79, letter = 7 };  // two ways to the right
    auto* const keys = make<KeyListener>();
    keys->onKeyPressed = [this](int) { heard += "+"; };
    keys->onKeyReleased = [this](int) { heard += "-"; };
    Input::get().add(keys, onScene(make<Node>()));
    Input::get().key(keyRight, true, arrow);
    Input::get().key(keyRight, true, letter);
    Input::get().key(keyRight, false, arrow);
    EXPECT_EQ(heard, "++") << "the other still leads there";
    Input::get().key(keyRight, true, letter);
    Input::get().key(0, false, letter);  // the keyboard speaks another language by now
    EXPECT_EQ(heard, "++-+-") << "after its next press";
    EXPECT_FALSE(Input::get().isKeyDown(keyRight));

    Input::get().key(keyRight, true, arrow);
    Input::get().noteFrame(1);
    EXPECT_EQ(Input::get().secondsAtRest(), 0);
    Input::get().noteFrame(5);
    EXPECT_GT(Input::get().secondsAtRest(), 0.6f) << "no hand presses for so long";
    Input::get().letAllGo();
    EXPECT_FALSE(Input::get().isKeyDown(keyRight)) << "in the background nobody hears of its release";
}
