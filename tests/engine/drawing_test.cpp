#include <SDL_image.h>

#include <filesystem>
#include <fstream>

#include "engine/stage.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Looks at what is drawn to memory, half as large as the world.
struct DrawingTest : Stage {
    const std::string shot = (std::filesystem::temp_directory_path() / ("shot" + std::to_string(getpid()))).string();

    static void SetUpTestSuite() {
        Director::get().setSurface(Surface::offscreen);
        Director::get().createWindow("test", 960, 540);
    }
    static void TearDownTestSuite() { Director::get().closeWindow(); }

    void SetUp() override {
        ASSERT_TRUE(director.hasWindow());
        Stage::SetUp();
    }
    void TearDown() override {
        std::filesystem::remove(shot);
        Stage::TearDown();
    }

    // One letter a point: the strongest channels, a dot for black.
    std::string colorsAt(std::initializer_list<Vec2> points) {
        EXPECT_TRUE(director.saveFrame(shot));
        SDL_Surface* const picture = IMG_Load(shot.c_str());
        std::string letters;
        for (const Vec2 point : points) {
            const int x = static_cast<int>(point.x / 2);
            const int y = static_cast<int>((1080 - point.y) / 2);
            const auto* pixel = static_cast<const uint8_t*>(picture->pixels) + y * picture->pitch + x * 3;
            const int bits = (pixel[0] > 100) + 2 * (pixel[1] > 100) + 4 * (pixel[2] > 100);
            letters += ".rgybmcw"[bits];
        }
        SDL_FreeSurface(picture);
        return letters;
    }

    static DrawNode* square(float half, Color4 color) {
        auto* const node = make<DrawNode>();
        node->addPolygon({{-half, -half}, {-half, half}, {half, half}, {half, -half}}, color);
        return node;
    }
};

const Color4 red{255, 0, 0};
const Color4 green{0, 255, 0};
const Color4 blue{0, 0, 255};

}  // namespace

TEST_F(DrawingTest, SortsByGlobalThenLocalOrder) {
    Node* const parent = onScene(square(50, red), 100, 100);
    parent->addChild(square(50, green), -1);
    EXPECT_EQ(colorsAt({{100, 100}}), "r");
    Node* const above = square(50, blue);
    parent->addChild(above);
    EXPECT_EQ(colorsAt({{100, 100}}), "b");
    parent->setGlobalZOrder(1);
    EXPECT_EQ(colorsAt({{100, 100}}), "r") << "each node's own";
    parent->setVisible(false);
    EXPECT_EQ(colorsAt({{100, 100}}), ".");
}

TEST_F(DrawingTest, ClipsToTurnedShapesWithinEachOther) {
    Node* const stencil = make<Node>();
    stencil->addChild(square(100, red));
    auto* const clip = onScene(ClipNode::create(stencil), 500, 500);
    clip->setRotation(45);
    clip->addChild(square(400, green));
    // Inside the turned square, beyond its edge but inside the upright one, outside.
    const auto seen = [this] { return colorsAt({{500, 630}, {590, 590}, {700, 700}}); };
    EXPECT_EQ(seen(), "g..");
    EXPECT_FALSE(clip->getChildren()[0]->isClippedAt({500, 630}));
    EXPECT_TRUE(clip->getChildren()[0]->isClippedAt({590, 590}));

    auto* const inner = ClipNode::create(square(60, red));
    inner->addChild(square(400, blue));
    clip->addChild(inner);
    EXPECT_EQ(colorsAt({{500, 500}, {500, 630}, {700, 700}}), "bg.");

    clip->setInverted(true);
    EXPECT_EQ(seen(), ".gg");
    stencil->setVisible(false);
    clip->setInverted(false);
    EXPECT_EQ(seen(), "ggg") << "a stencil that draws nothing does not clip";

    auto* const open = onScene(ClipNode::create(make<Panel>()), 1500, 500);
    open->addChild(square(50, blue));
    EXPECT_EQ(colorsAt({{1500, 500}}), "b") << "such as an empty panel";
}

TEST_F(DrawingTest, MixesPicturesByOpacityAndLight) {
    const uint8_t white[4] = {255, 255, 255, 255};
    Texture* const dot = Textures::get().add("dot", 1, 1, white);
    onScene(square(100, red), 100, 100);
    Sprite* const sprite = onScene(Sprite::create(dot, {0, 0, 1, 1}), 100, 100);
    sprite->setContentSize({50, 50});
    sprite->setColor({0, 0, 255});
    EXPECT_EQ(colorsAt({{100, 100}}), "b");
    sprite->setOpacity(128);
    EXPECT_EQ(colorsAt({{100, 100}}), "m");
    sprite->setOpacity(255);
    sprite->setBlend(Blend::additive);
    EXPECT_EQ(colorsAt({{100, 100}}), "m");
    onScene(square(100, {0, 0, 255}), 400, 100);
    sprite->setColor({255, 0, 0});
    sprite->setPosition(400, 100);
    sprite->setLocalZOrder(1);
    EXPECT_EQ(colorsAt({{400, 100}}), "m") << "red light counts too";
}

TEST_F(DrawingTest, PureRedShowsOnWhatHasNoRedInItOnlyInTheFlashOfAWound) {
    const uint8_t blue[4] = {0, 0, 255, 255};
    Texture* const dot = Textures::get().add("blue dot", 1, 1, blue);
    Program* const wound = Program::create("", SOURCE_DIR "/content/shader/wound.fsh");
    for (const auto& [program, seen] : {std::pair<Program*, const char*>(nullptr, "b.b"), {wound, "brb"}}) {
        for (const auto& [x, light] : {std::pair(100, Color3{255, 255, 255}), {300, {255, 0, 0}}, {500, {0, 0, 255}}}) {
            Sprite* const sprite = onScene(Sprite::create(dot, {0, 0, 1, 1}), x, 100);
            sprite->setContentSize({50, 50});
            sprite->setColor(light);
            sprite->setProgram(program);
        }
        EXPECT_EQ(colorsAt({{100, 100}, {300, 100}, {500, 100}}), seen);
    }
}

TEST_F(DrawingTest, AWidgetAtRestFadesWithItsParent) {
    const uint8_t pixel[4] = {255, 0, 0, 255};
    Textures::get().add("red", 1, 1, pixel);
    Panel* const panel = onScene(make<Panel>(), 500, 500);
    ImageView* const image = ImageView::create("red");
    image->setContentSize({100, 100});
    panel->addChild(image);
    EXPECT_EQ(colorsAt({{500, 500}}), "r");
    panel->setOpacity(50);
    EXPECT_EQ(colorsAt({{500, 500}}), ".");
}

TEST_F(DrawingTest, AButtonShowsWhetherItIsPressedOrCanNotBe) {
    const uint8_t pixels[3][4] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}};
    for (int i = 0; i < 3; ++i) Textures::get().add("state" + std::to_string(i), 1, 1, pixels[i]);
    Button* const own = onScene(Button::create("state0", "state1", "state2"), 300, 500);
    Button* const plain = onScene(Button::create("state0"), 600, 500);
    for (Button* button : {own, plain}) button->setContentSize({100, 100});
    const auto seen = [this] { return colorsAt({{300, 500}, {600, 500}}); };
    EXPECT_EQ(seen(), "rr");
    Input::get().touch(TouchType::began, {300, 500});
    EXPECT_EQ(seen(), "gr");
    Input::get().touch(TouchType::ended, {300, 500});
    EXPECT_EQ(seen(), "rr");
    for (Button* button : {own, plain}) button->setEnabled(false);
    onScene(square(50, {255, 255, 0}), 600, 500)->setLocalZOrder(-1);
    EXPECT_EQ(seen(), "by") << "without a picture for it, what lies behind shines through";
}

TEST_F(DrawingTest, ABarIsFilledFromItsSide) {
    Textures::get().add("filling", 3, 3, std::vector<uint8_t>(3 * 3 * 4, 255).data());
    for (const bool hasBorders : {false, true}) {
        LoadingBar* const bar = onScene(LoadingBar::create("filling"), 500, 500);
        if (hasBorders) bar->setInsets({1, 0, 1, 0});
        bar->setContentSize({100, 20});
        const auto thirds = [this] { return colorsAt({{465, 500}, {500, 500}, {535, 500}}); };
        std::string seen;
        for (const float percent : {0, 60, 100, 300}) {
            bar->setPercent(percent);
            seen += thirds() + " ";
        }
        bar->setPercent(40);
        bar->setFromRight(true);
        EXPECT_EQ(seen + thirds(), "... ww. www www ..w") << hasBorders;
        bar->removeFromParent();
    }
}

TEST_F(DrawingTest, ProgressGrowsClockwiseOrFromItsMidpoint) {
    Sprite* const picture = Sprite::create(Textures::get().white(), {0, 0, 1, 1});
    picture->setContentSize({100, 100});
    auto* const timer = onScene(ProgressTimer::create(picture), 200, 200);
    const auto quarters = [this] { return colorsAt({{220, 220}, {220, 180}, {180, 180}, {180, 220}}); };
    EXPECT_EQ(quarters(), "....");
    timer->setPercentage(50);
    EXPECT_EQ(quarters(), "ww..");
    timer->setReversed(true);
    EXPECT_EQ(quarters(), "..ww");
    timer->setReversed(false);
    timer->setKind(ProgressTimer::bar);
    timer->setMidpoint({0.5f, 0});
    timer->setBarRate({0, 1});
    EXPECT_EQ(quarters(), ".ww.");
    timer->setPercentage(1000);
    EXPECT_EQ(quarters(), "wwww");
}

TEST_F(DrawingTest, ProgramsActOnOneNodeAndABrokenOneDoesNotHide) {
    const auto write = [this](Str text) {
        std::ofstream(shot + ".fsh") << text;
        return shot + ".fsh";
    };
    Sprite* const sprite = onScene(Sprite::create(Textures::get().white(), {0, 0, 1, 1}), 100, 100);
    sprite->setContentSize({100, 100});
    sprite->setProgram(Program::create("", write("precision mediump float; uniform float amount;"
                                                 "void main() { gl_FragColor = vec4(0.0, amount, 0.0, 1.0); }")));
    sprite->setUniform("amount", 1);
    EXPECT_EQ(colorsAt({{100, 100}}), "g");
    sprite->setProgram(Program::create("", write("nonsense")));
    EXPECT_EQ(colorsAt({{100, 100}}), "w");
    sprite->setProgram(Program::create("", "no.fsh"));
    EXPECT_EQ(colorsAt({{100, 100}}), "w");
    EXPECT_THAT(logged, ElementsAre(HasSubstr("shader refused"), HasSubstr("no.fsh")));
    std::filesystem::remove(shot + ".fsh");
}

TEST_F(DrawingTest, TheGamesOwnShadersAreAccepted) {
    const std::string folder = std::string(SOURCE_DIR) + "/content/shader/";
    for (const auto& [vertexFile, fragmentFile] : {std::pair("gray.vsh", "greyScale.fsh"),
                                                   {"gray.vsh", "greyScaleEtc.fsh"},
                                                   {"gray.vsh", "normal.fsh"},
                                                   {"gray.vsh", "normalEtc.fsh"},
                                                   {"ghost.vsh", "ghost.fsh"},
                                                   {"gray.vsh", "blur.fsh"}}) {
        EXPECT_NE(Program::create(folder + vertexFile, folder + fragmentFile)->handle(), 0u) << fragmentFile;
    }
    EXPECT_THAT(logged, ElementsAre());
}

TEST_F(DrawingTest, SurvivesANewDrawingContext) {
    const uint8_t pixel[4] = {0, 255, 0, 255};
    Sprite* const sprite = onScene(Sprite::create(Textures::get().add("lasting", 1, 1, pixel), {0, 0, 1, 1}), 100, 100);
    sprite->setContentSize({100, 100});
    int heard = 0;
    Listeners listeners;
    listeners.add("event_renderer_recreated", [&heard](Event&) { ++heard; });
    EXPECT_EQ(colorsAt({{100, 100}}), "g");
    director.createWindow("test", 960, 540);
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(colorsAt({{100, 100}}), "g");
}

TEST_F(DrawingTest, TrailsAndParticlesShow) {
    auto* const streak = onScene(Streak::create(1, 0, 40, {255, 0, 0}, ""), 100, 500);
    streak->runAction(moveBy(0.5f, {400, 0}));
    std::ofstream(shot + ".particle") << "<plist><dict><key>rate</key><real>50</real><key>size</key><real>100</real>"
                                         "<key>color</key><string>0000ff</string></dict></plist>";
    auto* const particles = onScene(ParticleSystem::create(shot + ".particle"), 1000, 500);
    frames(30, 0.02f);
    EXPECT_EQ(colorsAt({{480, 500}, {480, 530}, {1000, 500}}), "r.b");
    EXPECT_GT(particles->getParticleCount(), 20);
    streak->reset();
    EXPECT_EQ(colorsAt({{480, 500}}), ".");
    std::filesystem::remove(shot + ".particle");
}
