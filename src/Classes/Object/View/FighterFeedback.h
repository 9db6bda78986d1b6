#pragma once

#include <map>

#include "Classes/Object/View/AnimationObject.h"
#include "world/events.h"

struct CombatTextConfig;

// What every fighter shows of the things that happen to it: numbers and words that float up, the red flash, sparks,
// the glow of its buffs, and its shadow. A member of each fighter's view.
class FighterFeedback {
 public:
    FighterFeedback(AnimationObject& view, qd::Id fighterId) : view(view), fighterId(fighterId) {}

    // Hears what every fighter shows alike: healing, its buffs, and hits that it resists or dodges.
    void subscribe(Listeners&, const char* onlyLogic = nullptr);  // of effects, shows those of that logic

    // --- Hits ---
    bool isTargetOf(const qd::BattleAttack&) const;
    void damageNumber(const qd::BattleAttack&, const CombatTextConfig& normal, const CombatTextConfig& critical);
    // False while the last one runs. `afterwards` follows it.
    bool flashRed(Action afterwards = {});
    Vec2 hitPoint(const qd::BattleAttack&);  // on its front, or its back when hit from behind
    void thrownObjectHit(const qd::BattleAttack&, Vec2 at);
    void hitEffect(const qd::BattleAttack&);  // the attack's own, else that of its element
    void resist(const qd::BattleAttack&);
    void dodge();
    void unhurt();  // by a hit that can do nothing; the word comes once for several

    // --- Health and effects ---
    void heal(float amount);
    void hpChanged(const qd::HpChanged&);  // a gain may glow
    Node* initEffectNode();
    void addAniEffect(int skeletonId, const std::string& animation);  // once
    void clearAniEffects();
    void buffStarted(qd::GameEffect&);  // only the newest is shown
    void buffEnded(qd::GameEffect&);

    // --- Place ---
    void place(const qd::GamePosition&);  // on the screen, in size and order by its depth
    static constexpr int liftTag = 1002;  // of an action that only lifts, and may be cut short
    Action comeDown(float seconds);       // from a flight that only the view has made
    void setShadow(Node*);                // in place of the last
    Node* getShadow() const { return shadow; }
    void updateShadowPosition(float height);

 private:
    qd::GamePosition above(float height) const;
    void floatPicture(const std::string& picture, float height);

    AnimationObject& view;
    const qd::Id fighterId;
    bool isFlashing = false;
    int64_t nextUnhurt = 0;  // in battle time
    Action flash;
    Weak<Node> effectNode;
    Weak<Node> shadow;
    std::map<qd::Id, Weak<SkeletonNode>> buffAnimations;
};
