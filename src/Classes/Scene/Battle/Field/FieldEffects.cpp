#include "Classes/Scene/Battle/Field/FieldEffects.h"

#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/View/control_objects.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "hud/BattleUILayer.h"
#include "world/instance/scene_messages.h"

class FieldEffects::Shown : public ControlAnimationObject {
 public:
    Shown(SkeletonData* data, const qd::EffectShow& plan) : ControlAnimationObject(data), plan(plan) {
        setName(plan.name);
        timeScale = plan.timeScale;
        setScale(plan.mirrored ? -plan.scale : plan.scale, plan.scale);
        setVisible(false);
    }

    void begin() {
        begun = true;
        setVisible(true);
        if (hasAnimation(plan.start)) {
            setAnimation(0, plan.start, false);
        } else if (!loop()) {
            runAction(call([this] { onAnimationComplete(0, 1); }));
        }
    }

    void finish() {
        ending = true;
        begun&& hasAnimation(plan.end) ? void(setAnimation(0, plan.end, false)) : removeFromParent();
    }

    void update(float dt) override {
        if (plan.whileSteering && BattleField::running)
            setVisible(begun && BattleField::running->hands().getVelocity() != Vec2());
        ControlAnimationObject::update(dt);
    }

    void onAnimationEvent(int track, const SkeletonEvent& cue) override {
        ControlAnimationObject::onAnimationEvent(track, cue);
        if (cue.name != "onPlaySound") cueRule();
    }

    void onAnimationComplete(int, int) override {
        const Ref<Shown> keep(this);
        if (ending) return removeFromParent();
        if (!cued) cueRule();  // the drawing has no cue of its own
        if (plan.onComplete) plan.onComplete();
        if (!looping && !ending && !loop()) removeFromParent();
    }

 private:
    bool loop() { return looping = hasAnimation(plan.loop) && setAnimation(0, plan.loop, true); }

    void cueRule() {
        cued = true;
        if (plan.onEvent) plan.onEvent();
    }

    const qd::EffectShow plan;
    bool begun = false;
    bool cued = false;
    bool looping = false;
    bool ending = false;
};

void FieldEffects::show(const qd::EffectShow& plan) {
    if (!plan.name.empty()) end(plan.on, plan.name);
    auto* shown = make<Shown>(SkeletonResourceManager::getInstance()->getSkeletonResource(plan.resId), plan);
    if (plan.on) {
        AnimationObject* fighter = field.views().getAnimationObjectById(plan.on);
        if (!fighter) return;
        shown->setPosition((plan.bone.empty() ? Vec2() : fighter->getBoneNodePosition(plan.bone)) + Vec2(plan.offset));
        fighter->addChild(shown, plan.under ? -1 : plan.order);
    } else {
        if (plan.inPerspective)
            Landscape::zoomNode(shown, plan.scale * field.landscape().getScaleInScene(plan.at.z, 0.1f));
        shown->setPosition(ConvertFromGameSpaceToWorldSpace(plan.at) + Vec2(plan.offset));
        Node* layer = plan.under ? field.landscape().underLogicLayer() : field.landscape().logicLayer();
        layer->addChild(shown, plan.order - static_cast<int>(plan.at.z));
    }
    if (!plan.name.empty()) named[{plan.on, plan.name}] = shown;
    if (plan.delay <= 0) return shown->begin();
    shown->runAction(sequence(delay(plan.delay), call([shown] { shown->begin(); })));
}

void FieldEffects::end(qd::Id on, const std::string& name) {
    const auto found = named.extract({on, name});
    if (found && found.mapped()) found.mapped()->finish();
}

// --- What a section sends down ---

SkeletonNode* FieldEffects::warningNodeOf(const SectionAttackMsg& attack) {
    const Node* layer =
        attack.hasWarning ? field.landscape().battleField()->getChildByTag(attack.warningLayerTag) : nullptr;
    return layer ? dynamic_cast<SkeletonNode*>(layer->getChildByTag(attack.warningTag)) : nullptr;
}

void FieldEffects::onSectionAttack(const SectionAttackMsg& attack) {
    if (SkeletonNode* warning = warningNodeOf(attack)) warning->setAnimation(0, attack.warningAnimation, false);
    if (SkeletonResourceManager::getInstance()->getSkeletonResource(attack.skeletonId))
        delayDo(field.sceneNode(), [this, attack] { runSectionAttack(attack); }, attack.delay);
}

void FieldEffects::runSectionAttack(const SectionAttackMsg& attack) {
    if (SkeletonNode* warning = warningNodeOf(attack)) warning->setAnimation(0, "walk", true);
    const SceneConfig& ground = *field.landscape().getSceneConfig();
    const Vec2 hero = field.views().avatarView()->getPosition();
    for (int i = 0; i < attack.count; ++i) {
        Vec2 at = attack.allAtAvatar ? hero : Vec2();
        if (const auto point = attack.points.find(i); !attack.allAtAvatar && point != attack.points.end()) {
            at = point->second + (attack.pointsRelative ? hero : Vec2());
            at.y = std::max(ground.groundDownY, std::min(at.y, ground.groundUpY));
        }
        SkeletonNode* effect = createSkeleton(attack.skeletonId);
        effect->setPosition(at);
        effect->setAnimation(0, attack.animation, attack.loops);
        effect->onEvent = [this, attack, at](int, const SkeletonEvent& cue) {
            const Vec2 centre = ConvertFromWorldSpaceToGameSpace(at);
            if (cue.name == "onHeal")
                field.views().onRangeHealAvatar({centre.x, 0, centre.y}, attack.radius, attack.heal);
        };
        effect->onComplete = [effect, attack](int, int loops) {
            if (loops >= attack.loopsBeforeRemoval || !attack.loops) effect->removeFromParent();
        };
        field.landscape().underLogicLayer()->addChild(effect, 100);
    }
}

// --- What is shown by itself ---

void FieldEffects::onCreateSpine(const qd::CreateSpineMsg& request) {
    Node* layer = field.landscape().battleField()->getChildByTag(request.layerTag);
    SkeletonNode* walker = layer ? createSkeleton(request.resourceId) : nullptr;
    if (!walker) return;
    walker->setPosition(request.left, request.y);
    walker->setAnimation(0, request.animation, true);
    walker->setScale(-request.scale, request.scale);
    layer->addChild(walker, static_cast<int>(request.zIndex), request.spineTag);
    const auto walkTo = [&](float x) {
        const auto turn = [walker] { walker->setScaleX(-walker->getScaleX()); };
        return sequence(moveTo(request.duration, {x, request.y}), call(turn));
    };
    if (request.duration > 0) walker->runAction(repeatForever(sequence(walkTo(request.right), walkTo(request.left))));
}

void FieldEffects::onShowSpineInWindow(const qd::ShowSpineInWindowMsg& request) {
    SkeletonNode* shown = createSkeleton(request.resourceId);
    if (!shown) return;
    const Size window = Director::get().getWindowSize();
    BattleUILayer* hud = field.getUILayer();
    shown->setAnimation(0, request.animation, request.repeat);
    shown->setName("spineInWindow");
    shown->setScale(0.5f);
    shown->setPosition(hud->toLocal({window.width * request.x, window.height * request.y}));
    hud->addChild(shown, 0, request.tag);
}
