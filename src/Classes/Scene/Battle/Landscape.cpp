#include "Classes/Scene/Battle/Landscape.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "Classes/Action/VibrationScreenAction.h"
#include "Classes/Object/Ambient/EnvironParticle.h"
#include "Classes/Object/Ambient/GroundEnvironEffect.h"
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Shot/HeartbeatAction.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/Field/InfiniteParallaxNode.h"
#include "Classes/Scene/Battle/Field/ShakeScreenTemplateManager.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "core/GameObjectManager.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

namespace {

constexpr Size design{1920, 1080};
constexpr float closestZoom = 1.5f;
constexpr float viewPastWall = 360;  // whoever stands at a wall is neither cut off nor under the buttons
constexpr int pulseTag = 1;
constexpr int shadeSkeleton = 8001;
constexpr Color3 warningGold{255, 203, 90};
constexpr Color3 warningRed{255, 0, 0};

Size windowSize() { return Director::get().getWindowSize(); }

float scaleToCover(Size window, float width, float height) {
    return static_cast<float>(std::max(ratio(window.width, width), ratio(window.height, height)));
}

// How much of the field's movement a layer makes along one axis, so that both reach their ends together.
float shareOfMovement(float layer, float scene, float window) {
    return layer > window && scene > window ? (layer - window) / (scene - window) : 0;
}

float scaleOf(float wanted, const SceneConfig& config) { return wanted == -1 ? config.scale : wanted; }

void addToLayer(Node* node, const SceneLayerImage& where, const SceneConfig& config, Node* layer) {
    node->setAnchorPoint({0, 0});
    node->setScale(scaleOf(where.scale, config));
    node->setPosition(where.x, where.y);
    layer->addChild(node, where.zIndex);
}

// A layer ends where its copy begins: what stands out would be seen again at the other end.
void trim(Sprite* picture, float room) {
    Rect part = picture->getTextureRect();
    const float share = static_cast<float>(ratio(room, picture->getContentSize().width));
    part.width *= std::clamp(share, 0.f, 1.f);
    if (share < 1) picture->setTextureRect(part);
}

void furnish(Node* layer, const SceneLayer& plan, const SceneConfig& config) {
    for (const SceneLayerImage& image : plan.images) {
        Sprite* picture = Sprite::create(image.path);
        trim(picture, (plan.width - image.x) / scaleOf(image.scale, config));
        addToLayer(picture, image, config, layer);
    }
    for (const SceneLayerEffect& effect : plan.effects) {
        SkeletonNode* figure = createSkeleton(effect.skeletonId);
        if (!figure) continue;
        const float scale = scaleOf(effect.scale, config);
        figure->setScale(effect.orientation == -1 ? -scale : scale, scale);
        figure->setPosition(effect.x, effect.y);
        figure->setAnimation(0, effect.animationName, true);
        figure->timeScale = effect.speed;
        layer->addChild(figure, effect.zIndex);
    }
    for (const SceneLayerParticle& particles : plan.particles) {
        ParticleSystem* emitter = ParticleSystem::create(particles.path);
        emitter->setFollowingParent(true);
        addToLayer(emitter, particles, config, layer);
    }
}

bool isInArea(const SceneArea& area, Vec2 point) {
    if (area.type == SceneArea::rectangle) return Rect{area.x, area.y, area.width, area.height}.contains(point);
    return area.type == SceneArea::circle && (point - Vec2(area.x, area.y)).length() <= area.radius;
}

}  // namespace

Landscape::Landscape(BattleField& battle) : battle(battle) {}
Landscape::~Landscape() = default;

// --- Building ---

bool Landscape::useMap(int id, Size size) {
    const auto map = battle.start.stage->scenes.find(id);
    if (map == battle.start.stage->scenes.end()) return false;
    mapId = id;
    useConfig(map->second, size.width > 0 ? size : Size{map->second.width, map->second.height});
    return true;
}

void Landscape::create() {
    createBattleField();
    createSwitchLayer();
    createFrontLayer();
    createEffectAnimation();
    initEnvironEffect();
}

Node* Landscape::battleField() const { return field; }

void Landscape::useConfig(SceneConfig& map, Size size) {
    config = &map;
    sceneSize = size;
    map.cameraScale = std::max(map.cameraScale, getMinScreenScale());
}

void Landscape::createBattleField() {
    if (!rig) battle.sceneNode()->addChild(rig = make<Node>());
    field = InfiniteParallaxNode::create();
    pulsing = false;
    std::vector<SceneLayer> layers = config->layers;
    if (std::ranges::none_of(layers, &SceneLayer::isLogicLayer))  // a broken map is bare, but can be played
        layers.push_back({.width = sceneSize.width, .height = sceneSize.height, .isLogicLayer = true});

    for (const SceneLayer& plan : layers) {
        const Vec2 share(shareOfMovement(plan.width, sceneSize.width, design.width),
                         shareOfMovement(plan.height, sceneSize.height, design.height));
        if (!plan.isLogicLayer) {
            for (const float x : {0.f, plan.width}) field->addLayer(createLayer(plan), plan.zIndex, share, {x, 0});
            continue;
        }
        if (!logic) {  // else the area has changed around the fighters
            logic = make<Layer>();
            underLogic = make<Layer>();
        }
        for (Node* layer : {logic.get(), underLogic.get()}) {
            layer->setContentSize({plan.width, plan.height});
            layer->setTag(InfiniteParallaxNode::logicLayerTag);
        }
        furnish(logic, plan, *config);
        field->addLayer(logic, plan.zIndex, share, {});
        field->addLayer(underLogic, plan.zIndex - 1, share, {});
    }
    field->setScale(windowSize().height / design.height);
    rig->addChild(field, 0, 0);
    zoomCamera(config->cameraScale - 1);
    resetSrcScale();
}

Node* Landscape::createLayer(const SceneLayer& plan) {
    Node* layer = make<Layer>();
    layer->setContentSize({plan.width, plan.height});
    if (plan.tag > 0) layer->setTag(plan.tag);
    furnish(layer, plan, *config);
    return layer;
}

void Landscape::createSwitchLayer() {
    switchLayer = ColorLayer::create({0, 0, 0, 255});
    switchLayer->setVisible(false);
    battle.sceneNode()->addChild(switchLayer, 1);
}

void Landscape::createFrontLayer() {
    front = make<Layer>();
    battle.sceneNode()->addChild(front, field->getLocalZOrder() + 1);
}

void Landscape::createEffectAnimation() {
    FrameAnimations::get().add(FrameAnimation::create("effect/1_%04d.png", 0, 9, 0.02f, true), "hit");
}

void Landscape::initEnvironEffect() {
    const qd::GameScene* scene = battle.getCurrentGameScene();
    if (!scene) return;
    const qd::SceneTemplate& record = *scene->getTemplate();
    if (!record.environmentEffect.empty()) {
        environParticle = EnvironParticle::create();
        for (const std::string& file : record.environmentEffect) environParticle->addParticle(file);
        front->addChild(environParticle);
    }
    if (!record.groundEffect.empty() && (groundEffect = GroundEnvironEffect::create(record.groundEffect, underLogic)))
        underLogic->addChild(groundEffect);
    placeField(field->getPosition());  // the weather, too, before the camera first moves
}

void Landscape::applySceneShader(Node* view) {
    if (config->vertexShader.empty() || config->fragmentShader.empty()) return;
    view->setProgram(KLCreateGLProgram::getInstance()->getProgram(config->vertexShader, config->fragmentShader));
}

void Landscape::createOverBrand(float x, float y, const std::string& picture) {
    Sprite* sign = SpriteFactory::getInstance()->createSprite(picture);
    sign->setPosition(x, y);
    logic->addChild(sign, -10000);
}

// --- Ground that must be held ---

void Landscape::initEndAniEffect() {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (!instance) return;
    for (const auto& [id, end] : instance->getTemplate()->ends) {
        if (warningAreas.contains(end.index)) continue;
        Node* area = ColorLayer::create({warningGold, 65}, {float(end.monsterEndWidth), float(end.monsterEndHeight)});
        area->setPosition(end.monsterEndX, end.monsterEndY);
        underLogic->addChild(area);
        warningAreas[end.index] = area;
    }
}

void Landscape::flashWarningArea(int id) {
    const auto found = warningAreas.find(id);
    Node* area = found == warningAreas.end() ? nullptr : found->second.get();
    if (!area) return;
    area->stopAllActions();
    area->setColor(warningRed);
    area->runAction(tintTo(0.5f, warningGold));
}

// --- Another map, behind a curtain ---

void Landscape::onSwitchMap(const SwitchMapMsg& request) {
    const auto drawCurtain = [this, request] {
        SkeletonNode* curtain = createSkeleton(request.curtainId);
        const TrackEntry* playing = curtain ? curtain->setAnimation(0, request.animation, false) : nullptr;
        if (!playing) return;
        curtain->setPosition(windowSize().width / 2, windowSize().height / 2);
        switchLayer->addChild(curtain);
        switchLayer->setVisible(true);
        switchMap(request.mapId);
        const auto lift = [this] { switchLayer->setVisible(false); };
        curtain->runAction(sequence(delay(playing->endTime + 0.1f), call(lift), removeSelf()));
    };
    delayDo(battle.sceneNode(), drawCurtain, 1, "20150213");
}

bool Landscape::switchMap(int id) {
    if (!useMap(id)) return false;
    battle.views().leaveMap();
    logic->removeAllChildren();
    underLogic->removeAllChildren();

    battle.hands().enableControl(false);
    battle.standstill().pauseAll(Standstill::worldPaused);
    const auto finish = [this] { finishSwitchMap(); };
    delayDo(battle.sceneNode(), finish, 0.1f);  // begun after the pause, it isn't held by it
    return true;
}

void Landscape::finishSwitchMap() {
    field->removeFromParent();
    logic = underLogic = nullptr;
    createBattleField();
    battle.views().enterMap();
    rememberAvatarPosition();
    battle.standstill().resumeAll();
    battle.hands().enableControl(true);
}

// What lies there is hers, also what is still in the air.
void Landscape::leaveArea() {
    raise(ev::ChangeBattleFieldScene, battle.views().avatarView()->getGamePosition3D());
    battle.getGameAvatar()->autoCollectInstanceAllDropItem();
}

void Landscape::changeScene() {
    leaveArea();
    qd::GameScene* scene = battle.getCurrentGameScene();
    StageInfo& stage = *battle.start.stage;
    if (stage.switchScenes.empty() || mapId == -1 || !scene) return;
    mapId = -1;
    scene->switchArea();
    showArea(stage.switchScenes.begin()->second);
}

void Landscape::changeSceneTo(const std::string& map) {
    const auto area = battle.start.stage->cutSceneMaps.find(map);
    if (area == battle.start.stage->cutSceneMaps.end()) return;
    leaveArea();
    showArea(area->second);
}

void Landscape::showArea(SceneConfig& area) {
    useConfig(area, {area.width, area.height});
    const Vec2 place = field->getPosition();
    logic->removeFromParentAndCleanup(false);
    underLogic->removeFromParentAndCleanup(false);
    field->removeFromParent();
    createBattleField();
    placeField(place);
    battle.views().applySceneShader();
}

// --- The camera ---

void Landscape::rememberAvatarPosition() { lastAvatarPosition = battle.views().avatarView()->getPosition(); }

void Landscape::updateLayers() { field->updatePosition(); }

void Landscape::placeField(Vec2 place) {
    const Vec2 before = field->getPosition();
    field->setPosition(place);
    field->updatePosition();
    if (environParticle) {
        environParticle->setPosition(place);
        environParticle->moveEnvironParticle(before, place);
    }
    if (groundEffect) groundEffect->moveGroundParticle(before, place);
}

qd::CameraView Landscape::camera() {
    const Avatar* avatar = battle.views().avatarView();
    if (!avatar) return {.steerable = false};
    const auto point = [](Vec2 v) { return qd::Point2D{v.x, v.y}; };
    const BattleUILayer& hud = *battle.getUILayer();
    const VirtualJoystick* stick = hud.isJoystickActive() ? hud.getJoystick() : nullptr;
    return {.avatarDelta = point(avatar->getPosition() - lastAvatarPosition),
            .mapScale = {field->getScaleX(), field->getScaleY()},
            .heroOffset = point(getHeroOffset()),
            .aimVelocity = point(battle.hands().getAimVelocity()),
            .joystickRadius = stick ? stick->getJoystickRadius() : 0,
            .joystickNow = stick ? stick->getCurJoystickRadius() : 0,
            .steerable = battle.standstill().isCameraFree()};
}

// An axis whose edge would come into the window stays where it is.
qd::CameraMove Landscape::moveCamera(qd::Point2D delta) {
    const Size visible = Director::get().getVisibleSize();
    const Avatar* avatar = battle.views().avatarView();
    const float x = avatar ? avatar->getGamePosition3D().x : 0;
    const float scale = std::abs(baseScale);
    Vec2 leftEdge = getMovableLeftDownPoint(x);
    Vec2 rightEdge = getMovableRightUpPoint(x);
    leftEdge.x = std::max(0.f, leftEdge.x - viewPastWall * scale);
    if (rightEdge.x > 0) rightEdge.x = std::min(rightEdge.x + viewPastWall * scale, sceneSize.width * scale);
    const Vec2 wanted = field->getPosition() - Vec2(delta);
    const Vec2 low = wanted + leftEdge;
    const Vec2 high = wanted + rightEdge;
    if (delta.x < 0 ? low.x >= 0 : rightEdge.x >= 0.0001f && high.x <= visible.width) delta.x = 0;
    if (delta.y < 0 ? low.y >= 0 : high.y <= visible.height) delta.y = 0;

    if (std::abs(delta.x) > FLT_EPSILON || std::abs(delta.y) > FLT_EPSILON) {
        Vec2 place = field->getPosition() - Vec2(delta);
        if (visible.height > config->height) place.y = 0;
        placeField(place);
    }
    return {delta, {visible.width / 2 - field->getX(), visible.height / 2 - field->getY()}};
}

void Landscape::zoomCamera(float change) {
    const float widest = scaleToCover(design, sceneSize.width, sceneSize.height);
    field->setScale(std::min(closestZoom, std::max(widest, field->getScale() + change)));
}

float Landscape::getMinScreenScale() const {
    return config ? scaleToCover(windowSize(), config->minLayerWidth, config->minLayerHeight) : 1;
}

void Landscape::resetSrcScale() { baseScale = field->getScale(); }

Vec2 Landscape::getStandardPosition() const {
    const float thirds = battle.views().avatarView()->getOrientation() == 1 ? 1 : 2;
    return field->toLocal({windowSize().width * thirds / 3, windowSize().height / 3});
}

Vec2 Landscape::getHeroOffset() const {
    return field->toWorld(getStandardPosition()) - logic->toWorld(battle.views().avatarView()->getPosition());
}

Vec2 Landscape::getEnteringOffset() const {
    const Vec2 point = battle.getStageinfo().startPoint;
    if (point == Vec2()) return getHeroOffset();
    return logic->toWorld(point) - logic->toWorld(battle.views().avatarView()->getPosition());
}

// --- Where one may go ---

Vec2 Landscape::getMovableLeftDownPoint(float x) const {
    const qd::GameScene* scene = battle.getCurrentGameScene();
    const qd::GameSection* wall = scene ? scene->getPreGameSectionByX(x, true) : nullptr;
    return {wall ? wall->getRight() * std::abs(baseScale) : 0, 0};
}

Vec2 Landscape::getMovableRightUpPoint(float x) const {
    const qd::GameScene* scene = battle.getCurrentGameScene();
    const qd::GameSection* wall = scene ? scene->getNextGameSectionByX(x, true) : nullptr;
    const float right = wall ? wall->getLeft() : config->infinite ? 0 : sceneSize.width;
    return Vec2(right, sceneSize.height) * std::abs(baseScale);
}

// The window's edges; what it shows beyond a wall isn't ground.
float Landscape::getSceneLeftX() const {
    if (!logic) return 0;
    const float edge = logic->toLocal({0, 0}).x;
    const Avatar* avatar = battle.views().avatarView();
    if (!avatar) return edge;
    const float wall = getMovableLeftDownPoint(avatar->getGamePosition3D().x).x / std::abs(baseScale);
    return std::clamp(wall, edge, edge + viewPastWall);
}

float Landscape::getSceneRightX() const {
    if (!logic) return 0;
    const float edge = logic->toLocal({Director::get().getVisibleSize().width, 0}).x;
    const Avatar* avatar = battle.views().avatarView();
    if (!avatar) return edge;
    const float wall = getMovableRightUpPoint(avatar->getGamePosition3D().x).x / std::abs(baseScale);
    return wall > 0 ? std::clamp(wall, edge - viewPastWall, edge) : edge;  // an endless field has none
}

base::Rect Landscape::getCurrentRect(qd::Id avatarId) const {
    const auto fighter = qd::findObject<qd::GameAvatar>(avatarId);
    const qd::GameScene* scene = fighter ? fighter->getScene() : nullptr;
    if (!scene) return {};
    const float x = fighter->getGamePosition().x;
    bool isOpen = false;
    const float wall = scene->getMovableRightUpPointAndFlag(x, isOpen).x;
    const float left = std::max(getSceneLeftX(), scene->getMovableLeftDownPoint(x).x);
    const float right = isOpen ? getSceneRightX() : std::min(getSceneRightX(), wall);
    return {left, scene->getGroudDown(), right - left, scene->getGroudUp() - scene->getGroudDown()};
}

bool Landscape::checkMovable(Vec2 ground) const {
    if (config->areas.empty()) return true;
    const Vec2 point = ConvertFromGameSpaceToWorldSpace(ground);
    if (point.y > config->groundUpY || point.y < config->groundDownY) return false;
    const bool inside = std::ranges::any_of(config->areas, [point](const auto& area) { return isInArea(area, point); });
    return inside != config->areaIsBlock;
}

bool Landscape::checkBlock(Vec2 p1, Size s1, Vec2 p2, Size s2) {
    return qd::GameScene::checkBlock({p1.x, p1.y}, {s1.width, s1.height}, {p2.x, p2.y}, {s2.width, s2.height});
}

float Landscape::getScaleInScene(float depth, float factor) const {
    const qd::GameScene* scene = battle.getCurrentGameScene();
    const float aboveGroundLine = depth - (scene ? scene->getGroudDown() : 0);
    return 0.7f - std::min(0.5f, aboveGroundLine * groundFactor / 360 * factor);
}

void Landscape::zoomNode(Node* node, float scale) {
    node->setScale(std::copysign(scale, node->getScaleX()), std::copysign(scale, node->getScaleY()));
}

// --- Shakes and pulses ---

void Landscape::shakeScreen(const std::string& handleName) {
    const Value& plan = ShakeScreenTemplateManager::getInstance()->getTemplate(handleName);
    const Action shake = rig->hasActions() ? nullptr : VibrationScreenAction::createWithValue(plan.asMap());
    if (!shake) return;
    rig->runAction(sequence(shake, together(moveTo(0, {}), scaleTo(0, 1))));
}

bool Landscape::beginPulse(Action pulse) {
    if (std::exchange(pulsing, true)) return false;
    resetSrcScale();
    pulse->setTag(pulseTag);
    field->runAction(pulse);
    return true;
}

void Landscape::sceneHeartbeat() { beginPulse(repeatForever(HeartbeatAction::create(1.002f))); }

void Landscape::sceneHeartbeatOnce() {
    if (pulsing) return;
    beginPulse(sequence(repeat(2, HeartbeatAction::create(1.002f)), call([this] { stopSceneHeartbeat(); })));
}

void Landscape::sceneHeartbeatByXY(float x, float y) { beginPulse(repeatForever(HeartbeatByXYAction::create(x, y))); }

void Landscape::sceneHeartbeatByXYOnce(float, float) {
    std::vector<Action> jolts;
    for (const Vec2 jolt : {Vec2(-23, 31), {-8, -31}, {21, 20}, {23, -18}, {-6, -10}, {-7, 8}})
        jolts.push_back(moveBy(0.033f, jolt));
    jolts.push_back(call([this] { stopSceneHeartbeat(); }));
    beginPulse(sequence(jolts));
}

void Landscape::stopSceneHeartbeat() {
    field->stopActionByTag(pulseTag);
    field->setScale(baseScale);
    pulsing = false;
}

void Landscape::showSceneShade() {
    constexpr int swirlTag = 1;
    if (!shade) {
        shade = ColorLayer::create({0, 0, 0, 255}, sceneSize);
        if (SkeletonNode* swirl = createSkeleton(shadeSkeleton)) {
            swirl->setAnimation(0, "bgLoop", true);
            shade->addChild(swirl, 0, swirlTag);
        }
        logic->addChild(shade, -100001);
    }
    if (Node* swirl = shade->getChildByTag(swirlTag))
        swirl->setPosition(shade->toLocal({windowSize().width / 2, windowSize().height / 2}));
    shade->setVisible(true);
}

void Landscape::hideSceneShade() {
    if (shade) shade->setVisible(false);
}
