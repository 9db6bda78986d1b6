#include "screens.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct WindowStack : ScreenStage {
    std::vector<std::string> heard;

    struct Page : KLWidget {
        std::vector<std::string>& heard;
        explicit Page(std::vector<std::string>& heard) : heard(heard) {}
        void onGainFocus() override { heard.push_back(getName() + " on top"); }
        void onLoseFocus() override { heard.push_back(getName() + " covered"); }
    };
    Ref<Page> page(Str name) {
        Page* created = make<Page>(heard);
        created->setName(name);
        return created;
    }
    Ref<Page> a = page("a"), b = page("b"), c = page("c");
    Listeners listeners;

    void SetUp() override {
        ScreenStage::SetUp();
        listeners.add("onRuningNodesEmpty", [this](Event&) { heard.push_back("empty"); });
    }
    std::vector<std::string> takeHeard() { return std::exchange(heard, {}); }
};

}  // namespace

TEST_F(WindowStack, TheTopScreenHasTheFocus) {
    a->show();
    b->show();
    b->show();
    EXPECT_THAT(takeHeard(), ElementsAre("a on top", "a covered", "b on top"));
    EXPECT_EQ(a->getLocalZOrder(), 20);
    EXPECT_EQ(b->getLocalZOrder(), 30);

    c->show();
    takeHeard();
    screens.hide(a);
    EXPECT_EQ(b->getLocalZOrder(), 20);
    EXPECT_EQ(c->getLocalZOrder(), 30);
    EXPECT_TRUE(c->isFocused());
    EXPECT_THAT(takeHeard(), IsEmpty());

    b->show();
    EXPECT_THAT(takeHeard(), IsEmpty()) << "it stays where it lies";
    screens.adjustZordershow(b);
    EXPECT_THAT(takeHeard(), ElementsAre("c covered", "b on top"));
    b->hide();
    c->hide();
    EXPECT_THAT(takeHeard(), ElementsAre("c on top", "empty"));
    frame();
    EXPECT_FALSE(c->getParent());
}

TEST_F(WindowStack, ScreensComeBackAfterABattle) {
    a->show();
    b->show();
    a->removeFromParentAndCleanup(false);
    b->removeFromParentAndCleanup(false);
    Node* root = make<Node>();
    scene->addChild(root);
    screens.setRootNode(root);
    takeHeard();
    b->show();
    EXPECT_THAT(takeHeard(), IsEmpty()) << "it comes with the others";
    screens.recoveryOpenWindows();
    EXPECT_THAT(takeHeard(), ElementsAre("a on top", "b on top"));
    EXPECT_EQ(b->getLocalZOrder(), 30);

    screens.addNeedEmitEvents("onRuningNodesEmpty");
    screens.emitAllNeedEvents();
    screens.emitAllNeedEvents();
    EXPECT_THAT(takeHeard(), ElementsAre("empty"));
}

TEST_F(WindowStack, AScreenThatIsClosedAndShownInOneFrameStays) {
    a->show();
    b->show();
    b->replaceShow();
    frame();
    frame();
    EXPECT_EQ(screens.findNode("b"), b);
    EXPECT_TRUE(b->isOnStage());
    EXPECT_FALSE(a->isOnStage());
}
