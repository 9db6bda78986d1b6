#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ScrollTextTemplate.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/Widget/ProcessBar3.h"
#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/Widget/ScrollTextUI.h"
#include "Classes/UI/Widget/TalkConversation.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/Utils/staging.h"
#include "screens.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::MatchesRegex;

namespace {

constexpr unsigned chip = 3021;

struct Widgets : ScreenStage {
    void SetUp() override {
        ScreenStage::SetUp();
        useContent();
    }

    FrameWidget* frameWithTips(const qd::ItemTemplate* item, Vec2 place) {
        FrameWidget* frame = onScene(FrameWidget::createItemFrame(item->tmplId), place.x, place.y);
        frame->setScale(2);
        frame->setTips(TipsUI::create(frame, FrameWidget::item, item));
        return frame;
    }

    // Where the filling of three sprites ends, the first of them being the bar's child of this number.
    static float fillEnd(const Node* bar, int first) {
        float end = 0;
        for (int i = first; i < first + 3; ++i) {
            const Ref<Node> piece = bar->getChildren()[i];
            if (piece->isVisible()) end = piece->getBoundingBox().x + piece->getBoundingBox().width;
        }
        return end;
    }
};

}  // namespace

TEST_F(Widgets, AFrameShowsItsTipsUntilTheNextPress) {
    FrameWidget* slot = frameWithTips(qd::getTemplate<qd::ItemTemplate>(chip), {900, 200});
    int taps = 0;
    slot->setCallBack([&](FrameWidget*) { ++taps; });
    for (const Vec2 next : {Vec2{900, 200}, Vec2{100, 100}}) {
        Input::get().touch(TouchType::began, {900, 200});
        Input::get().touch(TouchType::ended, {900, 200});
        ASSERT_EQ(shown<TipsUI>().size(), 1u);
        const auto texts = textsIn(shown<TipsUI>()[0]);
        EXPECT_EQ(texts.front(), qd::getTemplate<qd::ItemTemplate>(chip)->name);
        EXPECT_THAT(texts, Contains(MatchesRegex(R"(\+\[[0-9]+~[0-9]+\])")));
        EXPECT_THAT(texts, Contains("random attributes"));
        Input::get().touch(TouchType::began, next);
        Input::get().touch(TouchType::ended, next);
        EXPECT_THAT(shown<TipsUI>(), IsEmpty());
    }
    EXPECT_EQ(taps, 3);
    Input::get().touch(TouchType::began, {900, 200});
    Input::get().touch(TouchType::ended, {100, 100});
    EXPECT_THAT(shown<TipsUI>(), IsEmpty()) << "that was no press";

    tap({900, 200});
    slot->setY(300);
    frame();
    EXPECT_THAT(shown<TipsUI>(), IsEmpty()) << "its list has rolled on";
    slot->setY(200);

    const Ref<FrameWidget> kept = slot;
    Input::get().touch(TouchType::began, {900, 200});
    slot->removeFromParent();
    EXPECT_THAT(shown<TipsUI>(), IsEmpty()) << "its frame has left under the finger";
    Input::get().touch(TouchType::ended, {900, 200});
    scene->addChild(slot);
    EXPECT_THAT(shown<TipsUI>(), IsEmpty()) << "and comes back without them";
}

TEST_F(Widgets, TipsStayInTheWindowAndOffTheirFrame) {
    const Size window = director.getWindowSize();
    qd::ItemTemplate wordy = *qd::getTemplate<qd::ItemTemplate>(chip);
    wordy.useDescription = std::string(6, '\n');  // fits neither above nor below the middle
    for (const float x : {90.0f, window.width / 2, window.width - 90}) {
        for (const float y : {90.0f, window.height / 2, window.height - 90}) {
            const Rect frame = frameWithTips(&wordy, {x, y})->getBoundingBox();
            Input::get().touch(TouchType::began, {x, y});
            const Rect tips = shown<TipsUI>().at(0)->getBoundingBox();
            Input::get().touch(TouchType::ended, {0, 0});
            SCOPED_TRACE(testing::Message() << x << "," << y);
            EXPECT_GE(std::min(tips.x, tips.y), -0.1f);
            EXPECT_LE(tips.x + tips.width, window.width + 0.1f);
            EXPECT_LE(tips.y + tips.height, window.height + 0.1f);
            const float gapX = std::max(tips.x - frame.x - frame.width, frame.x - tips.x - tips.width);
            const float gapY = std::max(tips.y - frame.y - frame.height, frame.y - tips.y - tips.height);
            EXPECT_NEAR(std::max(gapX, gapY), 0, 0.1f);
        }
    }
}

TEST_F(Widgets, AFrameForAnUnknownItemStillTakesALabel) {
    FrameWidget* slot = FrameWidget::createItemFrame(987654);
    for (const std::string label : {"", "7", "", "8"}) {
        slot->setLabel(label);
        EXPECT_EQ(textsIn(slot), label.empty() ? std::vector<std::string>{} : std::vector{label});
    }
}

TEST_F(Widgets, ABarShowsThePartInItsCurrentSegment) {
    const std::pair<float, float> cases[] = {{-1, 0}, {0.5f, 300}, {2 / 3.0f, 600}, {0.7f, 60}, {7, 600}};
    auto* bar = ProcessBar3::create(ResourceName::g_hp_bgs_types[0][0], ResourceName::g_hp_fores_types[0][0], 600, 3);
    for (const auto& [fraction, end] : cases) {
        bar->setPercentage(fraction);
        EXPECT_NEAR(fillEnd(bar, 3), end, 5) << fraction;  // the track's rim
    }
}

TEST_F(Widgets, LayersEmptyOneAfterTheOtherAndTheTrailFollows) {
    auto* bar = onScene(make<ProcessBar3M>(0, 0, 600.0f, 3));
    const auto trail = [&](int layer) { return fillEnd(bar, 3 + 6 * layer); };
    const auto solid = [&](int layer) { return fillEnd(bar, 6 + 6 * layer); };
    bar->setPercentage(0.9f);
    frame();
    bar->setPercentage(0.5f);
    EXPECT_NEAR(solid(0), 600, 5);
    EXPECT_NEAR(solid(1), 300, 4);
    EXPECT_EQ(solid(2), 0);
    EXPECT_EQ(dynamic_cast<NumericLabel&>(*bar->getChildren().back()).getString(), "x1");
    wait(0.3f);
    EXPECT_NEAR(trail(1), 600, 5);
    wait(0.2f);
    EXPECT_NEAR(trail(1), 300, 4);
    EXPECT_EQ(trail(2), 0) << "the trail of a used-up layer came back";
}

TEST_F(Widgets, MarkUpBecomesAFlatList) {
    const std::pair<const char*, const char*> cases[] = {
        {"Gain <font color='#FF0000' fontSize='30.5'>100</font> gold", "[Gain |9|20][100|255|30][ gold|9|20]"},
        {"<font fontSize='x'>a<font color='#FF0000'>b</font>c</font>", "[a|9|0][b|9|0][c|9|0]"},
        {"a\n\nb\n", "[a|9|20]//[b|9|20]/[|9|20]"},
        {"<image opacity='384'>coin.png</image>", "<coin.png|128>"},
    };
    for (const auto& [markup, expected] : cases) {
        std::string read;
        for (const RichElementData& it : RichTextXmlParse::parserWithFile(markup, {9, 9, 9}, 20)->getElements()) {
            if (it.type == it.newLine) read += "/";
            if (it.type == it.image) read += format("<%s|%d>", {it.text, it.opacity});
            if (it.type == it.font) read += format("[%s|%d|%.0f]", {it.text, it.color.r, it.fontSize});
        }
        EXPECT_EQ(read, expected);
    }
}

TEST_F(Widgets, RichTextWrapsAndShowsWhatItCannotRead) {
    RichTextUI* text = RichTextUI::create({}, true);
    for (const std::string odd : {"salt & pepper", "1 < 2", "<font>open"}) {
        text->setContentData(odd, {}, 20);
        EXPECT_THAT(textsIn(text), ElementsAre(odd));
    }
    text->setContentData("<font>" + RichTextUI::escape("<image>x</image>") + "</font>", {}, 20);
    EXPECT_THAT(textsIn(text), ElementsAre("<image>x</image>"));
    EXPECT_FLOAT_EQ(RichTextUI::getHeight("lantern lantern", 20, 80), 2 * RichTextUI::getHeight("lantern", 20, 80));
}

TEST_F(Widgets, FloatingTextsComeInTurnAndPushTheOldestOut) {
    const ScrollTextTemplate style = scrollTextTmpl;
    scrollTextTmpl.showCount = 3;
    scrollTextTmpl.showInterval = 0.2f;
    scrollTextTmpl.showTime = 3;
    Node* carrier = onScene(make<Node>());
    ScrollTextUI::setNode(carrier);
    ScrollTextUI::showAddString("first");
    ScrollTextUI::showText(4, 12.7f);
    ScrollTextUI::showText(4, 0.5f);  // less than a whole one
    ScrollTextUI::showText(987654, 1);
    ScrollTextUI::showText(11, -0.05f);
    ScrollTextUI::showSubString("last");
    wait(0.3f);
    EXPECT_THAT(textsIn(scene), ElementsAre("first"));
    wait(1.2f);
    EXPECT_THAT(textsIn(scene), ElementsAre("Armour: +12", "Critical chance: -5.0%", "last"));

    carrier->removeFromParent();
    wait(5);
    ScrollTextUI::showAddString("waits for the next scene");
    wait(0.3f);
    EXPECT_THAT(textsIn(scene), IsEmpty());
    ScrollTextUI::setNode(scene);
    wait(0.3f);
    EXPECT_THAT(textsIn(scene), ElementsAre("waits for the next scene"));
    Node* ribbon = onScene(make<Node>());
    celebrate(ribbon, ribbon);
    ScrollTextUI::showAddString("told by the celebration");
    wait(0.5f);
    EXPECT_THAT(textsIn(scene), IsEmpty());
    scrollTextTmpl = style;
}

TEST_F(Widgets, AScrollBarFollowsItsListAndMovesIt) {
    auto* list = onScene(make<ScrollView>());
    list->setContentSize({100, 400});
    using namespace ResourceName;
    auto* bar = onScene(ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, list, ScrollBar::vertical), 500, 500);
    const Ref<Node> thumb = bar->getChildren()[1];
    EXPECT_FALSE(bar->isVisible());
    list->setInnerContainerSize({100, 800});
    frame();
    EXPECT_EQ(thumb->getContentSize().height, 200);
    EXPECT_EQ(thumb->getY(), 100);

    swipe({505, 600}, {505, 0});
    EXPECT_EQ(list->getContentOffset().y, 0) << "dragged past the end";
    tap({505, 650});
    frame();
    EXPECT_EQ(thumb->getY(), 50) << "its upper edge is at the tap";

    bar->setOpacity(0);
    const Vec2 before = list->getContentOffset();
    swipe({505, 600}, {505, 300});
    EXPECT_EQ(list->getContentOffset(), before) << "who can't see it doesn't mean it";
}

TEST_F(Widgets, TheSpeechBoxTurnsToItsSpeaker) {
    auto* box = onScene(newWidget<TalkConversation>());
    auto* portrait = box->getChild<ImageView>("Panel/icon");
    box->setData("Wick", "Hello", "", TalkConversation::ownSide);
    EXPECT_FALSE(portrait->isVisible());
    const float left = middle(portrait).x;

    box->setData("", "Over here", "ui/partner/wick-head.png", 0);
    Textures::get().waitForDecoding();
    frame();
    EXPECT_TRUE(portrait->isVisible());
    EXPECT_FLOAT_EQ(middle(portrait).x, 960 - left);
    EXPECT_THAT(textsIn(box), IsSupersetOf({"Wick", "Over here"}));
}
