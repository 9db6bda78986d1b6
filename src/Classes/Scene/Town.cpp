#include "Classes/Scene/Town.h"

#include <algorithm>
#include <cmath>

#include "Classes/Scene/Npc.h"
#include "Classes/Scene/SpineClick.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/cover.h"
#include "account/GameAccount.h"
#include "engine/widgets/key_mark.h"

namespace {

// The town is drawn 1440 high, for the tallest window.
float fitScale(float windowHeight) { return 0.75f * std::max(1.0f, windowHeight / 1080); }

// How much of the town's movement a layer makes along one axis, so that both reach their ends together.
float parallaxRatio(float layer, float town, float visible, float cameraScale) {
    const float k = cameraScale * cameraScale;
    return visible < town ? static_cast<float>(ratio(k * layer - visible, k * town - visible)) : 0;
}

// A scale of -1 means the town's.
void place(Node* node, const SceneLayerImage& where, const SceneConfig& town, Node* layer) {
    node->setScale(std::abs(where.scale + 1) < 0.00001f ? town.scale : where.scale);
    node->setAnchorPoint({0, 0});
    node->setPosition(where.x, where.y);
    layer->addChild(node, where.zIndex);
}

void addAnimation(const SceneLayerEffect& effect, Node* layer) {
    auto* figure = createSkeleton(effect.skeletonId);
    if (!figure) return;
    figure->setScale(effect.orientation == -1 ? -effect.scale : effect.scale, effect.scale);
    figure->setPosition(effect.x, effect.y);
    figure->setAnimation(0, effect.animationName, true);
    figure->timeScale = effect.speed;
    layer->addChild(figure, effect.zIndex);
}

// The town remembers what its players have done for it.
bool isThere(const SceneLayerEffect& effect) {
    const auto* account = qd::getCurrentGameAccount();
    return effect.afterStage == 0 || (account && account->isStageFinished(effect.afterStage));
}

}  // namespace

Town::Town(const SceneConfig& town, const std::vector<std::string>& hiddenTags)
    : start(town.initPosX, town.initPosY),
      window(make<Node>()),
      parallax(make<ParallaxNode>()),
      arrow(Button::create("ui/chart/page-turn.png")) {
    const Size visible = Director::get().getVisibleSize();
    const float scale = fitScale(Director::get().getWindowSize().height);
    setDirection(Way::both);
    setBounce(false);
    setContentSize(Director::get().getWindowSize());
    setInnerContainerSize({town.width * scale, town.height * scale});
    addChild(window);
    window->addChild(parallax);
    window->addChild(arrow);
    arrow->setVisible(false);
    KeyMark::put(*arrow, {keyLeft, keyRight});  // they walk there by themselves
    parallax->setScale(scale);

    for (const SceneLayer& plan : town.layers) {
        Node* layer = make<Node>();
        layer->setContentSize({plan.width * scale, plan.height * scale});
        if (plan.tag > 0) layer->setTag(plan.tag);
        for (const SceneFunctionEnter& entrance : plan.functionEnters) {
            if (plan.isLogicLayer && std::ranges::count(hiddenTags, entrance.tag) == 0) addEntrance(entrance, layer);
        }
        addScenery(plan, town, layer);
        const Vec2 share(parallaxRatio(plan.width, town.width, visible.width, town.cameraScale),
                         parallaxRatio(plan.height, town.height, visible.height, town.cameraScale));
        parallax->addLayer(layer, plan.zIndex, share, {0, 0});
    }
}

void Town::addEntrance(const SceneFunctionEnter& plan, Node* layer) {
    SpineClick* entrance = SpineClick::create(plan);
    if (!entrance) return;
    layer->addChild(entrance);

    Sprite* dot = SpriteFactory::getInstance()->createSprite(ResourceName::pictureTiXing);
    dot->setName("noticeIcon");
    dot->setScale(2);
    dot->setPosition(plan.noticeX, plan.noticeY);
    dot->setVisible(false);
    entrance->addChild(dot, 0);
    notices[plan.noticeEvent] = dot;
}

void Town::addScenery(const SceneLayer& plan, const SceneConfig& town, Node* layer) {
    for (const SceneLayerImage& image : plan.images) place(makePicture(image), image, town, layer);
    for (const SceneLayerEffect& effect : plan.effects) {
        if (!isThere(effect)) continue;
        if (plan.isLogicLayer) {
            Npc::create(effect, layer);
        } else {
            addAnimation(effect, layer);
        }
    }
    for (const SceneLayerParticle& particles : plan.particles) {
        ParticleSystem* emitter = ParticleSystem::create(particles.path);
        emitter->setFollowingParent(true);  // smoke stays over its chimney while the town scrolls
        place(emitter, particles, town, layer);
    }
}

Node* Town::makePicture(const SceneLayerImage& image) {
    if (image.leadsTo.empty()) return Sprite::create(image.path);
    Button* sign = Button::create(image.path);
    KeyMark::put(*sign, {keyLeft, keyRight});
    sign->setClickListener([this, tag = image.leadsTo](Widget*) {
        if (const Node* entrance = KLUIHelper::seekNodeByName(this, tag)) goTo(*entrance);
    });
    return sign;
}

// The layers follow the parallax node's own position, not its parent's: it takes over the scrolling, inside a node that
// stays with the window.
void Town::onMoved() {
    ScrollView::onMoved();
    window->setPosition(getContentOffset() * -1);
    parallax->setPosition(getContentOffset());
}

void Town::setNotice(Str name, bool visible) {
    if (const auto found = notices.find(name); found != notices.end()) found->second->setVisible(visible);
}

void Town::setEntranceVisible(Str name, bool visible) {
    if (const auto found = notices.find(name); found != notices.end()) found->second->getParent()->setVisible(visible);
}

void Town::jumpToStart() {
    const Vec2 at = leftAt.value_or(start);
    jumpToPercent(at.x, at.y);
}

void Town::onExit() {
    leftAt = getPercent();
    ScrollView::onExit();
}

void Town::goTo(const Node& entrance) {
    constexpr float seconds = 0.8f;
    const float width = getContentSize().width;
    const float left = sight::middleOf(entrance).x - width / 2 - getContentOffset().x;
    const double percent = percentOf(left, getInnerContainerSize().width - width);
    scrollToPercent(static_cast<float>(percent), getPercent().y, seconds);
}

Node* Town::wayTo(Node* entrance) {
    constexpr float edge = 165;  // where the round buttons stand
    constexpr float margin = 64;
    constexpr float aboveMenu = 60;  // whose column takes the touches on the right
    constexpr float secondsToAskAgain = 0.3f;
    const Size size = getContentSize();
    const float house = sight::middleOf(*entrance).x;
    if (house > edge && house < size.width - edge) return entrance;
    const bool isLeft = house < edge;
    arrow->setClickListener([this, goal = Weak<Node>(entrance)](Widget*) {
        if (goal) goTo(*goal);
    });
    arrow->setPosition(isLeft ? Vec2{margin, size.height / 2} : Vec2{size.width - margin, size.height / 2 + aboveMenu});
    arrow->setScaleX(isLeft ? -1 : 1);
    arrow->setVisible(true);
    arrow->stopAllActions();
    arrow->runAction(sequence(delay(secondsToAskAgain), call([this] { arrow->setVisible(false); })));
    return arrow;
}

void Town::showAround(Fn<> done) {
    const auto scrollTo = [this](float percent, float seconds) {
        const auto begin = [this, percent, seconds] { scrollToPercent(percent, getPercent().y, seconds, false); };
        return sequence(call(begin), delay(seconds));
    };
    runAction(sequence(scrollTo(0, 0.5f), scrollTo(100, 1.5f), scrollTo(start.x, 0.5f), call(std::move(done))));
}
