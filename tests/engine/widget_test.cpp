#include <gmock/gmock.h>

#include <cmath>

#include "engine/drawing/font.h"
#include "engine/widgets/key_mark.h"
#include "finger.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct WidgetTest : FingerStage {
    std::vector<std::string> heard;

    // Tells what it hears under its name.
    Widget* listening(Widget* widget, Str name) {
        static const char* const types[] = {"began", "moved", "ended", "cancelled"};
        widget->setTouchListener([this, name](Widget*, TouchType type) {
            if (type != TouchType::moved) heard.push_back(name + " " + types[static_cast<int>(type)]);
        });
        widget->setClickListener([this, name](Widget*) { heard.push_back(name + " click"); });
        return widget;
    }

    Panel* panel(Rect place, Node* parent) {
        Panel* made = make<Panel>();
        made->setContentSize({place.width, place.height});
        made->setPosition(place.x, place.y);
        parent->addChild(made);
        return made;
    }
};

}  // namespace

TEST_F(WidgetTest, TouchEndsInsideOrIsCancelled) {
    Widget* button = listening(panel({100, 100, 200, 100}, scene), "button");
    tap({150, 150});
    EXPECT_THAT(heard, ElementsAre("button began", "button ended", "button click"));

    heard.clear();
    swipe({150, 150}, {500, 500});
    EXPECT_THAT(heard, ElementsAre("button began", "button cancelled"));

    heard.clear();
    Input::get().touch(TouchType::began, {150, 150});
    button->setPosition(700, 100);  // as a list that still glides
    Input::get().touch(TouchType::ended, {150, 150});
    EXPECT_THAT(heard, ElementsAre("button began", "button ended", "button click")) << "the finger has stayed";

    button->setPosition(100, 100);
    heard.clear();
    button->setScaleX(-1);  // mirrored it lies left of its position
    tap({150, 150});
    tap({-50, 150});
    EXPECT_THAT(heard, ElementsAre("button began", "button ended", "button click"));
}

TEST_F(WidgetTest, OnlyWhatCanBeSeenAndIsEnabledTakesTouches) {
    Panel* window = panel({0, 0, 100, 100}, scene);
    window->setClipping(true);
    Widget* wide = listening(panel({50, 50, 200, 200}, window), "wide");

    tap({150, 150});  // clipped away
    window->setVisible(false);
    tap({80, 80});
    window->setVisible(true);
    wide->setEnabled(false);
    tap({80, 80});
    EXPECT_TRUE(heard.empty());
    wide->setEnabled(true);
    tap({80, 80});
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(WidgetTest, SwallowingKeepsTouchesFromWhatLiesBehind) {
    listening(panel({0, 0, 300, 300}, scene), "behind");
    Widget* front = listening(panel({0, 0, 300, 300}, scene), "front");
    tap({10, 10});
    EXPECT_THAT(heard, ElementsAre("front began", "front ended", "front click"));
    heard.clear();
    front->setSwallowTouches(false);
    for (int i = 0; i < 10; ++i) frame(0.05f);
    tap({10, 10});
    EXPECT_EQ(heard.size(), 6u);
}

TEST_F(WidgetTest, AListenerMayRemoveItsWidget) {
    Panel* button = panel({0, 0, 100, 100}, scene);
    button->setClickListener([](Widget* self) { self->removeFromParent(); });
    tap({10, 10});
    frame();
    tap({10, 10});
    EXPECT_TRUE(scene->getChildren().empty());
}

TEST_F(WidgetTest, AButtonTakenAwayUnderTheFingerAnswersWhenItIsBack) {
    const Ref<Widget> button = listening(panel({0, 0, 100, 100}, scene), "button");
    Input::get().touch(TouchType::began, {10, 10});
    button->removeFromParent();
    Input::get().touch(TouchType::ended, {10, 10});
    scene->addChild(button);
    for (int i = 0; i < 10; ++i) frame(0.05f);
    heard.clear();
    tap({10, 10});
    EXPECT_THAT(heard, ElementsAre("button began", "button ended", "button click"));
}

TEST_F(WidgetTest, AWidgetKeepsItsPartsToItself) {
    Button* button = Button::create();
    button->setContentSize({200, 80});
    button->setTitleText("Play");
    scene->addChild(button);
    button->removeAllChildren();
    EXPECT_EQ(button->getTitleText(), "Play");
    EXPECT_LT(button->getTitle()->toWorldFromAnchor({0, 0}).length(), 0.001f);
    EXPECT_TRUE(button->getTitle()->isOnStage());
}

TEST_F(WidgetTest, ASmallButtonIsTouchedAroundItsPicture) {
    Widget* button = listening(onScene(Button::create(), 500, 500), "small");
    button->setContentSize({20, 20});
    const float before = std::exchange(Widget::leastTouchArea, 96);
    tap({500, 540});
    EXPECT_EQ(heard.size(), 3u);
    tap({500, 560});
    EXPECT_EQ(heard.size(), 3u) << "but not from anywhere";
    Widget::leastTouchArea = before;
}

TEST_F(WidgetTest, CheckBoxTellsOfTapsOnly) {
    CheckBox* box = CheckBox::create();
    box->setContentSize({40, 40});
    scene->addChild(box);
    std::vector<int> changes;
    box->onChanged = [&](CheckBox*, bool selected) { changes.push_back(selected); };
    box->setSelected(true);
    tap({0, 0});
    tap({0, 0});
    EXPECT_THAT(changes, ElementsAre(0, 1));
}

// --- Texts ---

TEST_F(WidgetTest, TextSizeFollowsEveryCall) {
    Text* text = Text::create("one two three", "", 20);
    const Size line = text->getContentSize();
    EXPECT_GT(line.width, 60);
    text->setFontSize(40);
    EXPECT_NEAR(text->getContentSize().width, line.width * 2, 0.1f);
    text->setFontSize(20);
    text->setMaxWidth(line.width - 1);
    EXPECT_NEAR(text->getContentSize().height, line.height * 2, 0.1f);
    text->setMaxWidth(0);
    text->setString("one\ntwo\n");
    EXPECT_NEAR(text->getContentSize().height, line.height * 3, 0.1f);
    text->setArea({300, 200});
    EXPECT_EQ(text->getContentSize(), (Size{300, 200}));
}

TEST_F(WidgetTest, ATextShrinksIntoItsBoxAndThenEndsEarlier) {
    Text* text = Text::create("Marigold of the Long Quay", "", 20);
    const Size natural = text->getContentSize();
    struct Case {
        float box, width, height;  // shares of the natural size; the width at most
    };
    for (const auto& [box, width, height] : {Case{2, 1, 1}, Case{0.8f, 0.8f, 0.8f}, Case{0.3f, 0.3f, 0.65f}}) {
        text->setBox(natural.width * box);
        EXPECT_LE(text->getContentSize().width, natural.width * width);
        EXPECT_GT(text->getContentSize().width, natural.width * width * 0.6f);
        EXPECT_NEAR(text->getContentSize().height, natural.height * height, 0.1f);
    }
    EXPECT_EQ(text->getString(), "Marigold of the Long Quay");
}

TEST_F(WidgetTest, LinesBreakWhereReadersExpectIt) {
    struct Case {
        const char* text;
        float letters;  // wide
        bool anywhere;
        std::vector<std::string> lines;
    };
    const Case cases[] = {
        {"一二三四五", 2, false, {"一二", "三四", "五"}},
        {"一二，三四", 2, false, {"一", "二，", "三四"}},  // no line begins with a comma
        {"aa bb", 2.5f, false, {"aa", "bb"}},
        {"mmmmmmmm", 3, false, {"mmm", "mmm", "mm"}},  // wider than a line
        {"m mmmmmm", 6, false, {"m", "mmmmmm"}},
        {"m mmmmmm", 6, true, {"m mmmm", "mm"}},
        {"mmmm mm", 6, true, {"mmmm", "mm"}},  // cutting would gain little
    };
    for (const Case& one : cases) {
        Font& font = Font::get("");
        const std::u32string letters = toLetters(one.text);
        const float width = font.advance(letters[0]) * 20 * one.letters + 0.5f;
        std::vector<std::string> lines;
        for (const TextLine& line : breakLines(letters, font, 20, width, one.anywhere)) {
            lines.push_back(toUtf8(letters.substr(line.begin, line.end - line.begin)));
        }
        EXPECT_EQ(lines, one.lines) << one.text;
    }
}

TEST_F(WidgetTest, BrokenFontsAreNamedOnceAndReplaced) {
    Files::get().write("broken.ttf", "no font at all");
    const float width = Text::create("text")->getContentSize().width;
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Text::create("text", "broken.ttf")->getContentSize().width, width);
        EXPECT_GT(BitmapText::create("text", "broken.ttf")->getContentSize().width, 0);
    }
    EXPECT_THAT(logged, ElementsAre(HasSubstr("broken.ttf"), HasSubstr("broken.ttf")));
}

TEST_F(WidgetTest, NoDamagedFontDoesHarm) {
    const std::string whole = Files::get().readText("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    ASSERT_FALSE(whole.empty());
    Random random(7);
    for (int i = 0; i < 60; ++i) {
        std::string damaged = whole.substr(0, i % 3 ? whole.size() : random.next() % whole.size());
        for (int hits = 0; hits < 40; ++hits) damaged[random.next() % (i % 2 ? 2000 : damaged.size())] = random.next();
        const std::string name = "damaged" + std::to_string(i) + ".ttf";
        Files::get().write(name, damaged);
        Font& font = Font::get(name);
        for (char32_t letter : std::u32string(U"Agß港")) {
            EXPECT_TRUE(std::isfinite(font.advance(letter)));
            font.glyph(letter, {80, 8, 2});
        }
    }
}

TEST_F(WidgetTest, ATappedFieldIsTypedInto) {
    TextField* field = TextField::create("name");
    field->setArea({200, 40});
    field->setMaxLength(4);
    scene->addChild(field);
    std::vector<int> events;
    field->setEditorListener([&](Widget*, int event) { events.push_back(event); });

    Input::get().type("lost");
    tap({10, 10});
    for (const char* typed : {"M", "ara", "x", "\b", "é"}) Input::get().type(typed);
    EXPECT_EQ(field->getString(), "Maré");
    tap({500, 500});
    Input::get().type("lost");
    EXPECT_EQ(field->getString(), "Maré");
    EXPECT_EQ(events.front(), TextField::opened);
    EXPECT_EQ(events.back(), TextField::closed);
    field->setTyping(true);
    Input::get().type("\t");
    Input::get().type("lost");
    EXPECT_EQ(field->getString(), "Maré");
    EXPECT_EQ(events.back(), TextField::tabbed);
}

TEST_F(WidgetTest, AFieldShowsWhatIsTypedLastAndOfAPasswordOnlyDots) {
    struct Seen : TextField {
        using TextField::shownString;
    };
    Seen* field = onScene(make<Seen>());
    field->setArea({100, 40});
    field->setHint("name");
    EXPECT_EQ(field->shownString(), "name");
    field->setString("Marigold of the Long Quay");
    EXPECT_THAT(field->shownString(), testing::StartsWith("Mari"));
    field->setTyping(true);
    EXPECT_THAT(field->shownString(), testing::EndsWith("Quay"));
    field->setPassword(true);
    field->setString("wick");
    EXPECT_EQ(field->shownString(), "••••");
    field->removeFromParent();
    EXPECT_FALSE(Input::get().isTyping()) << "the page has gone";
}

TEST_F(WidgetTest, RichTextFlowsAndGrowsDown) {
    RichText* text = make<RichText>();
    text->addText(1, {}, 255, "first words ", "", 20);
    text->addText(2, {255, 0, 0}, 255, "and more of them", "", 20);
    text->setOneLine(true);
    text->layOut();
    const Size natural = text->getContentSize();
    text->setOneLine(false);
    text->setContentSize({natural.width / 2 + 20, 0});
    text->layOut();
    EXPECT_EQ(text->getContentSize().width, natural.width / 2 + 20);
    EXPECT_NEAR(text->getContentSize().height, natural.height * 2, 0.1f);
}

TEST_F(WidgetTest, AVideoIsOverInTheNextFrame) {
    VideoView* view = make<VideoView>();
    std::vector<int> states;
    view->onState = [&](VideoView*, VideoView::State state) { states.push_back(state); };
    scene->addChild(view);
    view->play();
    EXPECT_THAT(states, ElementsAre(VideoView::playing));
    frame();
    EXPECT_THAT(states, ElementsAre(VideoView::playing, VideoView::completed));
}

TEST_F(WidgetTest, QuickTapsInOnePlaceBelongToTheButtonTheyBeganOnUntilTheHandRests) {
    std::string heard;
    const auto button = [&](const char* name) {
        auto* const made = onScene(make<Widget>(), 100, 100);
        made->setContentSize({80, 80});
        made->setClickListener([&heard, name](Widget*) { heard += name; });
        return made;
    };
    const auto pass = [this](int frames) {
        while (frames--) frame(0.05f);
    };
    const auto hammer = [&](int taps) {
        for (; taps > 0; --taps, pass(6)) tap({100, 100});
    };
    button("below ");
    Widget* const page = button("page ");
    hammer(3);
    EXPECT_EQ(heard, "page page page ") << "a stepper counts each";

    heard.clear();
    page->removeFromParent();
    hammer(5);
    EXPECT_EQ(heard, "") << "meant for the page that has left";
    button("above ");
    tap({100, 100});
    EXPECT_EQ(heard, "") << "nor for what has just appeared";
    frame(0.5f);
    tap({100, 100});
    EXPECT_EQ(heard, "") << "nobody saw it while the game was busy";
    pass(9);
    tap({100, 100});
    EXPECT_EQ(heard, "above ");

    heard.clear();
    button("shop ")->setClickListener([&heard](Widget*) {
        heard += "bought ";
        Input::get().hearOnce();
    });
    pass(9);
    hammer(10);
    EXPECT_EQ(heard, "bought ");
    pass(9);
    hammer(1);
    EXPECT_EQ(heard, "bought bought ") << "the hand has rested";
}

TEST_F(WidgetTest, WhatGoesStepByStepGoesOnUnderAFingerThatStaysUntilItCanNot) {
    int taps = 0;
    int possible = 100;
    Widget* const button = onScene(make<Widget>(), 100, 100);
    button->setContentSize({80, 80});
    button->setClickListener([&](Widget*) {
        Input::get().hearOnce();
        if (++taps == possible) button->isStepwise = false;
    });
    const auto tapsOfHolding = [&](float seconds) {
        taps = 0;
        Input::get().touch(TouchType::began, {100, 100});
        while ((seconds -= 0.05f) > 0) frame(0.05f);
        Input::get().touch(TouchType::ended, {100, 100});
        for (int i = 0; i < 20; ++i) frame(0.05f);
        return taps;
    };
    EXPECT_EQ(tapsOfHolding(2), 1);
    button->isStepwise = true;
    EXPECT_EQ(tapsOfHolding(0.4f), 1);
    EXPECT_EQ(tapsOfHolding(1.23f), 3) << "at 0.5, 0.8 and 1.1 seconds, and none for the lifted finger";
    Input::get().touch(TouchType::began, {100, 100});
    for (int i = 0; i < 20; ++i) frame(0.05f);
    taps = 0;
    Input::get().letAllGo();
    for (int i = 0; i < 20; ++i) frame(0.05f);
    EXPECT_EQ(taps, 0) << "the window has gone, and the finger's end isn't heard";
    possible = 2;
    EXPECT_EQ(tapsOfHolding(3), 2) << "there is no further step";
    button->isStepwise = true;
    button->setClickListener([&](Widget*) {
        if (++taps != 2) return;
        Panel* const question = onScene(make<Panel>());
        question->setContentSize({200, 200});
        question->setClickListener([&](Widget*) { taps = 99; });
    });
    EXPECT_EQ(tapsOfHolding(3), 2) << "nor does it answer a question";
}

TEST_F(WidgetTest, AWayBackLeadsOnThroughPagesAndWhatCoversForAMomentOnlyHoldsTapsBack) {
    std::string heard;
    const auto button = [&](const std::string& name, bool leadsBack, Fn<Widget*> act) {
        Widget* const made = onScene(make<Widget>(), 100, 100);
        made->setContentSize({50, 50});
        if (leadsBack) KeyMark::put(*made, {keyBack});
        made->setClickListener([=, &heard](Widget* tapped) {
            heard += name;
            act(tapped);
        });
    };
    const auto leave = [](Widget* page) { page->removeFromParent(); };
    button("town ", false, leave);
    button("map ", true, leave);
    button("notice ", true, leave);
    for (int i = 0; i < 4; ++i, frame(0.05f)) tap({100, 100});
    EXPECT_EQ(heard, "notice map ");

    for (int i = 0; i < 3; ++i) frame(0.2f);  // a slow computer's hands rest no later
    heard.clear();
    Ref<Node> cover;
    button("step ", false, [&](Widget*) {
        cover = onScene(make<Node>(), 0, 0);
        const auto listener = Ref<TouchListener>::adopt(new TouchListener);
        listener->onTouchBegan = [](Touch&) { return true; };
        listener->setSwallowTouches(true);
        listener->holdsTapsBack = true;
        Input::get().add(listener, cover);
    });
    for (int i = 0; i < 3; ++i, frame(0.05f)) tap({100, 100});
    for (int i = 0; i < 20; ++i) frame(0.05f);
    EXPECT_EQ(heard, "step ") << "the answer is late";
    for (int i = 0; i < 4; ++i, frame(0.05f)) cover->removeFromParent();
    EXPECT_EQ(heard, "step step step ");

    for (int i = 0; i < 3; ++i) frame(0.2f);
    heard.clear();
    Input::get().touch(TouchType::began, {100, 100});
    static_cast<Widget*>(Input::get().claimersOf(0).front())->isStepwise = true;
    for (int i = 0; i < 18; ++i, frame(0.2f))
        if (i % 3 == 0) cover->removeFromParent();
    Input::get().touch(TouchType::ended, {100, 100});
    EXPECT_THAT(heard, HasSubstr("step step step step ")) << "nor does a finger that stays";
}
