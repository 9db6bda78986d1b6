#include "Classes/Scene/Battle/Field/StageEffects.h"

#include "Classes/Object/View/ControlObjects.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"

class StageEffects::Shown : public ControlAnimationObject {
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
            setVisible(begun && BattleField::running->getVelocity() != Vec2());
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

void StageEffects::show(const qd::EffectShow& plan) {
    if (!plan.name.empty()) end(plan.on, plan.name);
    auto* shown = make<Shown>(SkeletonResourceManager::getInstance()->getSkeletonResource(plan.resId), plan);
    if (plan.on) {
        AnimationObject* fighter = field.getAnimationObjectById(plan.on);
        if (!fighter) return;
        shown->setPosition((plan.bone.empty() ? Vec2() : fighter->getBoneNodePosition(plan.bone)) + Vec2(plan.offset));
        fighter->addChild(shown, plan.under ? -1 : plan.order);
    } else {
        if (plan.inPerspective) BattleField::zoomNode(shown, plan.scale * field.getScaleInScene(plan.at.z, 0.1f));
        shown->setPosition(ConvertFromGameSpaceToWorldSpace(plan.at) + Vec2(plan.offset));
        Node* layer = plan.under ? field.underLogicLayer() : field.logicLayer();
        layer->addChild(shown, plan.order - static_cast<int>(plan.at.z));
    }
    if (!plan.name.empty()) named[{plan.on, plan.name}] = shown;
    if (plan.delay <= 0) return shown->begin();
    shown->runAction(sequence(delay(plan.delay), call([shown] { shown->begin(); })));
}

void StageEffects::end(qd::Id on, const std::string& name) {
    const auto found = named.extract({on, name});
    if (found && found.mapped()) found.mapped()->finish();
}
