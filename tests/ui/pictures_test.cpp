#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "screens.h"

namespace {

struct Pictures : ScreenStage {};

}  // namespace

// Two requests for one view: the later one counts, whatever is ready first.
TEST_F(Pictures, TheNewestPictureStays) {
    Files::get().addSearchPath(std::string(BUILD_DIR) + "/content/");
    SpriteFactory& factory = *SpriteFactory::getInstance();
    ImageView* view = onScene(make<ImageView>());
    int done = 0;
    factory.loadTexture(view, "ui/common/tixing.png", [&] { ++done; });
    factory.loadTexture(view, "ui/icon/coin.png", [&] { ++done; });
    factory.loadTexture(view, "");
    factory.loadTexture(view, "ui/nobody/drew/this.png", [&] { ++done; });
    Textures::get().waitForDecoding();
    frame();
    EXPECT_EQ(view->getSprite()->getFrame()->name, "ui/nobody/drew/this.png");
    EXPECT_LE(done, 2);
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
