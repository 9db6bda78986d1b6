#include "Classes/UI/KeyRing.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "Classes/UI/keys.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/cover.h"
#include "base/clock.h"
#include "engine/widgets/key_mark.h"
#include "engine/widgets/tree.h"

using namespace engine;

namespace {

constexpr float secondsBetweenLooks = 0.1f;
constexpr float secondsToScroll = 0.3f;
constexpr float secondsToRepeat = 0.45f;
constexpr float secondsBetweenRepeats = 0.16f;
constexpr float longestFrame = 0.1f;  // that counts for a held key: the game may have stood still
constexpr float margin = 10;
constexpr float shareOfBackdrop = 0.5f;  // of the window: whatever is larger only closes what lies before it
constexpr size_t pagesToRemember = 8;
constexpr float secondsToSeePrice = 0.5f;
constexpr float shareOfPage = 0.7f;  // that a text rolls on at a time

constexpr uint8_t paleOpacity = 110;

constexpr int ringFinger = -keyFire;
Vec2 pressedAt;

constexpr const char* ringPicture = "kit/key-ring.png";
constexpr const char* ringName = "KeyRing";
constexpr int inFrontOfAll = std::numeric_limits<int>::max();

KeyRing* ringOf(Scene* scene) { return scene ? dynamic_cast<KeyRing*>(scene->getChildByName(ringName)) : nullptr; }

bool isAnotherHeld(int key) {
    constexpr int hands[] = {keyFire, keyLeft, keyRight, keyUp, keyDown};
    return std::ranges::any_of(hands, [key](int hand) { return hand != key && Input::get().isKeyDown(hand); });
}

Rect areaOf(const Widget& widget) {
    const Size size = widget.getContentSize();
    return sight::inWorld(widget, {0, 0, size.width, size.height});
}

Vec2 middleOf(const Rect& area) { return {area.x + area.width / 2, area.y + area.height / 2}; }

bool isChoice(Widget&);

// Longer than its window, and nothing in it can be tapped.
bool isTextToRoll(ScrollView& view) {
    if (view.getInnerContainerSize().height < view.getContentSize().height + 1) return false;
    return std::ranges::none_of(NodeTree::inDrawingOrder(view), [&view](Node* node) {
        auto* part = dynamic_cast<Widget*>(node);
        return part && part != &view && isChoice(*part);
    });
}

bool isChoice(Widget& widget) {
    if (KeyRing::isForFighting && KeyRing::isForFighting(widget)) return false;
    if (dynamic_cast<const TapPlace*>(&widget)) return true;
    if (auto* view = dynamic_cast<ScrollView*>(&widget)) return isTextToRoll(*view);
    if (!sight::takesTouches(widget)) return false;
    const Size window = Director::get().getWindowSize();
    const Rect area = areaOf(widget);
    const bool isHeard =
        widget.hasListener() || dynamic_cast<const TextField*>(&widget) || dynamic_cast<const CheckBox*>(&widget);
    return isHeard && area.width * area.height < shareOfBackdrop * window.width * window.height;
}

// A tap on it does nothing: it says what it is while it is held.
bool isOnlyExplained(const Widget& widget) {
    if (const auto* frame = dynamic_cast<const FrameWidget*>(&widget)) return frame->isOnlyExplained();
    return KeyRing::isPrize && KeyRing::isPrize(widget);
}

void showCard(Widget& widget, bool on) {
    if (auto* frame = dynamic_cast<FrameWidget*>(&widget)) return frame->showTips(on);
    if (KeyRing::explainPrize) KeyRing::explainPrize(widget, on);
}

// Or gives something up, or ends something.
bool pays(const Widget& widget) {
    const bool isClosed = widget.getChildByName("closed");  // its cover only says when it opens
    if (isClosed || !KeyMark::isLeftToFingers(widget)) return false;
    if (dynamic_cast<const Button*>(&widget) || KeyMark::isOn(widget)) return true;
    const std::optional<Vec2> advice = placeOfPaidAdvice();  // a card, whose button the guide means
    return advice && widget.isTouchedAt(*advice);
}

template <class Place>
bool isInside(const Node* node) {
    while (node && !dynamic_cast<const Place*>(node)) node = node->getParent();
    return node;
}

Widget* choiceAt(Vec2 place, const std::vector<Widget*>& choices) {
    for (Widget* choice : choices | std::views::reverse)
        if (choice->isTouchedAt(place)) return choice;
    return nullptr;
}

// A list has been drawn anew: what stands in the same place now.
Widget* successorAt(Vec2 place, const std::vector<Widget*>& choices) {
    const auto isThere = [place](Widget* choice) { return (sight::middleOf(*choice) - place).length() < 3 * margin; };
    const auto found = std::ranges::find_if(choices, isThere);
    return found == choices.end() ? nullptr : *found;
}

std::vector<Widget*> choices() {
    const std::vector<Node*> shown = sight::shownNodes();
    std::vector<Widget*> open;
    for (Node* node : shown) {
        auto* widget = dynamic_cast<Widget*>(node);
        if (widget && isChoice(*widget) && !widget->isClippedAt(sight::middleOf(*widget)) &&
            sight::openPlaceOf(*widget, shown))
            open.push_back(widget);
    }
    return open;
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

// From edge to edge, so that a small thing beside a large one isn't jumped over. What lies straight on is nearer than
// what lies aside. Negative: it doesn't lie that way.
float distance(const Rect& from, const Rect& to, Vec2 way, float steepest) {
    const Vec2 by = middleOf(to) - middleOf(from);
    const bool isLevel = way.x != 0;
    const float ahead = by.x * way.x + by.y * way.y;
    const float offLine = std::abs(isLevel ? by.y : by.x);
    const float lengths = isLevel ? from.width + to.width : from.height + to.height;
    const float breadth = isLevel ? std::max(from.height, to.height) : std::max(from.width, to.width);
    const float gap = ahead - lengths / 2;
    const float aside = std::max(0.0f, offLine - breadth / 2);
    if (ahead < margin || ahead < steepest * aside) return -1;
    const float passed = aside > 0 ? std::max(0.0f, -gap) : 0;  // beside, rather than ahead
    return std::max(0.0f, gap) + 3 * passed + 2.5f * aside + 0.3f * offLine + 0.1f * ahead;
}

// What lies straight on, or else aside. The bar with the money is there on every page, and only found straight on.
Widget* nextOf(const std::vector<Widget*>& choices, const Widget* last, const Rect& area, Vec2 way,
               const std::vector<float>& slopes) {
    constexpr float slopeToMoney = 1.5f;
    const KLWidget* money = MainSceneUIManager::getInstance()->getResourceBar();
    for (const float steepest : slopes) {
        Widget* next = nullptr;
        float least = 0;
        for (Widget* choice : choices) {
            const bool isMoney = money && sight::isWithin(choice, *money);
            if (choice == last || (isMoney && steepest != slopes.front())) continue;
            const float far = distance(area, areaOf(*choice), way, isMoney ? slopeToMoney : steepest);
            if (far < 0 || (next && far >= least)) continue;
            next = choice;
            least = far;
        }
        if (next) return next;
    }
    return nullptr;
}

// The one that can be scrolled that way.
ScrollView* viewAround(Node* node, Vec2 way) {
    for (; node; node = node->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(node);
        if (!view) continue;
        const Size inner = view->getInnerContainerSize();
        const Size outer = view->getContentSize();
        if (way.x != 0 ? inner.width >= outer.width + 1 : inner.height >= outer.height + 1) return view;
    }
    return nullptr;
}

// Its content moves so far over the window, at most to its ends; false when it stands there already.
bool scrollBy(ScrollView& view, Vec2 by, bool animated) {
    const Size outer = view.getContentSize();
    const Size inner = view.getInnerContainerSize();
    const Rect seen = areaOf(view);
    const Vec2 now = view.getContentOffset();
    const auto moved = [](float from, float way, float page, float whole, float seenPage) {
        return whole <= page || seenPage <= 0 ? from : std::clamp(from + way * page / seenPage, page - whole, 0.0f);
    };
    const Vec2 then{moved(now.x, by.x, outer.width, inner.width, seen.width),
                    moved(now.y, by.y, outer.height, inner.height, seen.height)};
    if ((then - now).length() < 1) return false;
    view.setContentOffset(then, animated);
    return true;
}

// How far a thing must move to lie between two ends.
float wayInto(float low, float high, float least, float most) {
    if (low < least) return least - low;
    return high > most ? std::max(most - high, least - low) : 0;
}

void bringIntoView(Widget& widget) {
    for (const Vec2 way : {Vec2(1, 0), Vec2(0, 1)}) {
        ScrollView* view = viewAround(widget.getParent(), way);
        if (!view) continue;
        const Rect thing = areaOf(widget);
        const Rect seen = areaOf(*view);
        const Vec2 by{wayInto(thing.x - margin, thing.x + thing.width + margin, seen.x, seen.x + seen.width),
                      wayInto(thing.y - margin, thing.y + thing.height + margin, seen.y, seen.y + seen.height)};
        scrollBy(*view, {by.x * way.x, by.y * way.y}, true);
    }
}

Node* pageOf(Node* node) {
    const Node* root = MainSceneUIManager::getInstance()->getRootNode();
    while (node && node->getParent() != root) node = node->getParent();
    return node;
}

}  // namespace

void KeyRing::onArrow(int key, bool isFree) {
    static int64_t restNs = 0;  // since then the hands fight no more
    const int64_t now = base::Clock::get().steadyNs();
    if (!isFree || now < restNs || isAnotherHeld(key)) {
        restNs = now + 600'000'000;
        return;
    }
    if (KeyRing* ring = inRunningScene()) ring->onKey(key);
}

KeyRing* KeyRing::inRunningScene() {
    Scene* scene = Director::get().getRunningScene();
    KeyRing* ring = ringOf(scene);
    if (!scene || ring) return ring;
    ring = make<KeyRing>();
    ring->setName(ringName);
    scene->addChild(ring, inFrontOfAll);
    return ring;
}

bool KeyRing::showPaidAdvice() {
    const std::optional<Vec2> place = placeOfPaidAdvice();
    const std::vector<Widget*> all = choices();
    Widget* advised = place ? choiceAt(*place, all) : whereToBegin(all);
    if (advised && !place && !pays(*advised)) advised = nullptr;
    KeyRing* ring = advised ? inRunningScene() : nullptr;
    if (!ring) return false;
    ring->layOn(advised);
    ring->untilPaid = place ? 0 : secondsToSeePrice;
    return true;
}

bool KeyRing::isOut() {
    const KeyRing* ring = ringOf(Director::get().getRunningScene());
    return ring && ring->isVisible();
}

void KeyRing::putAway() {
    if (isOut()) ringOf(Director::get().getRunningScene())->lift();
}

bool KeyRing::init() {
    setVisible(false);
    SpriteFactory::getInstance()->addSpriteFrames(ringPicture);
    setPicture(ringPicture);
    setInsets({20, 20, 20, 20});
    setNineSlice(true);
    spaceKey = SpriteFactory::getInstance()->createImageView("ui/hud/key-space.png");
    addChild(spaceKey);
    auto* fingers = make<TouchListener>();
    fingers->onTouchBegan = [this](Touch& touch) {
        if (touch.finger < 0) return false;
        setVisible(false);
        explain(nullptr);
        covered.clear();
        return false;
    };
    Input::get().add(fingers, this);
    scheduleUpdate();
    return true;
}

void KeyRing::onKey(int key) {
    heldKey = key;
    untilRepeat = secondsToRepeat;
    if (key == keyLeft) move({-1, 0});
    if (key == keyRight) move({1, 0});
    if (key == keyUp) move({0, 1});
    if (key == keyDown) move({0, -1});
}

void KeyRing::repeatHeldKey(float dt) {
    if (!isVisible() || heldKey < keyLeft || heldKey > keyDown || !Input::get().isKeyDown(heldKey)) return;
    if ((untilRepeat -= std::min(dt, longestFrame)) > 0) return;
    onKey(heldKey);
    untilRepeat = secondsBetweenRepeats;
}

void KeyRing::move(Vec2 way) {
    const std::vector<Widget*> all = choices();
    if (!isVisible()) {
        Widget* last = lastOf(all);
        return layOn(last ? last : whereToBegin(all));
    }
    ScrollView* list = viewAround(target.get(), way);
    if (list && list == target.get() && scrollBy(*list, {0, -shareOfPage * area.height * way.y}, true)) return;
    Widget* next = list ? nextInList(*list, way) : nullptr;
    if (!next) {
        // Up and down lead on however far aside the next row begins, left and right stay in theirs.
        const std::vector<float> slopes = way.x != 0 ? std::vector{0.8f} : std::vector{0.8f, 0.45f, 0.1f};
        next = nextOf(all, target.get(), area, way, slopes);
        const bool turnsBack = way == Vec2() - lastWay && std::ranges::count(all, cameFrom.get());
        if (turnsBack && (!next || std::ranges::count(seenThen, next))) next = cameFrom;
    }
    if (!next) return;
    const Weak<Widget> from = target;
    layOn(next);
    cameFrom = from;
    lastWay = way;
    seenThen = {all.begin(), all.end()};
}

// The rest of a list comes before what lies behind its end. A long one only holds the rows in sight.
Widget* KeyRing::nextInList(ScrollView& list, Vec2 way) {
    for (int step = 0; step < 3; ++step) {
        if (Widget* next = nextOf(choicesIn(list), target.get(), area, way, {0.8f, 0.45f})) return next;
        const Vec2 by{-way.x * area.width, -way.y * area.height};
        if (!scrollBy(list, by, false)) break;
        area.x += by.x;
        area.y += by.y;
    }
    return nullptr;
}

// Where it was before another page came.
Widget* KeyRing::lastOf(const std::vector<Widget*>& choices) const {
    for (const Left& left : covered | std::views::reverse) {
        if (std::ranges::count(choices, left.widget.get())) return left.widget;
        if (!left.widget && left.page && left.page->isShown())
            if (Widget* successor = successorAt(left.place, choices)) return successor;
    }
    return nullptr;
}

Widget* KeyRing::whereToBegin(const std::vector<Widget*>& choices) {
    for (const std::optional<Vec2>& place : {placeForKey('\r'), placeOfPaidAdvice()})
        if (Widget* choice = place ? choiceAt(*place, choices) : nullptr) return choice;

    // A yellow button that pays, then a list's first one, then what lies nearest to the middle; last of all what is
    // only there to be read about.
    const Size window = Director::get().getWindowSize();
    const Vec2 middle{window.width / 2, window.height / 2};
    const auto rank = [&](Widget* choice) {
        const Vec2 place = middleOf(areaOf(*choice));
        const float far = (place - middle).length();
        if (isOnlyExplained(*choice)) return far + 2 * window.width;
        if (pays(*choice) && !isInside<PromptUI>(choice)) return -200 * window.height;
        return isInside<ScrollView>(choice->getParent()) && !choice->isClippedAt(place)
                   ? place.x - 10 * place.y - 100 * window.height
                   : far;
    };
    const auto first = std::ranges::min_element(choices, {}, rank);
    return first == choices.end() ? nullptr : *first;
}

void KeyRing::layOn(Widget* widget) {
    if (!widget) return;
    explain(nullptr);
    target = widget;
    cameFrom = nullptr;
    page = pageOf(widget);
    bringIntoView(*widget);
    setVisible(true);
    sinceLook = -secondsToScroll;
    spaceKey->setVisible(pays(*widget));
    update(0);
}

void KeyRing::lift() {
    setVisible(false);
    explain(nullptr);
    if (!target || page == MainSceneUIManager::getInstance()->getResourceBar()) return;  // that is there on every page
    std::erase_if(covered, [this](const Left& left) { return left.isGone() || left.widget.get() == target.get(); });
    covered.push_back({target, page, middleOf(area)});
    if (covered.size() > pagesToRemember) covered.erase(covered.begin());
}

void KeyRing::comeBack() {
    const auto isOpen = [](const Left& left) {
        return left.widget ? left.widget->isShown() : left.page && left.page->isShown();
    };
    constexpr int looksToBeSure = 5;  // while a page opens or closes, nothing can be pressed for a moment
    const bool isFree = std::ranges::any_of(covered, isOpen) && !placeForKey('\r') && !placeOfPaidAdvice();
    looksWhileFree = isFree ? looksWhileFree + 1 : 0;
    if (looksWhileFree < looksToBeSure) return;
    looksWhileFree = 0;
    layOn(lastOf(choices()));
}

void KeyRing::explain(Widget* widget) {
    if (explained.get() == widget) return;
    if (explained) showCard(*explained, false);
    explained = widget;
    if (widget) showCard(*widget, true);
}

void KeyRing::layOnSuccessor() {
    setVisible(false);
    explain(nullptr);
    layOn(successorAt(middleOf(area), choices()));
}

void KeyRing::update(float dt) {
    repeatHeldKey(dt);
    untilPaid -= dt;
    if (!isVisible()) {
        if ((sinceLook += dt) < secondsBetweenLooks) return;
        sinceLook = 0;
        return comeBack();
    }
    if (!target || !target->isOnStage()) return page && page->isShown() ? layOnSuccessor() : lift();
    area = areaOf(*target);
    setScale(2);
    setContentSize({(area.width + 2 * margin) / 2, (area.height + 2 * margin) / 2});
    setPosition(getParent()->toLocal(middleOf(area)));
    spaceKey->setPosition(getContentSize().width / 2, 0);
    if ((sinceLook += dt) < secondsBetweenLooks) return;
    sinceLook = 0;
    spaceKey->setVisible(pays(*target));
    // Not when it only sleeps, as the tab does that has just been chosen: then it is pale.
    setOpacity(isChoice(*target) ? 255 : paleOpacity);
    if (!target->isShown() || !sight::openPlaceOf(*target, sight::shownNodes())) return lift();
    if (isOnlyExplained(*target)) explain(target.get());
}

std::optional<Vec2> KeyRing::placeToTap() const {
    if (!target || !target->isShown() || !isChoice(*target)) return {};
    return sight::openPlaceOf(*target, sight::shownNodes());
}

bool KeyRing::press(int key) {
    KeyRing* ring = ringOf(Director::get().getRunningScene());
    const std::optional<Vec2> at = ring && ring->isVisible() ? ring->placeToTap() : std::nullopt;
    if (!at) return false;
    const bool isOnlyRead = isOnlyExplained(*ring->target) || dynamic_cast<const ScrollView*>(ring->target.get());
    if (key == '\r' && isOnlyRead && placeForKey(key)) return false;
    if (pays(*ring->target) && (key == '\r' || ring->untilPaid > 0)) return ring->askForSpace(key);
    if (ring->explained) return true;  // its card is there already
    pressedAt = *at;
    Input::get().touch(TouchType::began, pressedAt, ringFinger);
    return true;
}

// That is the key it waits for.
bool KeyRing::askForSpace(int key) {
    if (key == '\r') SystemMessageUI::showText(getUIString("UI_KEYS_SPACE_PAYS"));
    spaceKey->stopAllActions();
    spaceKey->setScale(1);
    spaceKey->runAction(sequence(scaleTo(0.08f, 1.5f), scaleTo(0.2f, 1)));
    return true;
}

void KeyRing::letGo() { Input::get().touch(TouchType::ended, pressedAt, ringFinger); }
