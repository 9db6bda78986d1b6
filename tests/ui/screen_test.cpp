#include "screens.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr qd::Ev<int> letterCame{"test letter came"};
std::vector<int> letters[2];

struct LetterRow : Screen<LetterRow> {
    Child<Text> name{this, "name"};
};

struct LetterUI : Screen<LetterUI> {
    Popup body{this, "body"};
    Child<Button> close{this, "body/close"};
    Child<Text> text{this, "body/text"};

    void initFields() override {
        tap(close, [this] { body.close(); });
    }
    void setLetter(int letter) { text->setString("letter " + std::to_string(letter)); }
};

// A list in two tabs; a row opens its letter.
struct LettersUI : Screen<LettersUI> {
    Tabs tabs{this, {"system", "guild"}};
    Child<Text> empty{this, "empty"};
    Rows<LetterRow, int> rows{this, "rows", {400, 100}};
    int drawn = 0;

    void initFields() override {
        tabs.tapped = [this](int tab) { tabs.open(tab), refresh(); };
        rows.fill = [](LetterRow& row, int letter) { row.name->setString(std::to_string(letter)); };
        rows.tapped = [](int letter) {
            openScreen<LetterUI>([letter](LetterUI& screen) {
                screen.setLetter(letter);
                screen.show();
            });
        };
        refreshOn(letterCame);
    }
    void refresh() override {
        rows.show(letters[tabs.getOpen()]);
        empty->setVisible(letters[tabs.getOpen()].empty());
        ++drawn;
    }
};

// A shelf that goes to the right.
struct ShelfUI : Screen<ShelfUI> {
    Rows<LetterRow, int> rows{this, "rows", {400, 100}, Way::horizontal};

    void initFields() override { bar = rows.addScrollBar(); }
    Node* bar = nullptr;
};

struct ScreenTest : ScreenStage {
    void SetUp() override {
        ScreenStage::SetUp();
        letters[0] = {11, 12, 13};
        letters[1] = {};
        registerScreen<LettersUI>("LettersUI", "csd/letters.csb");
        registerScreen<LetterUI>("LetterUI", "csd/letter.csb");
        registerScreen<LetterRow>("LetterRow", "csd/letterRow.csb");
        layout("letters", R"(letters LettersUI 0,0 960x540
  system,guild button 100,500 100x40 step=120,0
  rows panel 20,20 400x300
  empty text 200,200 "OK" hide
)");
        layout("letterRow", "row LetterRow 0,0 400x100\n  name text 200,50\n");
        layout("letter", R"(letter LetterUI 0,0 960x540
  body panel 0,0 400x200 anchor=0.5,0.5
    text text 200,100
    close button 200,30
)");
    }

    template <class T>
    T* open() {
        openScreen<T>([](T& screen) { screen.show(); });
        frame();
        return dynamic_cast<T*>(screens.findNode(className<T>));
    }
};

}  // namespace

TEST_F(ScreenTest, AScreenShowsItsListAndFollowsTheEvents) {
    auto* screen = open<LettersUI>();
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->rows.getItems(), letters[0]);
    EXPECT_FALSE(screen->empty->isVisible());

    letters[0].push_back(14);
    int payload = 14;
    raise(letterCame, &payload);
    EXPECT_EQ(screen->rows.getCount(), 4);

    tapOn(screen->tabs[1]);
    EXPECT_TRUE(screen->empty->isVisible());

    const Ref<LettersUI> kept = screen;
    screen->hide();
    frame();
    const int drawn = screen->drawn;
    raise(letterCame, &payload);
    EXPECT_EQ(screen->drawn, drawn) << "a closed screen still listens";
}

TEST_F(ScreenTest, ATapOnTheOpenTabReachesNothingBehindIt) {
    auto* screen = open<LettersUI>();
    bool closes = false;
    screen->setClickListener([&closes](Widget*) { closes = true; });
    tapOn(screen->tabs[0]);
    EXPECT_FALSE(closes);
    tap(screen->toWorld({600, 500}));  // beside it
    EXPECT_TRUE(closes);
}

TEST_F(ScreenTest, AListThatGetsShorterStaysInSight) {
    auto* screen = open<LettersUI>();
    screen->rows.show({1, 2, 3, 4, 5, 6, 7, 8, 9});
    screen->rows.view()->setContentOffset({0, 0});  // its end
    for (const std::vector<int>& fewer : {std::vector{1, 2, 3, 4, 5}, {1, 2}}) {
        screen->rows.show(fewer);
        const std::vector<LetterRow*> seen = screen->rows.inSight();
        ASSERT_EQ(seen.size(), std::min<size_t>(3, fewer.size()));
        EXPECT_EQ(seen.back()->name->getString(), std::to_string(fewer.back()));
    }
}

TEST_F(ScreenTest, NewsDoNotTakeARowFromUnderTheFinger) {
    auto* list = open<LettersUI>();
    const Vec2 second = list->rows.view()->toWorld({200, 150});
    Input::get().touch(TouchType::began, second);
    letters[0] = {21, 22};
    int payload = 21;
    raise(letterCame, &payload);
    frame();
    Input::get().touch(TouchType::ended, second);
    frame(0.3f);
    auto* letter = dynamic_cast<LetterUI*>(screens.findNode("LetterUI"));
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->text->getString(), "letter 12") << "the one that was pressed";
    ASSERT_EQ(list->rows.inSight().size(), 2u);
    EXPECT_EQ(list->rows.inSight()[0]->name->getString(), "21");
}

TEST_F(ScreenTest, TheBarOfAShelfBeginsAtItsUpperLeft) {
    registerScreen<ShelfUI>("ShelfUI", "csd/shelf.csb");
    layout("shelf", "shelf ShelfUI 0,0 960x540\n  rows panel 20,20 400x300\n");
    auto* screen = open<ShelfUI>();
    screen->rows.show({1, 2, 3});
    frame();
    const Vec2 thumb = middle(static_cast<ImageView*>(screen->bar->getChildren()[1].get()));
    EXPECT_LT(thumb.x, middle(screen->rows.view()).x);
    EXPECT_GT(thumb.y, middle(screen->rows.view()).y);
}

TEST_F(ScreenTest, ATappedRowOpensItsScreen) {
    auto* list = open<LettersUI>();
    tap(list->rows.view()->toWorld({200, 150}));  // the second of three rows
    frame(0.3f);
    auto* letter = dynamic_cast<LetterUI*>(screens.findNode("LetterUI"));
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->text->getString(), "letter 12");
    EXPECT_FALSE(list->isFocused());

    const Ref<LetterUI> kept = letter;
    tapOn(letter->close);
    tapOn(letter->close);  // a double tap closes nothing else
    for (int i = 0; i < 20; ++i) frame();
    EXPECT_FALSE(letter->getParent());
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_TRUE(list->isFocused());
}

TEST_F(ScreenTest, AFingerThatSlidesOffAButtonDoesntPressIt) {
    const Ref<LetterUI> letter = open<LetterUI>();
    wait(0.5f);
    swipe(middle(letter->close), {5, 5});
    wait(0.5f);
    EXPECT_TRUE(letter->getParent());
    tapOn(letter->close);
    wait(0.5f);
    EXPECT_FALSE(letter->getParent());
}

TEST_F(ScreenTest, WhatALayoutLacksIsNamedAndHidden) {
    struct TornUI : Screen<TornUI> {
        Child<Text> lost{this, "a/lost"};
    };
    registerScreen<TornUI>("TornUI", "csd/torn.csb");
    layout("torn", "torn TornUI 0,0 960x540\n  a panel 0,0 10x10\n");
    auto* screen = open<TornUI>();
    screen->lost->setString("nobody sees this");
    EXPECT_FALSE(screen->lost->isVisible());
    EXPECT_THAT(logged, Contains(HasSubstr("TornUI: its layout has no \"a/lost\"")));
}

TEST_F(ScreenTest, AScreenThatCannotOpenLeavesAWayOn) {
    std::vector<std::string> heard;
    Listeners listeners;
    for (const char* name : {"ShowLoadUI", "HideLoadUI", "ShowSysMsg"}) {
        listeners.add(name, [&](Event& event) { heard.push_back(event.getName()); });
    }
    std::filesystem::remove(folder + "csd/letters.lay");
    EXPECT_FALSE(open<LettersUI>());
    EXPECT_THAT(heard, ElementsAre("ShowLoadUI", "HideLoadUI", "ShowSysMsg"));

    heard.clear();
    showScreen("NobodyRegisteredThisUI");
    EXPECT_THAT(heard, ElementsAre("ShowLoadUI", "HideLoadUI", "ShowSysMsg"));
    EXPECT_THAT(logged, Contains(HasSubstr("NobodyRegisteredThisUI")));
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
}

TEST_F(ScreenTest, TallWindowsLiftWhatMayMove) {
    layout("letters", R"(letters LettersUI 0,0 960x540
  system,guild,noAdjust_sky,noAdjust button 100,500 100x40
  rows panel 20,20 400x300
)");
    director.setDesignSize({1920, 1440});
    auto* screen = open<LettersUI>();
    EXPECT_EQ(screen->getChild("system")->getY(), 590);
    EXPECT_EQ(screen->getChild("noAdjust")->getY(), 590);
    EXPECT_EQ(screen->getChild("noAdjust_sky")->getY(), 500);
    director.setDesignSize({1920, 1080});
}

TEST_F(ScreenTest, NestedLayoutsAnswerTheirOwnCallbacksAndNeverNestForEver) {
    layout("letters", R"(letters LettersUI 0,0 960x540
  background layout 0,0 file=csd/editorcommon/Background1.csb
  again layout 0,0 file=csd/loop.csb
  gone layout 0,0 file=csd/gone.csb
)");
    layout("loop", "loop node 0,0\n  again layout 0,0 file=csd/loop.csb\n");
    auto* screen = open<LettersUI>();
    ASSERT_TRUE(screen);
    EXPECT_TRUE(screen->getChild("again"));
    EXPECT_FALSE(screen->getChild("again/again"));
    EXPECT_FALSE(screen->getChild("gone"));

    int returns = 0;
    Listeners listeners;
    listeners.add("msg_click_return_button", [&](Event&) { ++returns; });
    tapOn(screen->getChild<Button>("background/btnReturn"));
    EXPECT_EQ(returns, 1);
}
