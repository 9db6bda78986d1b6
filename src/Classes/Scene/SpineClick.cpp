#include "Classes/Scene/SpineClick.h"

#include <cmath>

#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "engine/widgets/key_mark.h"

namespace {

constexpr float dragDistance = 50;  // a finger that has moved so far scrolls the town
constexpr float farEnough = 1000;
constexpr float besides = 165;                                 // room for the round buttons at the window's edges
constexpr std::string_view nextStep = "EventChooseLevelPage";  // to the next fight, also by Enter

SkeletonNode* skeletonOf(int id) { return id > 0 ? createSkeleton(id) : nullptr; }

// A finger that stops the town means no door.
bool isTownRunning(const Node* node) {
    while (node && !dynamic_cast<const ScrollView*>(node)) node = node->getParent();
    return node && static_cast<const ScrollView*>(node)->isRunning();
}

float distance(Vec2 from, Vec2 to) { return std::abs(to.x - from.x) + std::abs(to.y - from.y); }

}  // namespace

SpineClick* SpineClick::create(const SceneFunctionEnter& entrance) { return make<SpineClick>(entrance); }

bool SpineClick::init() {
    building = skeletonOf(entrance.skeletonId);
    if (!building) {
        logError("entrance %s: there is no skeleton %d", entrance.tag.c_str(), entrance.skeletonId);
        return false;
    }
    building->onComplete = [this](int, int) { oncomplete(); };
    building->setScale(entrance.scale, std::abs(entrance.scale));
    addChild(building);
    addLabel();
    setName(entrance.tag);
    setPosition(entrance.x, entrance.y);
    setLocalZOrder(static_cast<int>(-entrance.y));
    return true;
}

// The label keeps its own size and is never mirrored.
void SpineClick::addLabel() {
    label = skeletonOf(entrance.labelSkeletonId);
    if (!label) return;
    const auto scale = static_cast<float>(ratio(entrance.labelScale, entrance.scale));
    label->setScale(scale, std::abs(scale));
    label->setPosition(entrance.nameX, entrance.nameY);
    building->addChild(label);

    const auto fingers = Ref<TouchListener>::adopt(new TouchListener);
    fingers->onTouchBegan = [this](Touch& touch) { return onTouchBegan2(touch); };
    fingers->onTouchMoved = [this](Touch& touch) { onTouchMoved2(touch); };
    fingers->onTouchEnded = [this](Touch&) { onTouchEnded2(); };
    fingers->onTouchCancelled = [this](Touch&) { onTouchCancelled2(); };
    Input::get().add(fingers, this);
}

// Waits until the skeleton has a size: the entrance's place is its left edge.
void SpineClick::addClickPanel() {
    const float width = building->getSkeletonBox().width * std::abs(entrance.scale);
    if (width < 0.001f) return;
    isMeasured = true;
    building->setX(width / 2);

    const Bone* lowerLeft = building->getSkeleton().findBone("collisionLD");
    const Bone* upperRight = building->getSkeleton().findBone("collisionRT");
    if (!lowerLeft || !upperRight) return;
    const Size size{upperRight->worldX - lowerLeft->worldX, upperRight->worldY - lowerLeft->worldY};
    Panel* panel = make<Panel>();
    panel->setName("door");
    const float reach = std::max(size.width, Widget::leastTouchArea);  // a pillar box is narrower than a finger
    panel->setContentSize({reach, size.height});
    panel->setPosition(besides, 0);
    panel->setSwallowTouches(false);
    panel->setTouchListener([this](Widget* touched, TouchType type) { onPanelTouch(touched->touch, type); });
    if (entrance.tag == nextStep) KeyMark::putEnter(*panel, true);
    TableCell* surroundings = make<TableCell>();  // which the keys bring into view with it
    surroundings->setContentSize({reach + 2 * besides, size.height});
    surroundings->setPosition(lowerLeft->worldX - (reach - size.width) / 2 - besides, lowerLeft->worldY);
    surroundings->addChild(panel);
    building->addChild(surroundings);
    setContentSize(size);
}

// --- On the stage ---

void SpineClick::onEnter() {
    Node::onEnter();
    scheduleUpdate();
    if (label) label->setAnimation(0, entrance.labelAnimation, true);
    play(entrance.standby, true);
    specialEvents.add(entrance.specialEventHappen, [this](Event&) { onSpecialEventHappen(); });
    specialEvents.add(entrance.specialEventDisappear, [this](Event&) { onSpecialEventDisappear(); });
}

void SpineClick::onExit() {
    Node::onExit();
    specialEvents.clear();
    letGo(false);  // the rest of the touch won't be heard
}

void SpineClick::update(float dt) {
    stir(dt);
    if (!isMeasured) addClickPanel();
}

// --- Animations ---

void SpineClick::play(const std::string& animation, bool loop) {
    playing = animation;
    building->setAnimation(0, animation, loop);
}

void SpineClick::stir(float dt) {
    if (isSpecial || playing == entrance.idle) return;
    restedSeconds += dt;
    if (restedSeconds < entrance.interval) return;
    restedSeconds = 0;
    play(entrance.idle, false);
}

void SpineClick::oncomplete() {
    if (playing == entrance.idle || playing == entrance.click) {
        play(isSpecial ? entrance.special : entrance.standby, true);
    }
}

void SpineClick::onSpecialEventHappen() {
    isSpecial = true;
    play(entrance.special, true);
}

void SpineClick::onSpecialEventDisappear() {
    isSpecial = false;
    play(entrance.standby, true);
}

// --- Fingers ---

bool SpineClick::press() {
    if (_isDealing || isTownRunning(this)) return false;
    _isDealing = true;
    isPressed = true;
    movedDistance = 0;
    play(entrance.click, false);
    OptionManager::playEffect(entrance.clickSound.c_str());
    return true;
}

void SpineClick::letGo(bool lifted) {
    if (!isPressed) return;
    _isDealing = false;
    isPressed = false;
    if (lifted && movedDistance < dragDistance && isVisible()) Events::get().dispatch(entrance.tag);
}

void SpineClick::onPanelTouch(const Touch& touch, TouchType type) {
    if (type == TouchType::began) {
        press();
    } else if (type == TouchType::moved) {
        movedDistance = distance(touch.start, touch.now);
    } else {
        letGo(type == TouchType::ended);
    }
}

bool SpineClick::onTouchBegan2(const Touch& touch) {
    return isVisible() && label->getSkeletonBox().contains(label->toLocal(touch.now)) && press();
}

void SpineClick::onTouchMoved2(const Touch& touch) {
    if (movedDistance < farEnough) movedDistance += distance(touch.previous, touch.now);
}
