#include "Classes/UI/KeyRing.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <ranges>
#include <tuple>

#include "Classes/UI/Dialog/NetWaitingUI.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/Tabs.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/cover.h"
#include "engine/system/touch_screen.h"
#include "engine/widgets/key_mark.h"
#include "engine/widgets/tree.h"

using namespace engine;

namespace {

constexpr float secondsBetweenLooks = 0.05f;
constexpr float secondsToRepeat = 0.45f;
constexpr float secondsBetweenRepeats = 0.16f;
// Where the ring has come by itself:
constexpr float secondsToShow = 0.1f;
constexpr float secondsToSee = 0.3f;   // an Enter before isn't meant for that, nor one of a series
constexpr float secondsToBuild = 1;    // for a new page: until then it may find a better place
constexpr float secondsToRest = 0.6f;  // for hands that have fought
constexpr float longestFrame = 0.2f;   // that counts: the game may have stood still
constexpr float margin = 10;
constexpr float steepest = 1.3f;         // so much further that way than aside
constexpr float shareOfBackdrop = 0.5f;  // of the window: whatever is larger only closes what lies before it
constexpr float shareOfPage = 0.7f;      // that a text rolls on at a time
constexpr float behindAll = 10000;
constexpr float nod = 30;  // where an arrow leads nowhere
constexpr float secondsToNod = 0.1f;
constexpr int ringFinger = -keyFire;
constexpr int inFrontOfAll = std::numeric_limits<int>::max();

// --- What can be pressed ---

// A field is as large as the box it stands in.
Rect areaOf(const Node& node) {
    const Node* seen = dynamic_cast<const TextField*>(&node) ? node.getParent() : &node;
    const Size size = seen->getContentSize();
    return sight::inWorld(*seen, {0, 0, size.width, size.height});
}

Vec2 middleOf(const Rect& area) { return {area.x + area.width / 2, area.y + area.height / 2}; }

// A text only says where to tap; a button must take the tap itself.
bool isMeantBy(int key, const Widget& widget) {
    return KeyMark::names(widget, key) &&
           (sight::takesTouches(widget) || (widget.isEnabled() && !dynamic_cast<const Button*>(&widget)));
}

bool isField(const Widget* widget) { return dynamic_cast<const TextField*>(widget); }

bool isOpenField(const Widget* widget) { return isField(widget) && static_cast<const TextField*>(widget)->isTyping(); }

bool isTab(const Widget* widget) { return widget && widget->getTag() == Tabs::tag; }

bool isChoice(Widget&);

bool isSideways(const ScrollView& view) { return view.getDirection() == Way::horizontal; }

// Longer than its window, and nothing in sight can be tapped.
bool isTextToRoll(ScrollView& view) {
    const Size whole = view.getInnerContainerSize();
    const Size seen = view.getContentSize();
    if (isSideways(view) ? whole.width < seen.width + 1 : whole.height < seen.height + 1) return false;
    return std::ranges::none_of(NodeTree::inDrawingOrder(view), [&view](Node* node) {
        auto* part = dynamic_cast<Widget*>(node);
        return part && part != &view && part->isShown() && !part->isClippedAt(sight::middleOf(*part)) &&
               isChoice(*part);
    });
}

bool isChoice(Widget& widget) {
    if (KeyRing::isForFighting(widget) || KeyMark::names(widget, keyRight)) return false;
    if (dynamic_cast<const TapPlace*>(&widget) || isMeantBy('\r', widget)) return true;
    if (auto* view = dynamic_cast<ScrollView*>(&widget)) return isTextToRoll(*view);
    const Size window = Director::get().getWindowSize();
    const Rect area = areaOf(widget);
    const bool isHeard =
        widget.hasListener() || isTab(&widget) || isField(&widget) || dynamic_cast<const CheckBox*>(&widget);
    return isHeard && sight::takesTouches(widget) &&
           area.width * area.height < shareOfBackdrop * window.width * window.height;
}

// There on every page.
bool isMoney(const Node* node) {
    const KLWidget* bar = MainSceneUIManager::getInstance()->getResourceBar();
    return bar && sight::isWithin(node, *bar);
}

// Or the town, where no page is open.
Node* pageOf(Node* node) {
    const Node* root = MainSceneUIManager::getInstance()->getRootNode();
    const Node* scene = Director::get().getRunningScene();
    while (node->getParent() && node->getParent() != root && node->getParent() != scene) node = node->getParent();
    return node;
}

int openPages() { return MainSceneUIManager::getInstance()->getRuningNodesCount(); }

const ScrollView* listOf(const Node* node) {
    while (node && !dynamic_cast<const ScrollView*>(node)) node = node->getParent();
    return static_cast<const ScrollView*>(node);
}

// --- Where the ring begins ---

// Grey or under a lock it only tells why not.
bool isReady(const Widget& widget) {
    return widget.getColor() == Color3{255, 255, 255} && widget.getOpacity() == 255 && !widget.getChildByName("closed");
}

bool isCostly(const Widget& widget) { return KeyMark::names(widget, KeyMark::arrowsOnly); }

// The best place comes first. What a plain button says it does is for the player to choose.
enum class Start { answer, emptyField, nextStep, thing, tab, wayBack, text, openTab, deed, money };

Start startOf(const Widget& widget) {
    const bool isMain = KeyMark::names(widget, '\r') && isReady(widget);
    const bool leadsBack = KeyMark::names(widget, keyBack);
    const auto* field = dynamic_cast<const TextField*>(&widget);
    const auto* button = dynamic_cast<const Button*>(&widget);
    if (isCostly(widget)) return Start::deed;
    if (isMain) return leadsBack ? Start::answer : Start::nextStep;
    if (field && field->getString().empty()) return Start::emptyField;
    if (isTab(&widget)) return widget.hasListener() ? Start::tab : Start::openTab;
    if (isMoney(&widget)) return Start::money;
    if (leadsBack) return Start::wayBack;
    if (button && !button->getTitleText().empty()) return Start::deed;
    return dynamic_cast<const ScrollView*>(&widget) ? Start::text : Start::thing;
}

// What Enter presses also while the mouse hides the ring; a question has to be seen first.
bool isExpected(const Widget& widget, const std::vector<Widget*>& choices) {
    const auto goesOn = [](const Widget* choice) { return startOf(*choice) <= Start::nextStep; };
    return goesOn(&widget) && (startOf(widget) != Start::answer || std::ranges::count_if(choices, goesOn) == 1);
}

// Of several it is the first in the largest list.
Widget* mainOf(const std::vector<Widget*>& choices) {
    const auto rank = [](const Widget* choice) {
        const Vec2 place = middleOf(areaOf(*choice));
        const ScrollView* list = listOf(choice->getParent());
        const Size size = list ? list->getContentSize() : Size();
        return std::tuple(startOf(*choice), -size.width * size.height, place.x - 10 * place.y);
    };
    const auto first = std::ranges::min_element(choices, {}, rank);
    return first == choices.end() ? nullptr : *first;
}

// What a page is about stands in its list, or else beside it.
Widget* mainOfPage(std::vector<Widget*> choices, bool isListed) {
    std::erase_if(choices, [=](const Widget* choice) {
        const Start start = startOf(*choice);
        return isTab(choice) || start == Start::wayBack || start == Start::money ||
               isListed != (listOf(choice->getParent()) != nullptr);
    });
    return mainOf(choices);
}

// A next step in its place, or else its like, after a step that is done the page's next one, the last place on the way
// there, or the nearest; the way out comes last.
Widget* heirOf(const Widget* gone, const Rect& area, const std::vector<Weak<Widget>>& way,
               const std::vector<Widget*>& choices) {
    const Widget* next = gone && KeyMark::names(*gone, '\r') ? mainOf(choices) : nullptr;
    const auto rank = [&](const Widget* choice) {
        const Vec2 middle = middleOf(areaOf(*choice));
        const Start start = startOf(*choice);
        const bool isThere = area.contains(middle);
        const bool isAlike = gone && gone->getName() == choice->getName();
        const bool isNext = choice == next && start <= Start::nextStep;
        return std::tuple(start >= Start::wayBack, isThere ? start : Start::thing, !isAlike, !isNext, !isThere,
                          std::ranges::find(way, choice, &Weak<Widget>::get) - way.begin(),
                          (middle - middleOf(area) + Vec2{-margin, margin}).length());
    };
    return *std::ranges::min_element(choices, {}, rank);
}

// --- Where an arrow leads ---

// As the eye goes, from edge to edge: the nearest. Left and right stay in their row; only behind its end comes what
// lies clearly that way. Negative: it doesn't lie that way.
float distance(const Rect& from, const Rect& to, Vec2 way) {
    const bool isLevel = way.x != 0;
    const Vec2 by = middleOf(to) - middleOf(from);
    const Size both{from.width + to.width, from.height + to.height};
    const float ahead = by.x * way.x + by.y * way.y;
    const float offLine = std::abs(isLevel ? by.y : by.x);
    const float gap = ahead - (isLevel ? both.width : both.height) / 2;
    const float aside = offLine - (isLevel ? both.height : both.width) / 2;
    const bool isInLine = aside < -margin;
    if (ahead < margin || (!isInLine && gap + margin < (isLevel ? steepest * aside : 0))) return -1;
    return (isInLine || !isLevel ? 0 : behindAll) + std::max(0.0f, gap) + 2 * std::max(0.0f, aside) + 0.3f * offLine;
}

// What a list hides behind its edge doesn't lie beside the buttons below it; for its own rows it lies behind them.
Rect areaFrom(const Widget* last, const Widget& widget) {
    const Rect whole = areaOf(widget);
    const ScrollView* list = listOf(widget.getParent());
    if (!list || (last && sight::isWithin(last, *list))) return whole;
    const Rect seen = areaOf(*list);
    const Vec2 low{std::max(whole.x, seen.x), std::max(whole.y, seen.y)};
    return {low.x, low.y, std::min(whole.x + whole.width, seen.x + seen.width) - low.x,
            std::min(whole.y + whole.height, seen.y + seen.height) - low.y};
}

// The money and what the back key does: sideways only in their row, else behind all.
Widget* nextOf(const std::vector<Widget*>& choices, const Widget* last, const Rect& area, Vec2 way) {
    Widget* next = nullptr;
    float least = 0;
    for (Widget* choice : choices) {
        if (choice == last) continue;
        float far = distance(area, areaFrom(last, *choice), way);
        const bool isLast = isMoney(choice) || KeyMark::names(*choice, keyBack);
        if (isLast && (far >= behindAll || (far >= 0 && way.y > 0))) far = way.x != 0 ? -1 : far + behindAll;
        if (far < 0 || (next && far >= least)) continue;
        next = choice;
        least = far;
    }
    return next;
}

// --- Lists ---

// The one that can be scrolled that way.
ScrollView* viewAround(Node* node, Vec2 way) {
    for (; node; node = node->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(node);
        if (!view || view->getDirection() == (way.x != 0 ? Way::vertical : Way::horizontal)) continue;
        const Size whole = view->getInnerContainerSize();
        const Size seen = view->getContentSize();
        if (way.x != 0 ? whole.width > seen.width : whole.height > seen.height) return view;
    }
    return nullptr;
}

// Its content moves so far over the window, at most to its ends: how far it does.
Vec2 scrollBy(ScrollView& view, Vec2 by, bool animated = false) {
    const Size seen = view.getContentSize();
    const Size whole = view.getInnerContainerSize();
    const Vec2 before = view.getContentOffset();
    const Vec2 wanted = before + view.toLocal(by) - view.toLocal({});
    const Vec2 target{std::clamp(wanted.x, seen.width - whole.width, 0.0f),
                      std::clamp(wanted.y, seen.height - whole.height, 0.0f)};
    if (target != before) view.setContentOffset(target, animated);
    return view.toWorld(target) - view.toWorld(before);
}

// How far a thing must move to lie within a view, with a glimpse of its neighbours.
float wayInto(float low, float length, float least, float room) {
    const float glimpse = std::clamp((room - length) / 2, 0.0f, 2 * margin);
    return std::max(least + glimpse - low, std::min(least + room - glimpse - low - length, 0.0f));
}

// With all that stands in its row, or on its page of a map.
Rect rowOf(const Widget& widget) {
    const Node* row = &widget;
    while (row && !dynamic_cast<const TableCell*>(row)) row = row->getParent();
    return areaOf(row ? *row : widget);
}

void bringIntoView(const Widget& widget) {
    for (Node* around = widget.getParent(); around; around = around->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(around);
        if (!view) continue;
        const Rect own = rowOf(widget);
        const Rect seen = areaOf(*view);
        const Vec2 way{wayInto(own.x, own.width, seen.x, seen.width), wayInto(own.y, own.height, seen.y, seen.height)};
        scrollBy(*view, way, true);
    }
}

}  // namespace

void KeyRing::serve(Node* ground, Fn<> goAway, std::function<bool()> isFought) {
    ground->runAction(call(
        [=] { Director::get().getRunningScene()->addChild(make<KeyRing>(ground, goAway, isFought), inFrontOfAll); }));
}

KeyRing::KeyRing(Node* ground, Fn<> goAway, std::function<bool()> isFought)
    : ground(ground), goAway(std::move(goAway)), isFought(std::move(isFought)) {
    if (!this->isFought && openPages() > 0) places = {{{}, pageOf(ground), leftInTown}};  // back from a fight
}

bool KeyRing::init() {
    constexpr const char* picture = "kit/key-ring.png";
    setVisible(false);
    SpriteFactory::getInstance()->addSpriteFrames(picture);
    setPicture(picture);
    setInsets({20, 20, 20, 20});
    setNineSlice(true);
    setScale(2);
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = [this](int key) { onKey(key); };
    keys->onKeyReleased = [this](int key) {
        if (key == '\r' || key == keyFire) Input::get().touch(TouchType::ended, touchedAt, ringFinger);
        if (key == keyBack) goBack();
    };
    Input::get().add(keys, this);
    scheduleUpdate();
    return true;
}

void KeyRing::update(float dt) {
    dt = std::min(dt, longestFrame);
    age += dt;
    sinceNews += dt;
    bow = bow * std::exp(-dt / secondsToNod);
    sinceFight = isFought && isFought() ? 0 : sinceFight + dt;
    if (isByKeys) repeatHeldKey(dt);
    if ((untilLook -= dt) <= 0) look();
    setVisible(isByKeys && now && now->isShown() && (!isNew || sinceNews >= secondsToShow));
    shownOn = isVisible() ? now : nullptr;
    if (isVisible()) fit();
}

// It breathes, so that it is found on any ground.
void KeyRing::fit() {
    const Rect area = areaOf(*now);
    const float reach = (dynamic_cast<const Text*>(now.get()) ? 28 : 17) + 2 * std::sin(6 * age);
    setContentSize({area.width / 2 + reach, area.height / 2 + reach});
    setPosition(getParent()->toLocal(middleOf(area) + bow));
}

// --- Keys ---

void KeyRing::onKey(int key) {
    heldKey = sinceFight < secondsToRest ? 0 : key;
    untilRepeat = secondsToRepeat;
    if (key == '\r' || key == keyFire) press();
    if (key == keyLeft) move({-1, 0});
    if (key == keyRight) move({1, 0});
    if (key == keyUp) move({0, 1});
    if (key == keyDown) move({0, -1});
    sinceNews = 0;
}

void KeyRing::repeatHeldKey(float dt) {
    if (heldKey < keyLeft || heldKey > keyDown || !Input::get().isKeyDown(heldKey)) return;
    if ((untilRepeat -= dt) > 0) return;
    onKey(heldKey);
    untilRepeat = secondsBetweenRepeats;
}

// As a finger does. While the mouse hides the ring, the next step is meant.
void KeyRing::press() {
    Widgets open = choices();
    Widget* pressed = now;
    if ((isNew && sinceNews < secondsToSee) || !std::ranges::count(open, pressed)) return;
    if (!isVisible() && !isOpenField(pressed) && !isExpected(*pressed, open)) return;
    if (const auto* text = dynamic_cast<const ScrollView*>(pressed))  // it rolls on
        return move(isSideways(*text) ? Vec2{1, 0} : Vec2{0, -1});
    if (isField(pressed)) {  // the next one, or what the words are for
        std::erase(open, pressed);
        pressed = mainOf(open);
        if (isField(pressed)) return layOn(pressed);
    }
    if (pressed && startOf(*pressed) == Start::openTab) return enterPage(open);
    const auto place = pressed ? sight::openPlaceOf(*pressed, sight::shownNodes()) : std::nullopt;
    if (!place) return;
    isNew = false;
    touchedAt = *place;
    Input::get().touch(TouchType::began, touchedAt, ringFinger);
}

void KeyRing::move(Vec2 way) {
    look();  // a slow computer may not have seen the newest page yet
    const bool isComing = isNew && sinceNews < secondsToShow;
    if (!now || !(shownOn || isComing)) return;
    Rect from = areaOf(*now);
    auto* text = dynamic_cast<ScrollView*>(now.get());
    const Vec2 page{shareOfPage * from.width * way.x, shareOfPage * from.height * way.y};
    if (text && scrollBy(*text, page * -1, true) != Vec2()) return;
    const Widgets open = choices();
    const bool undoes = way == cameBy * -1 && !cameFrom.empty() && std::ranges::count(open, cameFrom.front().get());
    Widget* next = undoes ? cameFrom.front().get() : nextInList(from, way);
    if (!next) next = nextOf(open, now, from, way);
    if (!next && way.x != 0 && listOf(now)) next = mainOfPage(open, false);  // the way out of a long list
    if (!next) return void(bow = way * nod);
    std::vector<Weak<Widget>> walked = std::move(cameFrom);
    std::erase(walked, now);
    walked.insert(walked.begin(), now);
    if (listOf(now)) walked.clear();  // its rows come and go
    layOn(next);
    isNew = false;
    cameFrom = std::move(walked);
    cameBy = way;
    update(0);
}

// The rest of a list comes before what lies behind its end. A long one only holds the rows in sight.
Widget* KeyRing::nextInList(Rect& from, Vec2 way) const {
    ScrollView* list = viewAround(now->getParent(), way);
    const Rect row = rowOf(*now);
    for (int step = 0; list && step < 3; ++step) {
        Widgets rows;  // also those out of sight
        for (Node* node : NodeTree::inDrawingOrder(*list)) {
            auto* widget = dynamic_cast<Widget*>(node);
            if (widget && widget->isShown() && isChoice(*widget)) rows.push_back(widget);
        }
        if (Widget* next = nextOf(rows, now, from, way)) return next;
        const Vec2 moved = scrollBy(*list, {-way.x * row.width, -way.y * row.height});
        if (moved == Vec2()) break;
        from.x += moved.x;
        from.y += moved.y;
    }
    return nullptr;
}

void KeyRing::goBack() {
    if (stopTelling()) return;
    const std::vector<Node*> shown = sight::shownNodes();
    for (const Node* node : shown | std::views::reverse) {
        const auto* widget = dynamic_cast<const Widget*>(node);
        const auto place = widget && isMeantBy(keyBack, *widget) ? sight::openPlaceOf(*widget, shown) : std::nullopt;
        if (!place) continue;
        for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, *place, -keyBack);
        return;
    }
    const Size window = Director::get().getWindowSize();
    const Node* front = sight::takerAt({window.width / 2, window.height / 2}, shown);
    if (ground && ground->isShown() && (!front || sight::isWithin(front, *ground))) goAway();
}

// --- Where it lies ---

// All that a finger could press now.
KeyRing::Widgets KeyRing::choices() const {
    std::vector<Node*> shown = sight::shownNodes();
    Widgets open;
    std::erase_if(shown, [&](Node* node) {
        auto* widget = dynamic_cast<Widget*>(node);
        const bool isOne = widget && isChoice(*widget);
        if (isOne) open.push_back(widget);
        return !isOne && !sight::takesTouches(*node);
    });
    const auto isOnly = [](const Widget* widget) {
        const auto* place = dynamic_cast<const TapPlace*>(widget);
        return place && place->isOnly;
    };
    std::erase_if(open, [&](const Widget* widget) {
        return (sinceFight < secondsToRest && !isOnly(widget)) || !sight::openPlaceOf(*widget, shown);
    });
    const auto only = std::ranges::find_if(open | std::views::reverse, isOnly);
    return only == open.rend() ? open : Widgets{*only};
}

// It stays while what it lies on can be pressed. Else it is where it was before something came over that, or on the
// heir of what has gone, or of what would cost something again, or does so now. On a new page, and where it had only
// begun, it begins, and looks again until it has been seen.
void KeyRing::look() {
    untilLook = secondsBetweenLooks;
    const Widgets open = choices();
    if (open.empty() || NetWaitingUI::getInstance()->isOnStage()) return;
    if (const ScrollView* list = listOf(now); list && list->isRunning()) return;  // it comes into sight
    const int pages = openPages();
    const auto isOpen = [&](const Place& place) {
        return place.pages == pages && std::ranges::count(open, place.widget.get());
    };
    const auto hasGone = [&](const Place& place) {
        const bool isThere = place.widget && place.widget->isShown() && isChoice(*place.widget);
        return place.pages == pages && !isThere && std::ranges::count(open, place.page.get(), pageOf);
    };
    if (std::exchange(begins, false) && isNew && sinceNews < secondsToBuild) places.pop_back();
    std::erase_if(places, [=](const Place& place) { return !isByKeys || place.pages > pages; });

    auto last = std::ranges::find_if(places | std::views::reverse, isOpen);
    if (last == places.rend()) last = std::ranges::find_if(places | std::views::reverse, hasGone);
    const auto field = std::ranges::find_if(open, isOpenField);
    begins = last == places.rend() && field == open.end();  // that is chosen already
    places.resize(last == places.rend() ? places.size() + 1 : places.rend() - last);
    const Place& here = places.back();
    const bool stays = isOpen(here) && (!isCostly(*here.widget) || (here.widget == now && isDear));
    if (field != open.end()) return layOn(*field);
    layOn(begins ? mainOf(open) : stays ? here.widget.get() : heirOf(here.widget, here.area, cameFrom, open));
}

// From its tab, pressed once more.
void KeyRing::enterPage(const Widgets& open) {
    Widget* first = mainOfPage(open, true);
    if (!first) first = mainOfPage(open, false);
    if (first && startOf(*first) != Start::deed) layOn(first);
}

// A field is typed into as long as the ring lies on it.
void KeyRing::layOn(Widget* widget) {
    const bool isBegun =
        isField(widget) || (cameFrom.empty() && !listOf(widget) && startOf(*widget) <= Start::nextStep);
    places.back() = {widget, isBegun ? nullptr : pageOf(widget), areaOf(*widget), openPages()};
    if (!isFought && openPages() == 0) leftInTown = places.back().area;
    if (auto* last = dynamic_cast<TextField*>(now.get()); last && last != widget) last->setTyping(false);
    if (auto* field = dynamic_cast<TextField*>(widget)) field->setTyping(true);
    isDear = isCostly(*widget);
    if (widget == now) return;
    now = widget;
    isNew = true;
    sinceNews = 0;
    cameFrom.clear();
    if (isByKeys) bringIntoView(*widget);
}
