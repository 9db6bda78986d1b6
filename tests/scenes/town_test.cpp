// The town of the sample game under a finger.
#include "Classes/Scene/Town.h"

#include "Classes/Utils/UITools.h"
#include "engine/finger.h"
#include "engine/widgets/wheel.h"

using namespace testing;

namespace {

constexpr const char* gate = "EventChooseLevelPage";
constexpr const char* shop = "EventTraderEntrancePage";

struct TheTown : FingerStage {
    SceneConfig config;
    Town* town = nullptr;
    std::vector<std::string> raised;
    Listeners listeners;

    void SetUp() override {
        FingerStage::SetUp();
        Files::get().setSearchPaths({SOURCE_DIR "/build/content/", SOURCE_DIR "/content/"});
        std::string music;
        ASSERT_TRUE(config.readTown("scene/json/map_main_scene.json", music));
        for (const char* tag : {gate, shop}) listeners.add(tag, [this](Event& e) { raised.push_back(e.getName()); });
    }

    void build(const std::vector<std::string>& hidden = {}) {
        town = onScene(make<Town>(config, hidden));
        Town::leftAt.reset();
        town->jumpToStart();
        frame();
    }
    SceneFunctionEnter& planOf(const char* tag) {
        for (SceneLayer& layer : config.layers)
            for (SceneFunctionEnter& plan : layer.functionEnters)
                if (plan.tag == tag) return plan;
        std::abort();
    }
    Node* entrance(const char* tag) { return KLUIHelper::seekNodeByName(town, tag); }
    Vec2 doorOf(const char* tag) {
        Node* door = KLUIHelper::seekNodeByName(entrance(tag), "door");
        return door->toWorld({door->getContentSize().width / 2, door->getContentSize().height / 2});
    }
    std::string animationOf(const char* tag) {
        auto* building = dynamic_cast<SkeletonNode*>(entrance(tag)->getChildren().front().get());
        return building->getState()->getCurrent(0)->animation->name;
    }
    void pass(float seconds) {
        for (int i = 0; i < seconds * 20; ++i) frame(0.05f);
    }
};

}  // namespace

TEST_F(TheTown, ATapOpensAnEntranceAndASwipeScrollsTheLayersEachByItsShare) {
    config.layers[0].tag = 1;  // the sky
    config.layers[1].tag = 2;  // far roofs
    build();
    tap(doorOf(gate));
    EXPECT_THAT(raised, ElementsAre(gate));

    const auto xOf = [this](int layer) { return KLUIHelper::seekNodeByTag(town, layer)->toWorld({}).x; };
    const float roofs = xOf(2);
    const Vec2 door = doorOf(gate);
    swipe(door, door + Vec2(200, 0));
    const float moved = doorOf(gate).x - door.x;
    EXPECT_NEAR(moved, 200, 25);
    EXPECT_NEAR(xOf(2) - roofs, moved / 4, 1);
    EXPECT_NEAR(xOf(1), 0, 0.01);
    EXPECT_THAT(raised, SizeIs(1));

    town->scrollToPercent(town->getPercent().x + 5, 0, 0.8f);
    pass(0.2f);
    tap(doorOf(gate));
    EXPECT_THAT(raised, SizeIs(1)) << "that only stops it";
    tap(doorOf(gate));
    EXPECT_THAT(raised, SizeIs(2));
}

TEST_F(TheTown, ASignLeadsWhereItSaysAndTheWheelMovesTheStreet) {
    build();
    constexpr const char* lottery = "EventTimeMachineEntrancePage";
    EXPECT_LT(doorOf(lottery).x, 0);
    for (const SceneLayer& layer : config.layers)
        for (const SceneLayerImage& image : layer.images)
            if (!image.leadsTo.empty()) tap(entrance(gate)->getParent()->toWorld({image.x + 100, image.y + 50}));
    pass(1);
    EXPECT_GT(doorOf(lottery).x, 0);

    const float before = doorOf(lottery).x;
    turnWheel(*scene, {960, 700}, {0, -1});
    EXPECT_LT(doorOf(lottery).x, before);
}

TEST_F(TheTown, OneFingerAtATimeAndNoneIsLeftHanging) {
    build();
    Input::get().touch(TouchType::began, doorOf(gate), 0);
    Input::get().touch(TouchType::began, doorOf(shop), 1);
    Input::get().touch(TouchType::ended, doorOf(shop), 1);
    EXPECT_THAT(raised, IsEmpty());

    town->removeFromParent();  // with the first finger still down
    Input::get().letAllGo();
    build();
    tap(doorOf(shop));
    EXPECT_THAT(raised, ElementsAre(shop));
}

TEST_F(TheTown, ALabelIsTappedLikeItsDoor) {
    planOf(gate).labelSkeletonId = planOf(shop).skeletonId;
    planOf(gate).labelAnimation = "stand";
    planOf(gate).labelScale = 0.3f;
    planOf(gate).nameY = 600;
    build();
    const Vec2 label = entrance(gate)->getChildren().front()->toWorld({0, 630});
    swipe(label, label + Vec2(60, 0));
    EXPECT_THAT(raised, IsEmpty());
    pass(2);
    tap(entrance(gate)->getChildren().front()->toWorld({0, 630}));
    EXPECT_THAT(raised, ElementsAre(gate));
}

TEST_F(TheTown, AnEntranceStirsNowAndThenUnlessSomethingSpecialIsOn) {
    planOf(gate).interval = 2;
    planOf(gate).specialEventHappen = "feast";
    planOf(gate).specialEventDisappear = "feastOver";
    build();
    pass(1.8f);
    EXPECT_EQ(animationOf(gate), "stand");
    pass(0.4f);
    EXPECT_EQ(animationOf(gate), "idle");
    pass(1.2f);
    EXPECT_EQ(animationOf(gate), "stand");

    Events::get().dispatch("feast");
    tap(doorOf(gate));
    EXPECT_EQ(animationOf(gate), "click");
    pass(3);
    EXPECT_EQ(animationOf(gate), "special");
    Events::get().dispatch("feastOver");
    EXPECT_EQ(animationOf(gate), "stand");
}

TEST_F(TheTown, EntrancesThatAreBarredOrBrokenAreLeftOutAndHiddenOnesTakeNoTap) {
    planOf("EventEquipEntrancePage").skeletonId = 999999;
    build({shop});
    EXPECT_FALSE(entrance(shop));
    EXPECT_FALSE(entrance("EventEquipEntrancePage"));
    town->setNotice(planOf(shop).noticeEvent, true);

    town->setNotice(planOf(gate).noticeEvent, true);
    EXPECT_TRUE(entrance(gate)->getChildByName("noticeIcon")->isShown());
    town->setEntranceVisible(planOf(gate).noticeEvent, false);
    tap(doorOf(gate));
    EXPECT_THAT(raised, IsEmpty());
}

TEST_F(TheTown, ShowsBothEndsAndComesBack) {
    build();
    bool isBack = false;
    town->showAround([&isBack] { isBack = true; });
    pass(0.55f);
    EXPECT_NEAR(town->getPercent().x, 0, 5);
    pass(1.5f);
    EXPECT_NEAR(town->getPercent().x, 100, 8);
    EXPECT_FALSE(isBack);
    pass(0.7f);
    EXPECT_NEAR(town->getPercent().x, config.initPosX, 0.1);
    EXPECT_TRUE(isBack);
}

TEST_F(TheTown, OpensWhereThePlayerLeftIt) {
    build();
    town->jumpToPercent(20, 0);
    const float door = doorOf(gate).x;
    town->removeFromParent();
    town = onScene(make<Town>(config, std::vector<std::string>()));
    town->jumpToStart();
    frame();
    EXPECT_NEAR(doorOf(gate).x, door, 1);
}
