#include "Classes/UI/KeyRing.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <ranges>
#include <tuple>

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

constexpr float secondsBetweenLooks = 0.1f;
constexpr float secondsToScroll = 0.3f;
constexpr float secondsToRepeat = 0.45f;
constexpr float secondsBetweenRepeats = 0.16f;
constexpr float secondsToSee = 0.3f;     // what has come up: a key that follows at once isn't meant for it
constexpr float secondsToRest = 0.6f;    // for hands that have fought
constexpr float secondsToSettle = 1.5f;  // for a page that a key has brought
constexpr float longestFrame = 0.2f;     // that counts: the game may have stood still
constexpr float margin = 10;
constexpr float steepest = 1.3f;  // so much further that way than aside
constexpr float slide = 2;        // in a frame: what moves so far out of sight takes the ring along until all stands
constexpr float shareOfBackdrop = 0.5f;  // of the window: whatever is larger only closes what lies before it
constexpr float shareOfPage = 0.7f;      // that a text rolls on at a time
constexpr float behindAll = 10000;
constexpr float nod = 30;  // where an arrow leads nowhere
constexpr float secondsToNod = 0.1f;
constexpr int ringFinger = -keyFire;
constexpr int inFrontOfAll = std::numeric_limits<int>::max();

// A field is as large as the box it stands in.
Rect areaOf(const Widget& widget) {
    const Node* seen = dynamic_cast<const TextField*>(&widget) ? widget.getParent() : &widget;
    const Size size = seen->getContentSize();
    return sight::inWorld(*seen, {0, 0, size.width, size.height});
}

Vec2 middleOf(const Rect& area) { return {area.x + area.width / 2, area.y + area.height / 2}; }

// A text only says where to tap; a button must take the tap itself.
bool isMeantBy(int key, const Widget& widget) {
    return KeyMark::names(widget, key) &&
           (sight::takesTouches(widget) || (widget.isEnabled() && !dynamic_cast<const Button*>(&widget)));
}

bool isChoice(Widget&);

bool isOpenField(const Widget* widget) {
    const auto* field = dynamic_cast<const TextField*>(widget);
    return field && field->isTyping();
}

bool isTab(const Node& node) { return node.getTag() == Tabs::tag; }

// Longer than its window, and nothing in it can be tapped.
bool isTextToRoll(ScrollView& view) {
    if (view.getInnerContainerSize().height < view.getContentSize().height + 1) return false;
    return std::ranges::none_of(NodeTree::inDrawingOrder(view), [&view](Node* node) {
        auto* part = dynamic_cast<Widget*>(node);
        return part && part != &view && isChoice(*part);
    });
}

bool isChoice(Widget& widget) {
    if (KeyRing::isForFighting(widget)) return false;
    if (dynamic_cast<const TapPlace*>(&widget)) return true;
    if (auto* view = dynamic_cast<ScrollView*>(&widget)) return isTextToRoll(*view);
    if (isMeantBy('\r', widget)) return true;
    const Size window = Director::get().getWindowSize();
    const Rect area = areaOf(widget);
    const bool isHeard = widget.hasListener() || isTab(widget) || dynamic_cast<const TextField*>(&widget) ||
                         dynamic_cast<const CheckBox*>(&widget);
    return isHeard && sight::takesTouches(widget) &&
           area.width * area.height < shareOfBackdrop * window.width * window.height;
}

bool isMoney(const Node* node) {
    const KLWidget* bar = MainSceneUIManager::getInstance()->getResourceBar();
    return bar && sight::isWithin(node, *bar);
}

Node* pageOf(Node* node) {
    const Node* root = MainSceneUIManager::getInstance()->getRootNode();
    while (node && (!root || node->getParent() != root)) node = node->getParent();
    return node;
}

int openPages() { return MainSceneUIManager::getInstance()->getRuningNodesCount(); }

// The one that can be scrolled that way.
ScrollView* viewAround(Node* node, Vec2 way) {
    for (; node; node = node->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(node);
        if (!view || view->getDirection() == (way.x != 0 ? Way::vertical : Way::horizontal)) continue;
        const Size inner = view->getInnerContainerSize();
        const Size outer = view->getContentSize();
        if (way.x != 0 ? inner.width >= outer.width + 1 : inner.height >= outer.height + 1) return view;
    }
    return nullptr;
}

// Also those that are scrolled out of sight.
std::vector<Widget*> choicesIn(const ScrollView& view) {
    std::vector<Widget*> all;
    for (Node* node : sight::shownNodes()) {
        auto* widget = dynamic_cast<Widget*>(node);
        if (widget && isChoice(*widget) && sight::isWithin(widget, view)) all.push_back(widget);
    }
    return all;
}

const ScrollView* listOf(const Node* node) {
    while (node && !dynamic_cast<const ScrollView*>(node)) node = node->getParent();
    return static_cast<const ScrollView*>(node);
}

// Out of the window, as when the town shows where a hint points: the next key leads there, or back.
bool isScrolledAway(const Widget* widget, const std::vector<Widget*>& choices) {
    const Node* list = listOf(widget);
    return list && widget->isShown() && !sight::isInWindow(sight::middleOf(*widget)) &&
           std::ranges::count(choices, list, listOf) > 0;
}

// Grey or under a lock it only tells why not.
bool isReady(const Widget& widget) {
    return widget.getColor() == Color3{255, 255, 255} && widget.getOpacity() == 255 && !widget.getChildByName("closed");
}

// Where it begins: on a question's harmless answer, in an empty field, on the yellow button, or else on the first in
// the largest list; and of several on the nearest to what has gone, on one beside the last, or the first that is read.
Widget* mainOf(const std::vector<Widget*>& choices, const Widget* last, const Rect* gone = nullptr) {
    const auto rank = [=](Widget* choice) {
        const Vec2 place = middleOf(areaOf(*choice));
        const auto* field = dynamic_cast<const TextField*>(choice);
        const bool isEmpty = field && field->getString().empty();
        const bool isMain = KeyMark::names(*choice, '\r') && isReady(*choice);
        const bool leadsBack = KeyMark::names(*choice, keyBack);
        const bool isAside = isMoney(choice) || dynamic_cast<const ScrollView*>(choice);
        const bool isBeside = last && choice->getParent() == last->getParent();
        const float far = gone ? (place - middleOf(*gone)).length() : 0;
        const ScrollView* list = listOf(choice);
        const Size size = list ? list->getContentSize() : Size();
        return std::tuple(!(isMain && leadsBack), !isEmpty, !isMain, isTab(*choice), isAside, leadsBack, far, !isBeside,
                          -size.width * size.height, place.x - 10 * place.y);
    };
    const auto first = std::ranges::min_element(choices, {}, rank);
    return first == choices.end() ? nullptr : *first;
}

// As the eye goes, from edge to edge. Left and right stay in their row; only behind its end comes what lies clearly
// that way, and so does what up and down find far aside. Negative: it doesn't lie that way.
float distance(const Rect& from, const Rect& to, Vec2 way) {
    const bool isLevel = way.x != 0;
    const Vec2 by = middleOf(to) - middleOf(from);
    const Size both{from.width + to.width, from.height + to.height};
    const float ahead = by.x * way.x + by.y * way.y;
    const float offLine = std::abs(isLevel ? by.y : by.x);
    const float gap = ahead - (isLevel ? both.width : both.height) / 2;
    const float aside = offLine - (isLevel ? both.height : both.width) / 2;
    const bool isInLine = aside < -margin;
    const bool isClear = gap + margin > steepest * aside;
    if (ahead < margin || (!isInLine && (isLevel ? !isClear : gap < -margin))) return -1;
    const bool isFirst = isInLine || (isClear && !isLevel);
    return (isFirst ? 0 : behindAll) + std::max(0.0f, gap) + 1.5f * std::max(0.0f, aside) + 0.3f * offLine;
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

// The money, which is there on every page, and what the back key does: sideways only in their row, else behind all.
Widget* nextOf(const std::vector<Widget*>& choices, const Widget* last, const Rect& area, Vec2 way) {
    Widget* next = nullptr;
    float least = 0;
    for (Widget* choice : choices) {
        if (choice == last) continue;
        float far = distance(area, areaFrom(last, *choice), way);
        const bool isLast = isMoney(choice) || KeyMark::names(*choice, keyBack);
        if (isLast && (far >= behindAll || (far >= 0 && way.y > 0))) far = way.x != 0 ? -1 : far + 2 * behindAll;
        if (far < 0 || (next && far >= least)) continue;
        next = choice;
        least = far;
    }
    return next;
}

// Its content moves so far over the window, at most to its ends: how far it does, unless it stands there already.
std::optional<Vec2> scrollBy(ScrollView& view, Vec2 by, bool animated) {
    const Size outer = view.getContentSize();
    const Size inner = view.getInnerContainerSize();
    const Rect seen = areaOf(view);
    const Vec2 now = view.getContentOffset();
    const auto moved = [](float from, float way, float page, float whole, float seenPage) {
        return whole <= page || seenPage <= 0 ? from : std::clamp(from + way * page / seenPage, page - whole, 0.0f);
    };
    const Vec2 then{moved(now.x, by.x, outer.width, inner.width, seen.width),
                    moved(now.y, by.y, outer.height, inner.height, seen.height)};
    if ((then - now).length() < 1) return {};
    view.setContentOffset(then, animated);
    return Vec2{(then.x - now.x) * seen.width / outer.width, (then.y - now.y) * seen.height / outer.height};
}

// How far a thing must move to lie between two ends.
float wayInto(float low, float high, float least, float most) {
    if (low < least) return least - low;
    return high > most ? std::max(most - high, least - low) : 0;
}

// With all of its row, or the page of a map. Whether it scrolls there.
bool bringIntoView(const Widget& widget) {
    bool isOnItsWay = false;
    for (const Vec2 way : {Vec2(1, 0), Vec2(0, 1)}) {
        ScrollView* view = viewAround(widget.getParent(), way);
        if (!view) continue;
        const Node* row = &widget;
        while (row != view && !dynamic_cast<const TableCell*>(row)) row = row->getParent();
        const Size size = row->getContentSize();
        const Rect thing = row == view ? areaOf(widget) : sight::inWorld(*row, {0, 0, size.width, size.height});
        const Rect seen = areaOf(*view);
        const Vec2 by{wayInto(thing.x, thing.x + thing.width, seen.x, seen.x + seen.width),
                      wayInto(thing.y, thing.y + thing.height, seen.y, seen.y + seen.height)};
        isOnItsWay |= scrollBy(*view, {by.x * way.x, by.y * way.y}, true).has_value();
    }
    return isOnItsWay;
}

}  // namespace

void KeyRing::serve(Node* ground, Fn<> goAway, std::function<bool()> isFought) {
    ground->runAction(call(
        [=] { Director::get().getRunningScene()->addChild(make<KeyRing>(ground, goAway, isFought), inFrontOfAll); }));
}

KeyRing::KeyRing(Node* ground, Fn<> goAway, std::function<bool()> isFought)
    : ground(ground), goAway(std::move(goAway)), isFought(std::move(isFought)) {}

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
        if (key == '\r' || key == keyFire) lift();
        if (key == keyBack) goBack();
    };
    Input::get().add(keys, this);
    scheduleUpdate();
    return true;
}

void KeyRing::update(float dt) {
    dt = std::min(dt, longestFrame);
    age += dt;
    bow = bow * std::exp(-dt / secondsToNod);
    sinceKey += dt;
    sinceLook += dt;
    sinceFight = isFought && isFought() ? 0 : sinceFight + dt;
    if (isByKeys) repeatHeldKey(dt);
    if (sinceLook >= secondsBetweenLooks) look();
    const bool isThere = now.widget && now.widget->isShown();
    if (isThere) now.area = areaOf(*now.widget);
    setVisible(isByKeys && isThere);
    shownOn = isVisible() ? now.widget : nullptr;
    if (isVisible()) fit();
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
    sinceKey = 0;
}

// What is typed beside a page's only field goes there. Space is a key of its own.
void KeyRing::hearWordsFor(const std::vector<Widget*>& choices) {
    const auto isField = [](const Widget* choice) { return dynamic_cast<const TextField*>(choice); };
    if (std::ranges::count_if(choices, isField) != 1) return Input::get().endTyping(this);
    Input::get().setTypingListener(
        this, [this, field = Weak<Widget>(*std::ranges::find_if(choices, isField))](Str text) {
            if (text == " ") return Input::get().isKeyDown(keyFire) ? void() : Input::get().key(keyFire, true);
            layOn(nullptr);
            layOn(field);
            if (field) Input::get().type(text);
        });
}

void KeyRing::repeatHeldKey(float dt) {
    if (heldKey < keyLeft || heldKey > keyDown || !Input::get().isKeyDown(heldKey)) return;
    if ((untilRepeat -= dt) > 0) return;
    onKey(heldKey);
    untilRepeat = secondsBetweenRepeats;
}

// The player knows where it is: he has seen it there, and the guide hasn't just come to the very button where it lay.
// While it was hidden there, everybody expects the main thing, or what closes the page; but no answer to a question.
bool KeyRing::isExpected() {
    const bool wasShown = isVisible();
    const Widget* last = now.widget;
    const Vec2 before = middleOf(now.area);
    look();
    if (!now.widget) return false;
    if (wasShown) return (middleOf(now.area) - before).length() < 3 * margin;
    const bool leadsBack = KeyMark::names(*now.widget, keyBack);
    const bool isAnswer = leadsBack && std::ranges::any_of(choices(), [this](const Widget* choice) {
                              return choice != now.widget && KeyMark::names(*choice, '\r');
                          });
    return now.widget == last && !isAnswer && (isOpenField(last) || KeyMark::names(*last, '\r') || leadsBack);
}

// As a finger does. Whoever hammers on the key means what was there before.
void KeyRing::press() {
    if (!isExpected() || (isNew && sinceKey <= secondsToSee)) return;
    isNew = false;
    if (dynamic_cast<const ScrollView*>(now.widget.get())) return move({0, -1});  // a text rolls on
    if (isOpenField(now.widget)) layOn(mainOf(choices(), now.widget));            // the words are for the yellow button
    const auto place = now.widget ? sight::openPlaceOf(*now.widget, sight::shownNodes()) : std::nullopt;
    if (!place) return void(now.widget && bringIntoView(*now.widget));
    if (!KeyMark::names(*now.widget, '\r')) isPlaced = true;  // that may move on to another
    touchedAt = *place;
    Input::get().touch(TouchType::began, touchedAt, ringFinger);
}

// A tab that is open leads into its page.
void KeyRing::lift() {
    Input::get().touch(TouchType::ended, touchedAt, ringFinger);
    if (!now.widget || !isTab(*now.widget) || now.widget->hasListener()) return;
    Widget* first = mainThing(true);
    if (!first) first = mainThing(false);
    if (!first) return;
    layOn(first);
    isPlaced = true;
    isNew = true;
}

Widget* KeyRing::mainThing(bool isListed) const {
    std::vector<Widget*> content = choices();
    std::erase_if(content, [=](const Widget* choice) {
        return isTab(*choice) || isMoney(choice) || KeyMark::names(*choice, keyBack) ||
               isListed != (listOf(choice->getParent()) != nullptr);
    });
    return mainOf(content, nullptr);
}

void KeyRing::move(Vec2 way) {
    if (!isExpected()) return;
    isNew = false;
    auto* text = dynamic_cast<ScrollView*>(now.widget.get());
    if (text && scrollBy(*text, {0, -shareOfPage * now.area.height * way.y}, true)) return;
    const bool leadsBack =
        way == cameBy * -1 && std::ranges::count(choices(), cameFrom.get());  // undoes the last arrow
    Widget* next = leadsBack ? cameFrom.get() : nextInList(way);
    if (!next) next = nextOf(choices(), now.widget, now.area, way);
    if (!next && way.x != 0 && listOf(now.widget)) next = mainThing(false);  // the way out of a long list
    if (!next) bow = way * nod;
    if (!next) return void(bringIntoView(*now.widget));
    const Weak<Widget> from = listOf(now.widget) ? nullptr : now.widget.get();  // whose rows come and go
    layOn(next);
    cameFrom = from;
    cameBy = way;
    isPlaced = true;
    update(0);
}

// The rest of a list comes before what lies behind its end. A long one only holds the rows in sight.
Widget* KeyRing::nextInList(Vec2 way) {
    ScrollView* list = viewAround(now.widget->getParent(), way);
    std::vector<Widget*> seen = choices();
    if (isScrolledAway(now.widget, seen)) {
        std::erase_if(seen, [this](const Widget* choice) { return listOf(choice) != listOf(now.widget); });
        return nextOf(seen, nullptr, now.area, way);
    }
    for (int step = 0; list && step < 3; ++step) {
        if (Widget* next = nextOf(choicesIn(*list), now.widget, now.area, way)) return next;
        const auto moved = scrollBy(*list, {-way.x * now.area.width, -way.y * now.area.height}, false);
        if (!moved) break;
        now.area.x += moved->x;
        now.area.y += moved->y;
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

std::vector<Widget*> KeyRing::choices() const {
    std::vector<Node*> shown = sight::shownNodes();
    std::vector<Widget*> open;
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
    return only == open.rend() ? open : std::vector{*only};
}

void KeyRing::look() {
    sinceLook = 0;
    if (!isByKeys) isPlaced = false;
    const std::vector<Widget*> open = choices();
    const bool hasClosed = openPages() < now.pages;  // the menu's wheel stays there meanwhile
    now.pages = std::min(now.pages, openPages());
    const bool isThere =
        !hasClosed && (std::ranges::count(open, now.widget.get()) > 0 || isScrolledAway(now.widget, open));

    if (const auto field = std::ranges::find_if(open, isOpenField); field != open.end()) {
        if (*field == now.widget) return;
        if (!hasClosed) keepPlace();
        layOn(*field);
        isPlaced = true;
        return;
    }
    hearWordsFor(open);
    const bool isSettled = isVisible() && sinceKey > secondsToSettle && openPages() == now.pages;
    const bool isField = dynamic_cast<const TextField*>(now.widget.get());  // once it is closed, the page goes on
    if (isThere && !isField && (isPlaced || isSettled)) return;
    const bool isShown = now.widget && now.widget->isShown();
    if (isShown && !isThere && (middleOf(areaOf(*now.widget)) - middleOf(now.area)).length() > slide) return;
    if (!isThere && !hasClosed) keepPlace();
    goOn(open, isThere);
}

void KeyRing::keepPlace() {
    const bool isKept = isPlaced || isOpenField(now.widget);
    if (isKept && !isMoney(now.widget) && !now.isGone()) covered.push_back(now);
}

// Back to where it was, or to the main thing. From what has gone in an open page it isn't far, and there the ring
// stays.
void KeyRing::goOn(const std::vector<Widget*>& open, bool isThere) {
    const auto isBesideIt = [this](Widget* choice) { return pageOf(choice) == now.page; };
    const bool hasGone = !isThere && now.page && std::ranges::any_of(open, isBesideIt);
    Widget* next = takeLast(open);
    isPlaced = next || hasGone;
    if (!next) next = mainOf(open, now.widget, hasGone ? &now.area : nullptr);
    if (next && next != now.widget) {
        isNew = true;
        sinceKey = std::min(sinceKey, secondsToSee / 3);
    }
    layOn(next);
}

// Where the player had the ring before another page came. A list may have been drawn anew: then what stands in its
// place now.
Widget* KeyRing::takeLast(const std::vector<Widget*>& choices) {
    std::erase_if(covered, [](const Spot& spot) { return spot.isGone() || spot.pages > openPages(); });
    for (size_t i = covered.size(); i-- > 0;) {
        const Spot& spot = covered[i];
        const bool isRedrawn = spot.page && (listOf(spot.widget) || !(spot.widget && spot.widget->isOnStage()));
        const auto isThere = [&](Widget* choice) {
            if (!isRedrawn) return choice == spot.widget;
            return pageOf(choice) == spot.page &&
                   (sight::middleOf(*choice) - middleOf(spot.area)).length() < 3 * margin;
        };
        const auto found = std::ranges::find_if(choices, isThere);
        if (found == choices.end() || spot.pages < openPages()) continue;
        covered.resize(i);
        return *found;
    }
    return nullptr;
}

void KeyRing::layOn(Widget* widget) {
    if (widget == now.widget) return;
    if (auto* field = dynamic_cast<TextField*>(now.widget.get())) field->setTyping(false);
    now = {widget, widget ? pageOf(widget) : now.page.get(), widget ? areaOf(*widget) : now.area, openPages()};
    cameFrom = nullptr;
    if (auto* field = dynamic_cast<TextField*>(widget)) field->setTyping(true);
    if (widget && isByKeys && bringIntoView(*widget)) sinceLook = -secondsToScroll;
}

// It breathes, so that it is found on any ground.
void KeyRing::fit() {
    const float reach = (dynamic_cast<const Text*>(now.widget.get()) ? 28 : 17) + 2 * std::sin(6 * age);
    setContentSize({now.area.width / 2 + reach, now.area.height / 2 + reach});
    setPosition(getParent()->toLocal(middleOf(now.area) + bow));
}
