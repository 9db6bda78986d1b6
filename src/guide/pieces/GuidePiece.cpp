#include "guide/pieces/GuidePiece.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Template/ScrollTextTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/KeyRing.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/cover.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideBlock.h"
#include "guide/logics/town.h"
#include "guide/pieces/boxes.h"

using namespace engine;

namespace {

constexpr int handSkeleton = 110018;
constexpr float secondsBetweenLooks = 0.1f;
constexpr Color3 awake{255, 255, 255};
constexpr Color3 dozing{125, 125, 140};

// The size of a plain node doesn't say where its parts are, but it counts when there are none.
Rect areaOf(const Node& widget) {
    const Size size = widget.getContentSize();
    const Rect whole = sight::inWorld(widget, {0, 0, size.width, size.height});
    if (typeid(widget) != typeid(Node) && size.width > 0 && size.height > 0) return whole;
    constexpr float far = std::numeric_limits<float>::max();
    Vec2 low{far, far}, high{-far, -far};
    for (const auto& part : widget.getChildren()) {
        if (!part->isVisible() || part->getContentSize().width <= 0) continue;
        const Rect area = sight::inWorld(widget, part->getBoundingBox());
        low = {std::min(low.x, area.x), std::min(low.y, area.y)};
        high = {std::max(high.x, area.x + area.width), std::max(high.y, area.y + area.height)};
    }
    return high.x > low.x ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : whole;
}

Vec2 middleOf(const Rect& area) { return {area.x + area.width / 2, area.y + area.height / 2}; }

// The hand's, when it taps there and comes from one of the four corners.
Rect bodyOf(Vec2 tip, Vec2 corner) {
    constexpr float reach = 170;
    return {corner.x < 0 ? tip.x - reach : tip.x, corner.y < 0 ? tip.y - reach : tip.y, reach, reach};
}

// What is read, looked at or touched on the page in front, but for what the guide itself has put there.
std::vector<Rect> whatMatters(const Node& guide, const std::vector<Node*>& shown) {
    const Size window = Director::get().getWindowSize();
    const Vec2 gains{window.width * scrollTextTmpl.showXpercent, window.height * scrollTextTmpl.showYpercent};
    std::vector<Rect> found{{gains.x - 150, gains.y, 300, 2 * scrollTextTmpl.moveY}};
    if (BattleField::running) found = {{0, 0, window.width, window.height / 2}};  // where they fight
    for (const Node* node : shown) {
        const auto* text = dynamic_cast<const Text*>(node);
        const auto* figure = BattleField::running ? nullptr : dynamic_cast<const SkeletonNode*>(node);
        const bool isSeen = figure || dynamic_cast<const ImageView*>(node) || sight::takesTouches(*node);
        if (text ? text->getString().empty() : !isSeen) continue;
        const Size size = node->getContentSize();
        const Rect own = figure ? figure->getSkeletonBox() : Rect{0, 0, size.width, size.height};
        const Rect area = sight::inWorld(*node, own);
        const bool isPage = area.width * area.height > window.width * window.height / 10;
        const bool isCover = area.width >= window.width && area.height >= window.height && sight::takesTouches(*node);
        if (sight::isWithin(node, guide) || node->isClippedAt(middleOf(area))) continue;
        if (isCover) found.resize(1);
        const int weight = text || sight::takesTouches(*node) ? 10 : 1;
        if (!isPage) found.insert(found.end(), weight, area);
    }
    return found;
}

float covered(const Rect& box, const std::vector<Rect>& things) {
    float sum = 0;
    for (const Rect& thing : things) {
        const float width = std::min(box.x + box.width, thing.x + thing.width) - std::max(box.x, thing.x);
        const float height = std::min(box.y + box.height, thing.y + thing.height) - std::max(box.y, thing.y);
        if (width > 0 && height > 0) sum += width * height;
    }
    return sum;
}

}  // namespace

// --- Any piece ---

GuidePiece::GuidePiece(GuideEvent* step) : step(step) {}

bool GuidePiece::init() {
    fingers = Ref<TouchListener>::adopt(new TouchListener);
    fingers->onTouchBegan = [this](Touch& touch) {
        noteTouch(touch.now);
        return claims(touch.now);
    };
    fingers->onTouchEnded = [this](Touch& touch) { onTap(touch); };
    fingers->setSwallowTouches(true);
    Input::get().add(fingers, this);
    return true;
}

void GuidePiece::onEnter() {
    Layer::onEnter();
    shown.push_back(this);
}

void GuidePiece::onExit() {
    Layer::onExit();
    std::erase(shown, this);
}

std::optional<Vec2> GuidePiece::findWantedTap() {
    for (const GuidePiece* piece : shown | std::views::reverse)
        if (const std::optional<Vec2> tap = piece->getWantedTap()) return tap;
    return {};
}

bool GuidePiece::isLeadingByHand() {
    return std::ranges::any_of(shown, [](const GuidePiece* piece) { return piece->leadsOn() && !piece->isFree(); });
}

void GuidePiece::dropPassedHints(const Node& page) {
    std::vector<Ref<GuideEvent>> passed;
    for (GuidePiece* piece : shown)
        if (piece->step && piece->isPassedHint(page)) passed.emplace_back(piece->step.get());
    for (const Ref<GuideEvent>& hint : passed) hint->getOwnerBlock()->startAgain();
}

const Value& GuidePiece::param(const char* key) const {
    static const Value none;
    return step ? step->getContentParam(key) : none;
}

void GuidePiece::complete() const {
    if (const Ref<GuideEvent> kept = step.get()) kept->onComplete();
}

void GuidePiece::addPlace(const Rect& area) {
    TapPlace* added = make<TapPlace>();
    added->isOnly = true;
    KeyMark::putEnter(*added, true);
    added->setPosition(area.x, area.y);
    added->setContentSize({area.width, area.height});
    addChild(added);
    place = added;
}

void GuidePiece::putOnStage() {
    if (Scene* scene = Director::get().getRunningScene()) scene->addChild(this, inFront);
}

void GuidePiece::remove(Node* piece) {
    if (!piece) return;
    piece->setVisible(false);
    piece->retain();
    piece->autorelease();
    piece->removeFromParent();
}

// --- One that points ---

void PointingPiece::bindToNode(Node* bound) {
    goal = bound;
    widget = bound;
    if (bound) target = measure(*bound);
    doLayout();
    const bool isOnlyRead = dynamic_cast<Text*>(bound) && !claims(middleOf(target));
    if (isOnlyRead) {
        remove(hand);  // it means what can be pressed
    } else if (!isFree()) {
        addPlace(target);
    }
    putOnStage();
    scheduleUpdate();
    follow();
}

std::optional<Vec2> PointingPiece::getWantedTap() const {
    if (isAside || isUsed || !widget) return {};
    return middleOf(target);
}

Rect PointingPiece::measure(const Node& bound) const {
    const float x = param("anchorNodeX").asFloat();
    const float y = param("anchorNodeY").asFloat();
    Rect area = areaOf(bound);
    area.x -= area.width * x;
    area.y -= area.height * y;
    return area;
}

void PointingPiece::doLayout() {
    addHand();
    addRemindAndMessage();
}

void PointingPiece::addHand() {
    SkeletonNode* pointing = createSkeleton(handSkeleton);
    if (!pointing) return;
    pointing->setAnimation(0, "stand", true);
    addChild(pointing);
    hand = pointing;
    cap = SpriteFactory::getInstance()->createImageView("ui/hud/key-enter.png");
    cap->setPosition(80, -140);
    cap->setVisible(false);
    pointing->addChild(cap);
    placeHand();
}

// Hand and words stand where they cover the least, and stay there.
void PointingPiece::arrange(const std::vector<Node*>& shown) {
    constexpr float little = 6000;
    const Size window = getContentSize();
    const auto beyondWindow = [&](const Rect& box) {
        return box.width * box.height - covered(box, {{0, 0, window.width, window.height}});
    };
    std::vector<Rect> things = whatMatters(*this, shown);
    if (hand) {
        const auto cost = [&](Vec2 corner) {
            const Rect body = bodyOf(tipOf(corner), corner);
            return covered(body, things) + 10 * beyondWindow(body);
        };
        const Vec2 corners[] = {{1, -1}, {-1, -1}, {1, 1}, {-1, 1}};
        const Vec2 best = *std::ranges::min_element(corners, {}, cost);
        if (cost(best) + little / 4 < cost(handFrom)) handFrom = best;
        things.insert(things.end(), 10, bodyOf(tipOf(handFrom), handFrom));
    }
    if (!words || !param("remindPercentX").isNull()) return;
    things.insert(things.end(), 10, target);
    const Vec2 origin = words->getPosition();
    const Rect sheet = areaOf(*words);
    const auto cost = [&](Vec2 at) {
        constexpr float nearness = 20;
        const Rect box{sheet.x + at.x - origin.x, sheet.y + at.y - origin.y, sheet.width, sheet.height};
        return covered(box, things) + 10 * beyondWindow(box) + nearness * (middleOf(box) - middleOf(target)).length();
    };
    float least = cost(origin) - little;
    constexpr int steps = 12;
    for (int place = 0; place < steps * steps; ++place) {
        const Vec2 at{window.width * float(place % steps) / steps, window.height * float(place / steps) / steps};
        const float price = cost(at);
        if (price >= least) continue;
        least = price;
        words->setPosition(at);
    }
}

Vec2 PointingPiece::tipOf(Vec2 corner) const {
    const Vec2 aside = besideWords();
    return middleOf(target) + Vec2{corner.x * aside.x, corner.y * aside.y};
}

void PointingPiece::placeHand() {
    hand->setPosition(tipOf(handFrom));
    hand->setScale(handFrom.x, -handFrom.y);
    cap->setScale(2 * handFrom.x, -2 * handFrom.y);  // never mirrored
}

// What is wide or large has them in its middle: there its end is tapped.
Vec2 PointingPiece::besideWords() const {
    constexpr float ring = 65;  // it spreads so far around the tip
    if (dynamic_cast<Text*>(widget.get())) return {target.width / 2 + ring, 0};
    const bool isWide = target.width > 2 * target.height;
    const bool isLarge = std::min(target.width, target.height) > 3 * ring;
    return {isWide ? std::max(0.0f, target.width / 2 - ring) : 0, isLarge ? ring / 2 : 0};
}

void PointingPiece::addRemindAndMessage() {
    const Size size = getContentSize();
    const auto add = [&](Node* box, Vec2 share, float scale) {
        if (!box) return;
        box->setPosition(size.width * share.x, size.height * share.y);
        box->setScale(scale);
        addChild(box);
    };
    if (!param("remindContent").isNull()) {
        Node* sheet = GuideRemindUI::create(param("remindDirection").asInt(), param("remindContent").asText());
        add(sheet, {param("remindPercentX").asFloat(), param("remindPercentY").asFloat()}, 1.5f);
        words = sheet;
    }
    if (!param("messageContent").isNull())
        add(GuideMessageUI::create(param("messageContent").asText()), {0.5f, 0.8f}, 2);
}

// --- Standing aside ---

void PointingPiece::update(float dt) {
    placeTarget();
    const Widget* ring = KeyRing::shownOn;
    if (cap) cap->setVisible(ring && target.contains(sight::middleOf(*ring)));
    constexpr float longestFrame = 0.1f;  // nobody reads while the game stands still
    if (!isAside) sinceShown += std::min(dt, longestFrame);
    const bool isPressing = Input::get().secondsAtRest() == 0;
    if (isPressing && BattleField::running) isPassedBy = true;  // there every key presses something
    const float seconds = param("seconds").asFloat();
    const bool isOver = !isPressing && std::exchange(isPassedBy, false) && seconds > 0 && sinceShown > seconds;
    if (isOver && step) return step->getOwnerBlock()->putOff();
    const bool isThere = widget && widget->isShown();
    if ((sinceLook += dt) < secondsBetweenLooks && (isThere || isLost)) return;
    sinceLook = 0;
    follow();
}

void PointingPiece::placeTarget() {
    if (widget) target = measure(*widget);
    if (hand) placeHand();
    if (!place) return;
    place->setPosition(target.x, target.y);
    place->setContentSize({target.width, target.height});
}

void PointingPiece::follow() {
    if (findAgain && (seeksAlways || !goal || !goal->isOnStage())) goal = findAgain();
    widget = guide::wayTo(goal);
    placeTarget();
    constexpr float nudge = 20;
    if ((middleOf(target) - shownAt).length() > nudge) sinceShown = 0;
    shownAt = middleOf(target);
    const Node* bound = widget;
    if (place) place->setVisible(bound && !KeyRing::isForFighting(*bound));  // there it has a key of its own
    isLost =
        !bound || !bound->isShown() || bound->isClippedAt(middleOf(target)) || !sight::isInWindow(middleOf(target));
    isAside = isLost || std::ranges::any_of(onStage(), &GuidePiece::speaks);
    if (!isAside) {
        const std::vector<Node*> shown = sight::shownNodes();
        const Node* cover = sight::coverOf(*bound, middleOf(target), shown);
        isAside = cover && cover->getName() != GuideBlock::swallowLayerName && !sight::isWithin(cover, *this);
        constexpr float secondsToSettle = 1;  // what the page still shows by then
        if (!isAside && sinceShown < secondsToSettle) arrange(shown);
    }
    setVisible(!isAside && !isUsed);
    lullWaysBack();
}

// The arrows and crosses that can't be tapped while the hand leads look asleep; the back key presses none of them.
void PointingPiece::lullWaysBack() {
    const auto isKeptShut = [this](Button* button) { return button != widget && claims(sight::middleOf(*button)); };
    std::erase_if(asleep, [&](const Weak<Button>& button) {
        const bool wakes = !button || !isKeptShut(button);
        if (button && wakes) button->setColor(awake);
        return wakes;
    });
    for (Node* node : sight::shownNodes()) {
        auto* button = KeyMark::names(*node, keyBack) ? dynamic_cast<Button*>(node) : nullptr;
        if (!button || !isKeptShut(button) || std::ranges::count(asleep, button, &Weak<Button>::get)) continue;
        button->setColor(dozing);
        asleep.emplace_back(button);
    }
}

void PointingPiece::onExit() {
    for (const Weak<Button>& button : asleep)
        if (button) button->setColor(awake);
    asleep.clear();
    GuidePiece::onExit();
}

bool PointingPiece::isPassedHint(const Node& page) const {
    return !param("seconds").isNull() && !sight::isWithin(goal, page);
}

// --- Fingers ---

// A small button can be touched beside its picture.
bool PointingPiece::hits(Vec2 point) const {
    const auto* touchable = dynamic_cast<const Widget*>(widget.get());
    return target.contains(point) || (touchable && touchable->isTouchedAt(point));
}

bool PointingPiece::claims(Vec2 point) { return !isAside && !isUsed && step && (hits(point) ? !isOnWay() : !isFree()); }

void PointingPiece::onTap(const Touch& touch) {
    if (hits(touch.start) != hits(touch.now)) return;  // as with any button
    if (hits(touch.now)) return onTapInside();
    if (countsStrayTaps() && ++strayTaps == tapsBeforeOffer) offerToSkip();
}

void PointingPiece::offerToSkip() {
    setSwallowTouches(false);
    const auto skip = [lesson = Weak<GuideEvent>(step)] {
        if (lesson && lesson->getOwnerBlock()) lesson->getOwnerBlock()->manualSkip();
    };
    const auto goOn = [self = Weak<PointingPiece>(this)] {
        if (!self) return;
        self->setSwallowTouches(true);
        self->strayTaps = 0;
    };
    addChild(
        PromptUI::createPromptUI(getUIString("STR_SKIP_GUIDE"), getUIString("OK"), getUIString("CANCEL"), skip, goOn),
        10);
}
