#include "engine/widgets/layout.h"

#include "finger.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct LayoutTest : FingerStage {
    void SetUp() override {
        FingerStage::SetUp();
        registerStockReaders();
    }

    // What a loader does with the stock kinds.
    static Node* build(const LayoutNode& record) {
        auto* reader = static_cast<NodeReader*>(ObjectFactory::get().createObject(record.cls + "Reader"));
        Node* node = reader->createNodeFromOptions(record);
        for (const LayoutNode& child : record.children) node->addChild(build(child));
        return node;
    }

    Node* build(Str text) { return build(parseLayout(text, "test.lay")->root); }
};

// A node as "name kind x,y WxH".
std::string shortly(const LayoutNode& node) {
    char text[200];
    std::snprintf(text, sizeof text, "%s %s%s %g,%g %gx%g", node.name.c_str(), node.cls.c_str(), node.custom.c_str(),
                  node.position.x, node.position.y, node.size.width, node.size.height);
    return text;
}

}  // namespace

TEST_F(LayoutTest, LinesBecomeNodes) {
    struct Case {
        const char* line;
        std::vector<std::string> nodes;
    };
    const Case cases[] = {
        {"a button 10,20", {"a button 10,20 120x40"}},
        {"a,b image 1.5,-2 30x40 step=5,6", {"a image 1.5,-2 30x40", "b image 6.5,4 30x40"}},
        {"n{2..4}x node 0,0 step=1,0", {"n2x node 0,0 0x0", "n3x node 1,0 0x0", "n4x node 2,0 0x0"}},
        {"a{1..2},b node 0,0", {"a1 node 0,0 0x0", "a2 node 0,0 0x0", "b node 0,0 0x0"}},
        {"\"a, b{1..2}\" node 0,0", {"a, b{1..2} node 0,0 0x0"}},
        {"a MailItemUI 3,4 # a class of the game", {"a MailItemUI 3,4 0x0"}},
        {"a panel fill", {"a panel 0,0 400x300"}},
        {"a panel - 100x50", {"a panel 0,250 100x50"}},
        {"a,b panel - 300x50", {"a panel 0,250 300x50", "b panel 0,192 300x50"}},
    };
    for (const Case& one : cases) {
        const auto file = parseLayout("root panel 0,0 400x300\n  " + std::string(one.line) + "\n", "test.lay");
        std::vector<std::string> nodes;
        for (const LayoutNode& node : file->root.children) nodes.push_back(shortly(node));
        EXPECT_EQ(nodes, one.nodes) << one.line;
    }
    EXPECT_THAT(logged, IsEmpty());
}

TEST_F(LayoutTest, OptionsShowOnTheNodes) {
    Node* root = build(R"(root panel - 400x300 bg=112233:200
  title text 200,280 "Mail \"box\"" font=30 outline=000000:2 align=centre anchor=0.5,1 col=ff8000
  tabs{0..2} button 50,20 80x30 step=90,0 tag=5.. "Tab" click=onTab through
    mark image fill hide
  rows scroll 0,50 400x200 inner=400x900 dir=vertical
  life bar 10,10 100x8 pct=25 scale=2,1 rot=90 z=3 alpha=128 off
  name field 0,0 100x30 hint=typing password
)");
    auto* title = root->getChild<Text>("title");
    EXPECT_EQ(title->getString(), "Mail \"box\"");
    EXPECT_EQ(title->getFontSize(), 30);
    EXPECT_EQ(title->getTextColor(), Color4(255, 128, 0));
    EXPECT_EQ(title->getAnchorPoint(), Vec2(0.5f, 1));
    auto* tab = root->getChild<Button>("tabs2");
    EXPECT_EQ(tab->getPosition(), Vec2(230, 20));
    EXPECT_EQ(tab->getTag(), 7);
    EXPECT_EQ(tab->callbackType + " " + tab->callbackName, "Click onTab");
    EXPECT_FALSE(tab->isSwallowTouches());
    EXPECT_FALSE(tab->getChild("mark")->isVisible());
    EXPECT_EQ(tab->getChild("mark")->getContentSize(), (Size{80, 30}));
    EXPECT_EQ(root->getChild<ScrollView>("rows")->getContentOffset(), Vec2(0, -700));
    auto* bar = root->getChild<LoadingBar>("life");
    EXPECT_EQ(bar->getPercent(), 25);
    EXPECT_EQ(bar->getScaleX(), 2);
    EXPECT_EQ(bar->getRotation(), 90);
    EXPECT_EQ(bar->getLocalZOrder(), 3);
    EXPECT_EQ(bar->getOpacity(), 128);
    EXPECT_FALSE(bar->isTouchEnabled());
}

TEST_F(LayoutTest, MistakesAreToldInOneLineAndTheRestIsRead) {
    const char* const broken[] = {
        "a",
        "a button 0,0 width=3",
        "a{1..x} node 0,0",
        "a text 0,0 \"open",
        "a node 0,0 \"no text here\"",
        "a image 0,0 col=12",
        "a image 0,0 slice=1,2\n  b bar 0,0 pct=much",
    };
    for (const char* line : broken) {
        logged.clear();
        const auto file = parseLayout("root panel 0,0\n  " + std::string(line) + "\n  last node 0,0\n", "bad.lay");
        EXPECT_THAT(logged, ElementsAre(HasSubstr("bad.lay:2: "))) << line;
        EXPECT_EQ(file->root.children.back().name, "last");
    }
}

TEST_F(LayoutTest, HostileLayoutsStaySmall) {
    std::string deep = "a node 0,0\n";
    std::string wide;
    for (int i = 1; i < 2000; ++i) deep += std::string(i * 2, ' ') + "a node 0,0\n";
    for (int i = 0; i < 40; ++i) wide += std::string(i * 2, ' ') + "a{1..9} node 0,0\n";
    parseLayout(deep, "deep.lay");
    parseLayout(wide, "wide.lay");
    EXPECT_THAT(logged, ElementsAre(HasSubstr("too deep"), HasSubstr("too many nodes")));

    std::string siblings = "root node 0,0\n";  // each line is small enough by itself
    for (int i = 0; i < 300; ++i) siblings += "  a{1..900} node 0,0\n";
    EXPECT_EQ(parseLayout(siblings, "siblings.lay")->root.children.size(), 20'000u);
}

TEST_F(LayoutTest, PackedAndPlainFilesAreFoundByTheSameName) {
    const std::string text = "sheet ui/mail.plist\nroot panel 0,0\n";
    Files::get().createDirectory(folder + "csd");
    Files::get().write("csd/plain.lay", text);
    Files::get().write("csd/packed.csb", packLayout(text));
    for (const char* name : {"csd/plain.csb", "csd/plain.json", "csd/packed.csb"}) {
        const auto file = readLayout(name);
        ASSERT_TRUE(file) << name;
        EXPECT_THAT(file->sheets, ElementsAre("ui/mail.plist"));
        EXPECT_EQ(file->root.name, "root");
    }
    EXPECT_FALSE(readLayout("csd/none.csb"));
    EXPECT_THAT(logged, IsEmpty());

    std::string cut = packLayout(text);
    cut.resize(cut.size() - 8);
    Files::get().write("csd/cut.csb", cut);
    Files::get().write("csd/noise.csb", "LAY1 but nothing packed");
    for (const char* name : {"csd/cut.csb", "csd/noise.csb"}) {
        logged.clear();
        const auto file = readLayout(name);
        EXPECT_THAT(logged, ElementsAre(HasSubstr(name)));
        EXPECT_EQ(file->root.cls, "image");  // a box with the file's name
    }
}

TEST_F(LayoutTest, TracksMoveNodes) {
    const std::string text =
        "root panel 0,0\n  a node 10,0\nmove a x 0=10 60=110\nmove a show 0=1 30=0\nmove root alpha 0=0 120=200\n";
    const auto file = parseLayout(text, "test.lay");
    Node* root = build(file->root);
    scene->addChild(root);
    root->runAction(layoutTimeline(*file));
    frame();
    EXPECT_EQ(root->getChild("a")->getX(), 10);
    frame(0.25f);
    EXPECT_NEAR(root->getChild("a")->getX(), 35, 0.01);
    EXPECT_TRUE(root->getChild("a")->isVisible());
    frame(0.5f);
    EXPECT_FALSE(root->getChild("a")->isVisible());
    frame(3);
    EXPECT_EQ(root->getChild("a")->getX(), 110);
    EXPECT_EQ(root->getOpacity(), 200);
    EXPECT_FALSE(layoutTimeline(*parseLayout("root node\n", "test.lay")));
}
