#pragma once

#include "Classes/Object/View/AnimationObject.h"
#include "Classes/Object/View/FighterFeedback.h"
#include "Classes/Object/View/MuzzleEffects.h"
#include "world/partner/GamePartner.h"

// A partner on the screen. It follows its game partner's events by id and plays what suits its state; its blows and
// skills happen at the cues of its animations (Handler/Partner).
class Partner : public AnimationObject {
 public:
    static Partner* create(qd::Id);  // null without the game partner or its skeleton
    Partner(qd::Id, SkeletonData*);
    void initGameObject(const std::string& animationFile);
    void initAnimationHandlers() override;
    void subscribeEvents();
    void unsubscribeEvents();  // the battle is left

    // --- Its game partner. Once that is gone, questions answer null or 0 and orders do nothing ---
    qd::Id getPartnerId() const { return partnerId; }
    qd::GamePartner* getGamePartner() const;
    qd::GameSpell* getCurrentSpell() const;
    qd::PartnerState getPartnerState() const;
    bool isActive() const;
    void setPartnerState(qd::PartnerState);
    void stand();
    void walk() { setPartnerState(qd::PARTNERSTATE_WALK); }
    void stun();
    void setVelocity(Vec2);
    void commitAttack();  // the current spell acts on the current target, if that is still in reach

    // --- The change of groups ---
    void changeForAttack();  // it steps in beside the hero, unless it is out for good
    void changeForAssist();

    // --- Place ---
    qd::GameOrientation getOriginalOrientation() const override;
    void setOriginalOrientation(qd::GameOrientation) override;
    qd::GameOrientation getOrientation() const override;
    void setOrientation(qd::GameOrientation) override { faceAsOriented(); }  // the game partner's, whatever is asked
    qd::GamePosition getGamePosition3D() const override;
    void setGamePosition3D(const qd::GamePosition&) override;
    void setGamePosition(const qd::GamePosition&);
    qd::GamePosition getGameBoxWorldPosition() override { return boxWorldPositionOn(*this); }
    float getSpeedRatio() const { return speedRatio; }
    void setSpeedRatio(float ratio) { speedRatio = ratio; }

    // --- Looks ---
    void pauseAll() { pause(); }
    void resumeAll() { resume(); }
    void setShadow(Node* shadow) { feedback.setShadow(shadow); }
    Node* getShadow() const { return feedback.getShadow(); }
    void updateShadowPosition() { feedback.updateShadowPosition(getGamePosition3D().y); }
    void addAniEffect(int skeletonId, const std::string& animation) { feedback.addAniEffect(skeletonId, animation); }
    void clearAniEffects() { feedback.clearAniEffects(); }
    void showBulletEffect(const qd::SpellThrowObjectTemplate& thrown) { muzzle.showBulletEffect(thrown); }

    Listeners aimedShot;  // wait for its next hit

 private:
    void onEnterState(qd::GamePartner&);
    qd::GameSpell* ownSpell(qd::Id) const;
    void onCastingSpell(qd::GameSpell&);
    void standIfIdle();
    void onAttackDamageCommited(qd::BattleAttack&);
    void onRoseVine(const qd::Vine&);
    void subscribeFlights();
    void playWholeBody(const std::string& group);

    const qd::Id partnerId;
    FighterFeedback feedback;
    MuzzleEffects muzzle{*this};
    Listeners eventListeners;
    float speedRatio = 1;
};
