#include "finger.h"

using namespace engine;

namespace {

// Takes files of the game, spoils them, and shows what comes of them: the sanitizers watch.
struct DamageTest : FingerStage {
    Random random{3};

    static void SetUpTestSuite() {
        Director::get().setSurface(Surface::offscreen);
        Director::get().createWindow("test", 96, 54);
        registerStockReaders();
    }
    static void TearDownTestSuite() { Director::get().closeWindow(); }

    void SetUp() override {
        FingerStage::SetUp();
        Files::get().setSearchPaths({folder, SOURCE_DIR "/build/content", SOURCE_DIR "/content"});
    }

    // Cut short, with wrong bytes, or with numbers that are far out.
    std::string spoiled(std::string bytes, int round) {
        static const char* const numbers[] = {"0", "-1", "99999", "2147483647", "-2147483648", "1e38", "nan"};
        if (round % 3 == 0) return bytes.substr(0, random.next() % bytes.size());
        for (int hits = 1 + round % 7; hits > 0; --hits) {
            const size_t at = random.next() % bytes.size();
            const size_t first = bytes.find_first_of("0123456789", at);
            if (round % 3 == 1 || first == std::string::npos) {
                bytes[at] = static_cast<char>(random.next());
            } else {
                const size_t end = bytes.find_first_not_of("0123456789", first);
                bytes.replace(first, end - first, numbers[random.next() % std::size(numbers)]);
            }
        }
        return bytes;
    }

    // Each copy has a name of its own, for what was read once is kept.
    void showSpoiled(Str whole, Str ending, const std::function<Node*(Str file)>& nodeOf) {
        ASSERT_FALSE(whole.empty());
        static int copies = 0;
        logged.clear();
        for (int round = 0; round < 90; ++round) {
            const std::string file = "spoiled" + std::to_string(++copies) + ending;
            Files::get().write(file, spoiled(whole, round));
            Node* const node = nodeOf(file);
            ASSERT_TRUE(node) << file;
            scene->addChild(node);
            frames(2, 0.3f);
            node->removeFromParent();
        }
        EXPECT_THAT(logged, testing::Contains(testing::HasSubstr("spoiled"))) << ending;
    }

    static std::string read(Str file) { return Files::get().readText(file); }

    static Node* build(const LayoutNode& record) {
        auto* const reader = static_cast<NodeReader*>(ObjectFactory::get().createObject(record.cls + "Reader"));
        Node* const node = reader ? reader->createNodeFromOptions(record) : make<Node>();
        for (const LayoutNode& child : record.children) node->addChild(build(child));
        return node;
    }
};

TEST_F(DamageTest, Pictures) {
    showSpoiled(read("kit/gold.png"), ".png", [](Str file) { return Sprite::create(file); });
}

TEST_F(DamageTest, APictureMayEndAnywhere) {
    const std::string whole = read("kit/dot.png");
    for (size_t length = 1; length < whole.size(); ++length) {
        const std::string file = "short" + std::to_string(length) + ".png";
        Files::get().write(file, whole.substr(0, length));
        EXPECT_FALSE(Textures::get().load(file)) << length;
    }
    EXPECT_EQ(logged.size(), whole.size() - 1);
}

TEST_F(DamageTest, Sheets) {
    const std::string sheet =
        "<plist><dict><key>frames</key><dict><key>part</key><dict><key>rect</key><string>2 4 20 10</string>"
        "<key>offset</key><string>1 2</string><key>size</key><string>30 20</string></dict></dict></dict></plist>";
    showSpoiled(sheet, ".plist", [](Str file) {
        SpriteFrames::get().addSheet(file, Textures::get().load("kit/gold.png"));
        return NineSlice::create("part", {2, 2, 2, 2});
    });
}

TEST_F(DamageTest, Layouts) {
    const std::string layout = R"(root panel 0,0 960x540 bg=112233:40
  key{1..3} button 10,10 90x40 step=100,0 tag=7.. pic=kit/pill.png slice=16,0,16,0 "Go" font=16 outline=000000:2
  words text 50,90 200x40 "One two three" font=14 outline=000000:1 scale=2 rot=10
  box image 50,150 64x64 pic=none1.png
  view list 300,10 100x100 inner=100x400
    gauge bar - 80x10 pct=40 pic=kit/gold.png
  name field 400,200 90x30 hint="Name" font=12
move box x 0=10 30=200
move box alpha 0=255 20=0
)";
    const auto nodeOf = [](Str file) {
        const auto read = readLayout(file);
        Node* const root = build(read->root);
        root->runAction(layoutTimeline(*read));
        return root;
    };
    showSpoiled(layout, ".lay", nodeOf);
    showSpoiled(packLayout(layout), ".csb", nodeOf);
}

TEST_F(DamageTest, Skeletons) {
    const auto playing = [](Str skeleton, Str atlas) {
        SkeletonNode* const node = SkeletonNode::createWithFiles(skeleton, atlas, 0);
        node->setAnimation(0, "stand", true);
        return node;
    };
    showSpoiled(read("spine/chest.json"), ".json", [&](Str file) { return playing(file, "spine/chest.atlas"); });
    showSpoiled(read("spine/chest.atlas"), ".atlas", [&](Str file) { return playing("spine/chest.json", file); });
}

TEST_F(DamageTest, BitmapFontsAndParticles) {
    const std::string font = "picture \"kit/gold.png\"\nline 20\nchar 49 0 0 10 20 1 2 11\n";
    showSpoiled(font, ".fnt", [](Str file) { return BitmapText::create("1\n12", file); });
    showSpoiled(read("gallery/sparks.plist"), ".plist", [](Str file) { return ParticleSystem::create(file); });
}

TEST_F(DamageTest, Shaders) {
    showSpoiled(read("shader/greyScale.fsh"), ".fsh", [](Str file) {
        Sprite* const sprite = Sprite::create("kit/gold.png");
        sprite->setProgram(Program::create("shader/gray.vsh", file));
        return sprite;
    });
}

}  // namespace
