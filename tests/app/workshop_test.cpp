#include "app/Launch.h"
#include "app/workshop/checks/screen_check.h"
#include "core/Platform.h"
#include "proto/profile_messages.h"
#include "world/EngineGameWorld.h"

using testing::ElementsAre;
using testing::HasSubstr;

// A scene with a few things put there by hand.
struct Workshop : Launch {
    Scene* scene = nullptr;

    void SetUp() override {
        Launch::SetUp();
        launch();
        Director::get().replaceScene(scene = make<Scene>());
        frames.frame();
    }

    template <class T>
    T* add(T* node, const char* name, Vec2 at) {
        node->setName(name);
        node->setAnchorPoint({0.5f, 0.5f});
        node->setPosition(at);
        scene->addChild(node);
        return node;
    }

    Panel* addTouchable(const char* name, Vec2 at, Size size) {
        Panel* panel = add(make<Panel>(), name, at);
        panel->setContentSize(size);
        panel->setTouchEnabled(true);
        return panel;
    }
};

TEST_F(Workshop, aTourFailsWhereAPlayerWould) {
    addTouchable("open", {200, 200}, {100, 100});
    addTouchable("covered", {600, 200}, {100, 100});
    addTouchable("lid", {600, 200}, {200, 200});
    addTouchable("noisy", {900, 200}, {100, 100})->setClickListener([](Widget*) { logError("a lamp is out"); });
    add(Text::create("Gold: 12,500"), "purse", {200, 600});

    const std::pair<const char*, bool> tours[] = {
        {"tap open", true},
        {"tap covered", false},
        {"tap purse", false},
        {"gone nothing", false},
        {"wait nothing within 1", false},
        {"tap noisy", false},
        {"error lamp is out\ntap noisy", true},
        {"expect purse = 12500\nexpect purse has Gold\nmark purse\nexpect purse same", true},
        {"expect purse > 12500", false},
        {"mark purse\nexpect purse rose", false},
    };
    for (const auto& [tour, endsWell] : tours) EXPECT_EQ(play(tour), endsWell) << tour;
}

TEST_F(Workshop, theCheckFindsPlantedFlaws) {
    add(Button::create(), "plate", {400, 800})->setContentSize({200, 60});
    Text* name = add(Text::create("WWWWWWWWWWWWWWWWWWWW", "", 30), "name", {400, 800});
    add(Text::create("Seven lamps", "", 30), "first", {400, 400});
    Text* second = add(Text::create("Eight gulls", "", 30), "second", {440, 404});
    Panel* speck = addTouchable("speck", {900, 400}, {40, 200});
    EXPECT_THAT(findFlaws(), ElementsAre(HasSubstr("leaves its box"), HasSubstr("meets second"), HasSubstr("speck")));

    name->setBox(190);
    second->setY(460);
    speck->setContentSize({96, 96});
    EXPECT_THAT(findFlaws(), ElementsAre());
}

TEST_F(Workshop, aReplyThatNobodyHandlesIsAnError) {
    qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
    takeErrors();
    auto stray = qd::MessageBarrageSwitch::create(qd::MessageType::reply);
    qd::GameWorld::getInstance()->enqueueMessage(stray, -1);  // to the world, where the account was meant
    frames.frame();
    EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr("nobody handles it")));
}
