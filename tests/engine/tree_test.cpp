#include "engine/stage.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Witness : Node {
    std::string* story;
    Fn<> onComing;

    Witness(Str name, std::string* story) : story(story) { setName(name); }
    void onEnter() override {
        Node::onEnter();
        *story += "+" + getName();
        if (onComing) onComing();
    }
    void onEnterTransitionDidFinish() override {
        Node::onEnterTransitionDidFinish();
        *story += "!" + getName();
    }
    void onExit() override {
        Node::onExit();
        *story += "-" + getName();
    }
};

struct TreeTest : Stage {
    std::string story;
};

}  // namespace

TEST_F(TreeTest, ParentsEnterFirstChildrenLeaveFirst) {
    const Ref<Witness> parent = make<Witness>("p", &story);
    const Ref<Witness> child = make<Witness>("c", &story);
    const Ref<Witness> late = make<Witness>("l", &story);
    parent->addChild(child);
    parent->onComing = [&] {
        if (!late->getParent()) parent->addChild(late);
        story += ".";
    };
    scene->addChild(parent);
    EXPECT_EQ(story, "+p.+c+l!p!c!l");

    story.clear();
    parent->removeFromParentAndCleanup(false);
    EXPECT_EQ(story, "-c-l-p");
    story.clear();
    scene->addChild(parent);
    EXPECT_EQ(story, "+p.+c+l!p!c!l") << "each time";
}

TEST_F(TreeTest, ChildrenAreFoundAndOrdered) {
    Node* const root = onScene(make<Node>());
    const auto add = [root](const char* name, int z) {
        Node* const node = make<Node>();
        node->setName(name);
        root->addChild(node, z, z);
        return node;
    };
    Node* const b = add("b", 1);
    add("a", -1);
    add("c", 1);
    const auto order = [root] {
        std::string names;
        for (const auto& child : root->getChildren()) names += child->getName();
        return names;
    };
    EXPECT_EQ(order(), "abc");
    b->setLocalZOrder(5);
    EXPECT_EQ(order(), "acb");

    Sprite* const deep = Sprite::create();
    deep->setName("deep");
    b->addChild(deep);
    EXPECT_EQ(root->getChild("b/deep"), deep);
    EXPECT_EQ(root->getChild<Layer>("b/deep"), nullptr);
    EXPECT_EQ(root->getChild("deep"), nullptr) << "direct children only";
    EXPECT_EQ(root->getChildByTag(-1)->getName(), "a");
    EXPECT_EQ(root->getChildByName("none"), nullptr);

    scene->addChild(b);
    EXPECT_EQ(b->getParent(), root) << "a node with a parent is refused";
    EXPECT_THAT(logged, ElementsAre(HasSubstr("parent already")));
}

TEST_F(TreeTest, PausingStopsTheNodeButNotItsChildren) {
    Node* const parent = onScene(make<Node>());
    Node* const child = make<Node>();
    parent->addChild(child);
    int own = 0;
    int strangers = 0;
    parent->schedule("tick", [&own](float) { ++own; });
    Scheduler::get().schedule(parent, "tick", [&strangers](float) { ++strangers; });
    parent->runAction(moveTo(1, {10, 0}));
    child->runAction(moveTo(1, {10, 0}));
    parent->pause();
    frames(3, 0.5f);
    EXPECT_EQ(own, 0);
    EXPECT_EQ(strangers, 3) << "only a node's own timers are paused";
    EXPECT_EQ(parent->getX(), 0);
    EXPECT_EQ(child->getX(), 10);
    parent->resume();
    frames(3, 0.5f);
    EXPECT_EQ(own, 3);
    EXPECT_EQ(parent->getX(), 10);
}

TEST_F(TreeTest, LeavingPausesAndCleanUpDrops) {
    for (const bool cleanup : {false, true}) {
        int calls = 0;
        const Ref<Node> node = onScene(make<Node>());
        const Ref<Node> child = make<Node>();
        node->addChild(child);
        child->schedule("tick", [&calls](float) { ++calls; });
        director.step(0.1f);
        node->removeFromParentAndCleanup(cleanup);
        director.step(0.1f);
        EXPECT_EQ(calls, 1);
        scene->addChild(node);
        director.step(0.1f);
        EXPECT_EQ(calls, cleanup ? 1 : 2);
        node->removeFromParent();
    }
}

TEST_F(TreeTest, ANodeMayRemoveItselfInAnyCallback) {
    struct Leaver : Node {
        int updates = 0;
        void update(float) override {
            removeFromParent();
            ++updates;
        }
    };
    Leaver* const updated = onScene(make<Leaver>());
    updated->scheduleUpdate();
    Node* const called = onScene(make<Node>());
    called->schedule("once", [called](float) {
        called->removeFromParent();
        called->setTag(3);
    });
    auto* const entering = make<Witness>("e", &story);
    entering->onComing = [entering] { entering->removeFromParent(); };
    scene->addChild(entering);
    EXPECT_EQ(story, "+e-e");
    const Weak<Node> watched[] = {updated, called, entering};
    director.step(0.1f);
    for (const Weak<Node>& node : watched) EXPECT_EQ(node.get(), nullptr);
    EXPECT_TRUE(scene->getChildren().empty());
}

TEST_F(TreeTest, TheLastSceneAskedForFollowsAndHeldNodesOutliveTheOld) {
    const Ref<Node> held = onScene(make<Node>());
    const Weak<Scene> old = scene;
    struct Screen : Node {
        std::string text = "still here";
    };
    auto* const screen = onScene(make<Screen>());
    auto* const listener = make<TouchListener>();
    Scene* second = nullptr;
    std::string after;
    listener->onTouchBegan = [&, screen](Touch&) {
        director.replaceScene(make<Scene>());
        director.replaceScene(second = make<Scene>());
        after = screen->text;
        return true;
    };
    Input::get().add(listener, screen);
    Input::get().touch(TouchType::began, {5, 5});
    EXPECT_EQ(after, "still here");
    EXPECT_EQ(director.getRunningScene(), old.get()) << "until the next frame";
    director.step(0.1f);
    EXPECT_EQ(director.getRunningScene(), second);
    EXPECT_EQ(old.get(), nullptr);
    EXPECT_EQ(held->getParent(), nullptr);
}

TEST_F(TreeTest, PlacesNodesByTheirAnchor) {
    Node* const parent = onScene(make<Node>(), 100, 50);
    parent->setContentSize({200, 100});
    parent->setAnchorPoint({0.5f, 0.5f});
    parent->setScale(2);
    Node* const child = make<Node>();
    child->setContentSize({20, 10});
    child->setPosition(100, 50);
    child->setAnchorPoint({0, 0});
    child->setRotation(90);
    parent->addChild(child);
    const auto expectNear = [](Vec2 a, Vec2 b) { EXPECT_LT((a - b).length(), 1e-3) << a.x << "," << a.y; };
    expectNear(parent->toWorld({0, 0}), {-100, -50});
    expectNear(child->toWorld({20, 0}), {100, 10});
    expectNear(child->toLocal({100, 10}), {20, 0});
    const Rect box = child->getBoundingBox();
    expectNear({box.x, box.y}, {100, 30});
    expectNear({box.width, box.height}, {10, 20});
    parent->setPosition(0, 0);
    expectNear(child->toWorld({20, 0}), {0, -40});
}

TEST_F(TreeTest, ParallaxLayersFollowByTheirShare) {
    auto* const field = onScene(make<ParallaxNode>());
    Node* const layer = make<Node>();
    field->addLayer(layer, 0, {0.5f, 1}, {1000, 0});
    field->setPosition(-300, 0);
    EXPECT_EQ(layer->getX(), 1150);
    field->setScale(2);
    EXPECT_EQ(field->toWorld(layer->getPosition()).x, -300 * 0.5f + 2 * 1000);
    field->offsetOf(layer).x += 100;
    field->setX(-299);
    EXPECT_EQ(layer->getX(), 1100 + 299 / 4.0f);
}
