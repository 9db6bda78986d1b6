#pragma once

#include "engine/engine.h"
#include "world/types.h"

class Avatar;
class BattleField;
namespace qd {
class GameSpell;
}

// What the player does in a battle, by keys, stick and buttons, and whether he may.
class PlayerHands {
 public:
    explicit PlayerHands(BattleField& battle) : battle(battle) {}
    bool listenToKeys();

    // --- Who may steer ---
    bool isEnableControl() const { return controlEnabled; }
    bool takesInput() const;
    void enableControl(bool);
    void enableMove(bool);
    void followKeys();  // control has returned

    // --- Walking and aiming ---
    engine::Vec2 getVelocity() const;  // of stick or keys
    engine::Vec2 getAimVelocity() const { return aimVelocity; }
    void setTargetVelocity(engine::Vec2);
    void steer();  // as stick or keys are held
    void onUpdateVelocity(engine::Vec2);

    // --- Weapons and skills ---
    bool isFireKeyHeld() const { return fireKeyHeld; }
    void onStartShot();
    void fireOn();
    void onCancelShot();
    void onChangeWeapon();
    void onAvatarSkill(qd::GameSpell*);
    void onAvatarTemporarySkill();
    bool onPartenerSkill(int which);  // 0 or 1 of the current group; true: it started
    void setPartnerSkillAnger(qd::Id partnerId, int anger);

    bool conversationShown = false;

    // --- Kept for other callers ---
    void onCastSkill();
    bool getPartenerSkillState() const { return partnerSkillPlays; }
    void setPartenerSkillState(bool on) { partnerSkillPlays = on; }

 private:
    void onKeyPressed(int key);
    void onKeyReleased(int key);
    Avatar* avatar() const;

    BattleField& battle;
    bool controlEnabled = false;
    bool moveEnabled = true;
    bool fireKeyHeld = false;
    bool partnerSkillPlays = false;
    engine::Vec2 aimVelocity;
};
