#include <rapidjson/document.h>

#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "screens.h"

namespace {

struct Pictures : ScreenStage {};

}  // namespace

// Two requests for one view: the later one counts, whatever is ready first.
TEST_F(Pictures, TheNewestPictureStays) {
    useContent();
    SpriteFrames::get().removeUnused();  // those of the run before
    SpriteFactory factory;
    ImageView* view = onScene(make<ImageView>());
    int done = 0;
    factory.loadTexture(view, "ui/adventure/trial_wuli.png", [&] { ++done; });
    ASSERT_EQ(done, 0) << "its sheet is still to be loaded";
    factory.addSpriteFrames("ui/common/tixing.png");
    factory.loadTexture(view, "ui/common/tixing.png", [&] { ++done; });
    Textures::get().waitForDecoding();
    frame();
    EXPECT_EQ(view->getSprite()->getFrame()->name, "ui/common/tixing.png");
    EXPECT_EQ(done, 2);

    factory.loadTexture(view, "ui/nobody/drew/this.png", [&] { ++done; });
    EXPECT_TRUE(view->getSprite()->getTexture()->standIn);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(view->refCount(), 1);
}

TEST_F(Pictures, JsonBecomesPlainValues) {
    rapidjson::Document json;
    json.Parse(R"({"a": [1, 3000000000, true, null], "b": "first", "b": "second"})");
    const Value value = jsonValueToValue(json);
    std::vector<Value::Kind> kinds;
    for (const Value& element : value["a"].asList()) kinds.push_back(element.kind());
    EXPECT_THAT(kinds, testing::ElementsAre(Value::integer, Value::real, Value::boolean, Value::text));
    EXPECT_EQ(value["b"].asText(), "first");
}

TEST_F(Pictures, NumbersReadWell) {
    EXPECT_EQ(number2EnglishFormat(1234567, ','), "1,234,567");
    EXPECT_EQ(number2EnglishFormat(-123456, ','), "-123,456");
    EXPECT_EQ(number2EnglishFormat(-100, ','), "-100");
}

TEST_F(Pictures, HiddenNoticesComeBackTheNextDay) {
    OptionManager::setIsShowSystemNotice(false);
    OptionManager::readInitValue();
    EXPECT_FALSE(OptionManager::getIsShowSystemNotice());
    clock.advance(86'400);
    OptionManager::readInitValue();
    EXPECT_TRUE(OptionManager::getIsShowSystemNotice());
}

TEST_F(Pictures, QueuedActionsRunOneAFrame) {
    auto* queue = onScene(make<EachFrameAnAction>());
    int ran = 0;
    for (int i = 0; i < 2; ++i) queue->addAnAction([&] { ++ran; });
    frame();
    EXPECT_EQ(ran, 1);
    for (int i = 0; i < 3; ++i) frame();
    queue->addAnAction([&] { ++ran; });
    frame();
    EXPECT_EQ(ran, 3) << "the queue starts again after it had run dry";
}
