// Pages of the interface: widgets, lists, texts.
#include "app/workshop/gallery/gallery.h"
#include "app/workshop/gallery/gallery_parts.h"

using namespace engine;
using namespace gallery;

namespace {

void shrinkWhilePressed(Widget* widget) {
    widget->setTouchListener([](Widget* self, TouchType type) {
        if (type == TouchType::began) self->runAction(scaleTo(0.08f, 0.9f));
        if (type == TouchType::ended || type == TouchType::cancelled) self->runAction(scaleTo(0.12f, 1));
    });
}

void addButtons(Node* paper) {
    label(paper, "Buttons", {150, 400}, 18, ink, "bold");
    Button* primary = button(paper, "primary", "Set out", {60, 325, 180, 48});
    Text* taps = label(paper, "not tapped yet", {150, 306}, 12, hint);
    shrinkWhilePressed(primary);
    primary->setClickListener(
        [taps, count = 0](Widget*) mutable { taps->setString("tapped " + std::to_string(++count) + " times"); });
    shrinkWhilePressed(button(paper, "secondary", "Stay", {60, 232, 180, 48}));
    button(paper, "primary", "Too late", {60, 168, 180, 48})->setEnabled(false);
    const char* const icons[] = {"mail", "bag", "guild"};
    for (int i = 0; i < 3; ++i) {
        Button* round = Button::create("kit/button-round-normal.png", "kit/button-round-pressed.png");
        round->setPosition(74 + 76 * static_cast<float>(i), 100);
        shrinkWhilePressed(round);
        paper->addChild(round);
        picture(round, "kit/icon-" + std::string(icons[i]) + ".png", {32, 32})->setScale(0.75f);
    }
}

void addChoices(Node* paper) {
    label(paper, "Choices", {400, 400}, 18, ink, "bold");
    const char* const names[] = {"Music", "Voices", "Rain"};
    for (int i = 0; i < 3; ++i) {
        const float y = 349 - 48 * static_cast<float>(i);
        CheckBox* box = CheckBox::create("kit/check-off.png", "kit/check-on.png");
        box->setPosition(326, y);
        box->setSelected(i != 1);
        paper->addChild(box);
        label(paper, names[i], {352, y}, 14)->setAnchorPoint({0, 0.5f});
        CheckBox* flip = CheckBox::create("kit/switch-off.png", "kit/switch-on.png");
        flip->setPosition(468, y);
        flip->setSelected(i != 0);
        paper->addChild(flip);
    }
    label(paper, "Writing", {400, 190}, 18, ink, "bold");
    plate(paper, "kit/well.png", {300, 112, 200, 48}, {8, 12, 8, 8});
    TextField* name = TextField::create("Tap to write your name", "", 14);
    name->setTextColor(ink);
    name->setHint("Tap to write your name", hint);
    name->setArea({180, 36});
    name->setPosition(400, 134);
    name->setMaxLength(20);
    paper->addChild(name);
}

void addBars(Node* paper) {
    label(paper, "Bars and frames", {710, 400}, 18, ink, "bold");
    const char* const kinds[] = {"health", "energy", "experience"};
    for (int i = 0; i < 3; ++i) {
        const float y = 349 - 36 * static_cast<float>(i);
        plate(paper, "kit/bar-track.png", {560, y - 10, 300, 20}, {10, 0, 10, 0});
        LoadingBar* bar = LoadingBar::create("kit/bar-" + std::string(kinds[i]) + ".png");
        bar->setInsets({7, 0, 7, 0});
        bar->setContentSize({294, 14});
        bar->setPosition(710, y);
        bar->setFromRight(i == 2);
        bar->schedule("fill", [bar, percent = 30.0f * static_cast<float>(i)](float dt) mutable {
            percent = percent > 100 ? 0 : percent + 25 * dt;
            bar->setPercent(percent);
        });
        paper->addChild(bar);
    }
    const char* const things[] = {"gems", "gold", "heart", "energy", "star-on", "lock"};
    for (int i = 0; i < 6; ++i) {
        const Vec2 at{600 + 110 * static_cast<float>(i % 3), 200 - 92 * static_cast<float>(i / 3)};
        picture(paper, "kit/frame-" + std::to_string(i + 1) + ".png", at);
        picture(paper, "kit/" + std::string(things[i]) + ".png", at);
        Text* amount = label(paper, std::to_string((i + 3) * (i + 1)), at + Vec2{28, -24}, 12, foam, "bold");
        amount->setAnchorPoint({1, 0.5f});
        amount->setOutline(ink, 2);
    }
}

// Fifty letters; only those in sight exist.
struct Letters : Object, TableViewDataSource, TableViewDelegate {
    Text* told;
    explicit Letters(Text* told) : told(told) {}

    int numberOfCellsInTableView(TableView*) override { return 50; }
    Size cellSizeForTable(TableView*) override { return {430, 66}; }

    TableCell* tableCellAtIndex(TableView* table, int row) override {
        static const char* const senders[] = {"Wick", "The harbour office", "Pearl", "Bolt's workshop", "A Nipper?"};
        static const char* const icons[] = {"gift", "trophy", "mail", "settings", "help"};
        TableCell* cell = table->takeFreeCell();
        if (!cell) cell = make<TableCell>();
        cell->removeAllChildren();
        plate(cell, "kit/row-normal.png", {0, 4, 425, 58}, {12, 12, 12, 12})->setName("paper");
        picture(cell, "kit/icon-" + std::string(icons[row % 5]) + ".png", {36, 34})->setScale(0.75f);
        label(cell, "Letter " + std::to_string(row + 1), {70, 44}, 16, ink, "bold")->setAnchorPoint({0, 0.5f});
        label(cell, senders[row % 5], {70, 22}, 12, hint)->setAnchorPoint({0, 0.5f});
        return cell;
    }

    void look(TableCell* cell, const char* picture) { cell->getChild<ImageView>("paper")->setPicture(picture); }
    void tableCellHighlight(TableView*, TableCell* cell) override { look(cell, "kit/row-selected.png"); }
    void tableCellUnhighlight(TableView*, TableCell* cell) override { look(cell, "kit/row-normal.png"); }
    void tableCellTouched(TableView*, TableCell* cell) override {
        told->setString("You opened letter " + std::to_string(cell->getIndex() + 1) + ".");
    }
};

}  // namespace

void fillWidgets(Node* paper) {
    addButtons(paper);
    addChoices(paper);
    addBars(paper);
}

void fillLists(Node* paper) {
    Text* told = label(paper, "Tap a letter, or pull the list.", {245, 32}, 14, hint);
    Letters* letters = make<Letters>(told);
    TableView* table = TableView::create(letters, {430, 360});
    table->userObject = letters;
    table->setDelegate(letters);
    table->setTopDown(true);
    table->setPosition(30, 55);
    paper->addChild(table);

    label(paper, "Pages", {700, 405}, 18, ink, "bold");
    PageView* pages = make<PageView>();
    pages->setContentSize({380, 180});
    pages->setPosition(510, 210);
    const std::pair<const char*, const char*> guard[] = {
        {"mara", "Mara"}, {"bolt", "Bolt"}, {"wick", "Wick"}, {"pearl", "Pearl"}};
    for (const auto& [face, name] : guard) {
        Panel* page = make<Panel>();
        plate(page, "kit/well.png", {5, 0, 370, 180}, {8, 12, 8, 8});
        picture(page, "faces/" + std::string(face) + ".png", {100, 90});
        label(page, name, {250, 90}, 22, ink, "bold");
        pages->insertPage(page);
    }
    paper->addChild(pages);
    std::vector<Sprite*> dots;
    for (int i = 0; i < 4; ++i) dots.push_back(picture(paper, "kit/dot.png", {670 + 20 * static_cast<float>(i), 196}));
    const auto mark = [dots](PageView* view) {
        for (int i = 0; i < 4; ++i) dots[i]->setOpacity(i == view->getCurrentPage() ? 255 : 70);
    };
    pages->onPageTurned = mark;
    mark(pages);

    label(paper, "A list to the side", {700, 165}, 18, ink, "bold");
    ListView* things = make<ListView>();
    things->setDirection(Way::horizontal);
    things->setContentSize({380, 90});
    things->setMargin(8);
    things->setPosition(510, 55);
    for (const char* icon :
         {"bag", "mail", "guild", "shop", "chat", "settings", "tasks", "weapons", "chips", "tower"}) {
        ImageView* frame = ImageView::create("kit/frame-empty.png");
        picture(frame, "kit/icon-" + std::string(icon) + ".png", {36, 36});
        things->insertItem(frame);
    }
    paper->addChild(things);
}

void fillTexts(Node* paper) {
    const std::string story =
        "Last night the Nippers came up the pier again, and you sent them home with wet boots. The whole town slept "
        "well.";
    const std::string chinese = "昨夜，小钳子们又爬上了码头，你让它们湿着靴子回了家。全镇的人都睡得很香。";
    label(paper, "Wrapped in a well", {240, 405}, 18, ink, "bold");
    plate(paper, "kit/well.png", {40, 215, 400, 175}, {8, 12, 8, 8});
    const std::pair<const char*, float> texts[] = {{story.c_str(), 368.0f}, {chinese.c_str(), 300.0f}};
    for (const auto& [text, y] : texts) {
        Text* made = Text::create(text, "", 16, 370);
        made->setTextColor(ink);
        made->setAnchorPoint({0, 1});
        made->setPosition(55, y);
        paper->addChild(made);
    }

    label(paper, "Sizes", {240, 190}, 18, ink, "bold");
    float x = 50;
    for (float size : {12.0f, 14.0f, 18.0f, 24.0f, 34.0f, 48.0f}) {
        Text* made = label(paper, "Aa港", {x, 120}, size);
        made->setAnchorPoint({0, 0});
        x += made->getContentSize().width + 12;
    }
    BitmapText* numbers = BitmapText::create("0123456789", "fonts/whitenumbers.fnt");
    numbers->setScale(0.5f);  // drawn for the battle, which has twice as many points
    numbers->setPosition(240, 70);
    paper->addChild(numbers);

    label(paper, "Edges and light", {690, 405}, 18, ink, "bold");
    Panel* night = make<Panel>();
    night->setContentSize({420, 200});
    night->setBackground({43, 58, 103}, 255);
    night->setPosition(480, 190);
    paper->addChild(night);
    const Color3 lantern{255, 183, 3};
    label(night, "Outline", {110, 150}, 36, lantern, "bold")->setOutline(ink, 3);
    label(night, "Shadow", {310, 150}, 36, foam, "bold")->setShadow({0, 0, 0, 200}, {3, -3}, 2);
    label(night, "Glow", {110, 60}, 36, foam, "bold")->setGlow({255, 183, 3, 220});
    label(night, "港口的灯", {310, 60}, 36, lantern, "bold")->setOutline(ink, 3);

    RichText* rich = make<RichText>();
    rich->setContentSize({420, 0});
    rich->addText(0, ink, 255, "Bring ", "", 18);
    rich->addText(0, {229, 72, 77}, 255, "three lanterns ", "bold", 18);
    rich->addImage(0, 255, "kit/gold.png");
    rich->addText(0, ink, 255, " to the old lighthouse, and ", "", 18);
    rich->addText(0, {42, 157, 143}, 255, "mind the ladder.", "bold", 18);
    rich->layOut();
    rich->setAnchorPoint({0, 1});
    rich->setPosition(480, 165);
    paper->addChild(rich);
}
