#include "Classes/Object/View/FighterFeedback.h"

#include "Classes/Object/CutScene/cut_scene_actions.h"
#include "Classes/Object/Shot/combat_text.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/Landscape.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/listening.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"

namespace {

constexpr int healGlow = 106010;

// Who shoots on in vain for some seconds says what would help: the description of what protects her target.
void tellWhatHelps(qd::Id targetId) {
    constexpr int patience = 4;  // words "Unhurt!"
    const auto target = qd::findObject<qd::GeneralGameObject>(targetId);
    if (!target) return;
    for (const auto& effect : target->getGameEffectList()) {
        const std::string& words = effect->getTemplate()->description;
        const int vain = effect->getVariable("shotsInVain").getIntValue() + 1;
        effect->setVariable("shotsInVain", vain);
        if (vain == patience && !words.empty())
            runCutSceneAction(ValueMap{{"action", 19}, {"target", 1}, {"duration", 5}, {"words", words}});
    }
}

int hitSkeletonOf(int damageType) {
    const auto& config = *qd::ServerConfigTemplate::getInstance();
    switch (damageType) {
        case qd::DAMAGE_PHYSICAL:
            return config.physicalHitResId;
        case qd::DAMAGE_FIRE:
            return config.fireHitResId;
        case qd::DAMAGE_COLD:
            return config.coldHitResId;
        case qd::DAMAGE_LIGHTING:
            return config.lightingHitResId;
        case qd::DAMAGE_ACID:
            return config.acidHitResId;
    }
    return 0;
}

const char* resistPictureOf(int damageType) {
    switch (damageType) {
        case qd::DAMAGE_FIRE:
            return ResourceName::pictureFireResist;
        case qd::DAMAGE_COLD:
            return ResourceName::pictureColdResist;
        case qd::DAMAGE_LIGHTING:
            return ResourceName::pictureLightingResist;
        case qd::DAMAGE_ACID:
            return ResourceName::pictureAcidResist;
    }
    return ResourceName::picturePhysicalResist;
}

}  // namespace

void FighterFeedback::subscribe(Listeners& listeners, const char* onlyLogic) {
    listen(listeners, qd::ev::EventHpSupplyLogic, [this](qd::IdAmount& supply) {
        if (supply.id == fighterId) heal(supply.amount);
    });
    listen(listeners, qd::ev::DamageResist, [this](qd::BattleAttack& attack) {
        if (isTargetOf(attack)) resist(attack);
    });
    listen(listeners, qd::ev::DamageDodge, [this](qd::BattleAttack& attack) {
        if (isTargetOf(attack)) dodge();
    });
    listen(listeners, qd::ev::GameEffectActivated, [this, onlyLogic](qd::GameEffect& effect) {
        if (!onlyLogic || effect.getTemplate()->logicType == onlyLogic) buffStarted(effect);
    });
    for (const auto& end : {qd::ev::GameEffectCancelled, qd::ev::GameEffectFinished, qd::ev::GameEffectDispelled})
        listen(listeners, end, [this](qd::GameEffect& effect) { buffEnded(effect); });
}

qd::GamePosition FighterFeedback::above(float height) const {
    qd::GamePosition place = view.getGamePosition3D();
    place.y += height;
    return place;
}

void FighterFeedback::floatPicture(const std::string& name, float height) {
    ImageView* picture = view.getParent() ? SpriteFactory::getInstance()->createImageView(name) : nullptr;
    if (!picture) return;
    picture->setScale(2);
    scrollingCombatText(above(height), picture, view.getParent());
}

// --- Hits ---

bool FighterFeedback::isTargetOf(const qd::BattleAttack& attack) const {
    return attack.getTarget() && attack.getTarget()->getId() == fighterId;
}

void FighterFeedback::damageNumber(const qd::BattleAttack& attack, const CombatTextConfig& normal,
                                   const CombatTextConfig& critical) {
    if (!view.getParent()) return;
    scrollingCombatText(std::to_string(static_cast<int64_t>(attack.getDamage())),
                        above(attack.isCritical() ? 400 : 300), view.getParent(),
                        attack.isCritical() ? &critical : &normal);
}

bool FighterFeedback::flashRed(Action afterwards) {
    if (isFlashing && flash->getTarget()) return false;
    isFlashing = true;
    view.setColor({});  // one that was stopped halfway has left its colour
    view.setProgram(KLCreateGLProgram::getInstance()->getProgram("", "shader/wound.fsh"));
    const auto end = [this] {
        view.setProgram(nullptr);
        if (BattleField::running) BattleField::running->landscape().applySceneShader(&view);
        isFlashing = false;
    };
    flash = view.runAction(sequence(tintBy(0.05f, 0, -255, -255), tintBy(0.05f, 0, 255, 255), call(end), afterwards));
    return true;
}

Vec2 FighterFeedback::hitPoint(const qd::BattleAttack& attack) {
    return view.getBoneNodePosition(attack.getOrientation() == view.getOrientation() ? "attachBack" : "attachFront");
}

void FighterFeedback::thrownObjectHit(const qd::BattleAttack& attack, Vec2 at) {
    if (const auto* thrown = qd::getTemplate<qd::SpellThrowObjectTemplate>(attack.getSpellThrowObjectTemplateId()))
        playOnce(&view, thrown->hitResourceId, thrown->hit, at);
}

void FighterFeedback::hitEffect(const qd::BattleAttack& attack) {
    if (!attack.isPlayEffect()) return;
    const int skeleton = attack.getHitResId() ? attack.getHitResId() : hitSkeletonOf(attack.getDamageType());
    const std::string own = attack.getHitActionName();
    playOnce(&view, skeleton, own.empty() ? qd::ServerConfigTemplate::getInstance()->hitAction : own, hitPoint(attack));
}

void FighterFeedback::resist(const qd::BattleAttack& attack) {
    floatPicture(resistPictureOf(attack.getDamageType()), 200);
}

void FighterFeedback::dodge() { floatPicture(ResourceName::pictureDamageDodge, 200); }

void FighterFeedback::unhurt() {
    constexpr int64_t apart = 700;
    if (qd::GetBattleTime() < nextUnhurt) return;
    nextUnhurt = qd::GetBattleTime() + apart;
    floatPicture(ResourceName::picturePhysicalResist, 300);
    tellWhatHelps(fighterId);
}

// --- Health and effects ---

void FighterFeedback::heal(float amount) {
    if (amount <= 0 || !view.getParent()) return;
    scrollingCombatText(std::to_string(static_cast<int64_t>(amount)), above(400), view.getParent(),
                        &CombatTextConfig::heal);
    addAniEffect(healGlow, "effectLoop");
}

void FighterFeedback::hpChanged(const qd::HpChanged& change) {
    const auto& config = *qd::ServerConfigTemplate::getInstance();
    if (change.hpChanged > 0 && change.showEffect) playOnce(&view, config.hpIncreasedResId, config.hpIncreasedAction);
}

Node* FighterFeedback::initEffectNode() {
    if (!effectNode) {
        effectNode = make<Node>();
        view.addChild(effectNode);
    }
    return effectNode;
}

void FighterFeedback::addAniEffect(int skeletonId, const std::string& animation) {
    playOnce(initEffectNode(), skeletonId, animation);
}

void FighterFeedback::clearAniEffects() {
    if (effectNode) effectNode->removeAllChildren();
    buffAnimations.clear();
}

void FighterFeedback::buffStarted(qd::GameEffect& effect) {
    if (!effect.getHolder() || effect.getHolder()->getId() != fighterId) return;
    const qd::EffectTemplate& record = *effect.getTemplate();
    if (!record.scrollingCombatText.empty()) floatPicture(record.scrollingCombatText, 300);
    SkeletonNode* glow = record.resourceId ? createSkeleton(record.resourceId) : nullptr;
    if (!glow) return;
    clearAniEffects();
    const bool hasStart = !record.animationStart.empty() && glow->setAnimation(0, record.animationStart, false);
    const bool hasLoop = !record.animationLoop.empty() && glow->addAnimation(0, record.animationLoop, true);
    if (!hasStart && !hasLoop) return;
    if (record.showHead) glow->setPosition(view.getBoneNodePosition("attachHead"));
    initEffectNode()->addChild(glow);
    buffAnimations[effect.getId()] = glow;
}

void FighterFeedback::buffEnded(qd::GameEffect& effect) {
    const auto entry = buffAnimations.extract(effect.getId());
    SkeletonNode* glow = entry ? entry.mapped().get() : nullptr;
    if (!glow) return;
    const std::string& ending = effect.getTemplate()->animationEnd;
    if (!ending.empty()) glow->setAnimation(0, ending, false);
    glow->onComplete = [glow](int, int) { glow->removeFromParent(); };
    if (!glow->getState()->getCurrent(0)) glow->removeFromParent();  // its start is long over
}

// --- Place ---

void FighterFeedback::place(const qd::GamePosition& place) {
    view.setPosition(ConvertFromGameSpaceToWorldSpace(place));
    if (BattleField::running)
        Landscape::zoomNode(&view, BattleField::running->landscape().getScaleInScene(place.z, 0.1f));
    view.setLocalZOrder(static_cast<int>(-place.z));
    updateShadowPosition(place.y);
}

// To where the fighter is, not by the height of its flight: what moves it meanwhile has set its view down already.
Action FighterFeedback::comeDown(float seconds) {
    view.stopActionByTag(liftTag);
    return sequence(backIn(moveTo(seconds, ConvertFromGameSpaceToWorldSpace(view.getGamePosition3D()))),
                    call([this] { place(view.getGamePosition3D()); }));
}

void FighterFeedback::setShadow(Node* node) {
    if (shadow) shadow->removeFromParent();
    shadow = node;
    if (node && !node->getParent()) view.addChild(node, -1);
}

void FighterFeedback::updateShadowPosition(float height) {
    if (shadow && view.getScaleY() != 0) shadow->setPosition(0, -height / view.getScaleY());
}
