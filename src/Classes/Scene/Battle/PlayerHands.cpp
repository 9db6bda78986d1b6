#include "Classes/Scene/Battle/PlayerHands.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/KeyRing.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace {

bool isArrow(int key) { return key >= keyLeft && key <= keyDown; }

Vec2 keyboardVelocity() {
    const auto axis = [](int plus, int minus) {
        return static_cast<float>(Input::get().isKeyDown(plus) - Input::get().isKeyDown(minus));
    };
    return {axis(keyRight, keyLeft), axis(keyUp, keyDown)};
}

void playOrCast(qd::GameSpell& spell, Avatar& view, qd::GameAvatar& fighter) {
    spell.getTemplate()->castAnimation.empty() ? spell.castTo(&fighter) : view.playSpell(&spell, 1);
}

}  // namespace

Avatar* PlayerHands::avatar() const { return battle.views().avatarView(); }

// --- Who may steer ---

bool PlayerHands::takesInput() const {
    return battle.isFighting() && controlEnabled && moveEnabled && !battle.standstill().isEverythingHeld();
}

void PlayerHands::enableControl(bool on) {
    if (!on) onCancelShot();  // its release would not be heard
    if (!on && controlEnabled && battle.isFighting()) setTargetVelocity({});
    controlEnabled = on;
    raise(ev::BattleFieldControlable, controlEnabled);
    followKeys();
}

void PlayerHands::enableMove(bool on) {
    moveEnabled = on;
    if (!on && avatar()) avatar()->setVelocity({});
    followKeys();
}

Vec2 PlayerHands::getVelocity() const {
    if (!controlEnabled || !moveEnabled) return {};
    if (battle.getUILayer()->isJoystickActive()) return battle.getUILayer()->getJoystickVelocity();
    return battle.getStageinfo().autoRun ? Vec2(1, 0) : keyboardVelocity();
}

void PlayerHands::setTargetVelocity(Vec2 velocity) {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (!instance || !avatar()) return;
    if (instance->getInstanceLogicType() == qd::RUN_GUN) {
        aimVelocity = velocity;
    } else if (avatar()->isMoveable()) {
        avatar()->setVelocity(velocity);
    }
}

void PlayerHands::onUpdateVelocity(Vec2 velocity) {
    qd::GameAvatar* fighter = battle.getGameAvatar();
    const qd::GameInstance* instance = battle.getGameInstance();
    if (!battle.isFighting() || !fighter) return;
    fighter->setUnderPlayerHandle(true);
    if (!controlEnabled || !moveEnabled || !instance) return;
    if (velocity == Vec2()) velocity = keyboardVelocity();
    setTargetVelocity(velocity);
    if (instance->getInstanceLogicType() == qd::RUN_GUN || !avatar()->isMoveable()) return;
    for (const auto& partner : battle.views().partnersInBattle()) partner->setVelocity(velocity);
}

// --- Keys ---

// On a node of its own: a paused scene hears nothing, and a key may come up meanwhile.
bool PlayerHands::listenToKeys() {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = [this](int key) { onKeyPressed(key); };
    keys->onKeyReleased = [this](int key) { onKeyReleased(key); };
    Node* ear = make<Node>();
    battle.sceneNode()->addChild(ear);
    Input::get().add(keys, ear);
    ear->schedule("steering", [this](float) {  // as long as she is led, she doesn't go her own ways
        qd::GameAvatar* fighter = battle.getGameAvatar();
        if (fighter && takesInput() && getVelocity() != Vec2()) fighter->setUnderPlayerHandle(true);
    });
    const auto pause = [this] {
        if (battle.isFighting() && controlEnabled) raise(ev::keyBackEvent);
    };
    KeyRing::serve(battle.sceneNode(), pause, [this] { return takesInput(); });
    fireKeyHeld = Input::get().isKeyDown(keyFire);
    return true;
}

void PlayerHands::onKeyPressed(int key) {
    if (key == keyFire) {
        fireKeyHeld = true;
        if (avatar()) avatar()->checkTurnable();
    }
    qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!takesInput() || !fighter) return;
    if (key == keyQuit) return Director::get().end();
    if (key == '\r' && battle.ending().isDropBoxWaiting()) return battle.ending().openDropBox();
    if (key == keyFire || isArrow(key)) fighter->setUnderPlayerHandle(true);
    if (key == keyFire) onStartShot();
    if (key != keyBack) setTargetVelocity(getVelocity());
}

void PlayerHands::onKeyReleased(int key) {
    if (key == keyFire) {
        fireKeyHeld = false;
        if (avatar()) avatar()->checkTurnable();
        onCancelShot();
    }
    steer();
}

void PlayerHands::steer() {
    if (takesInput()) setTargetVelocity(getVelocity());
}

// Control has returned: what is held down counts from now on, and what came up meanwhile doesn't.
void PlayerHands::followKeys() {
    qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!takesInput() || !fighter) return;
    const bool isFireHeld = Avatar::isFireHeld();
    if (getVelocity() != Vec2() || isFireHeld) fighter->setUnderPlayerHandle(true);
    if (fighter->isUnderPlayerHandle()) setTargetVelocity(getVelocity());
    if (isFireHeld) fireOn();
}

// --- Weapons ---

void PlayerHands::onStartShot() {
    if (!battle.isFighting() || !controlEnabled || conversationShown) return;
    if (!avatar() || !avatar()->isShootable()) return;
    if (battle.ending().isDropBoxWaiting()) return battle.ending().openDropBox();
    if (qd::GameInstance* instance = battle.getGameInstance()) instance->onStartShot();
}

// Still held from before: that opens no chest.
void PlayerHands::fireOn() {
    if (!battle.ending().isDropBoxWaiting()) onStartShot();
}

void PlayerHands::onCancelShot() {
    if (!battle.isFighting() || !controlEnabled) return;
    const qd::GameAvatar* fighter = battle.getGameAvatar();
    const qd::GameWeapon* weapon = fighter ? fighter->getCurrentWeapon() : nullptr;
    if (weapon && weapon->autoShoot) return;
    if (qd::GameInstance* instance = battle.getGameInstance()) instance->onCancelShot();
}

void PlayerHands::onChangeWeapon() {
    qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!avatar() || !fighter) return;
    avatar()->switchGun();
    fighter->setUnderPlayerHandle(true);
}

// --- Skills ---

void PlayerHands::onCastSkill() {
    if (avatar()) avatar()->castSpell();
}

void PlayerHands::onAvatarSkill(qd::GameSpell* spell) {
    qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!controlEnabled || !battle.isFighting() || !fighter || !fighter->canBeUseActiveSkill()) return;
    for (const int button : {3, 4}) battle.getUILayer()->getSkillButton(button)->setCanCast(false);
    if (!spell || !spell->consumePower()) return;
    if (!spell->getTemplate()->castAnimation.empty()) battle.standstill().handlerAvaterPauseStatus(true);
    playOrCast(*spell, *avatar(), *fighter);
    fighter->setUnderPlayerHandle(true);
    fighter->setIsPlayingSpell(true);
    raise(ev::OnAvatarSkill, spell);
}

void PlayerHands::onAvatarTemporarySkill() {
    qd::GameAvatar* fighter = battle.getGameAvatar();
    qd::GameSpell* spell = fighter && battle.isFighting() ? fighter->getTemporarySpell() : nullptr;
    if (!spell) return;
    playOrCast(*spell, *avatar(), *fighter);
    raise(ev::onStartAvatarTemporarySkillCD, static_cast<int>(spell->getCoolDownTime()));
}

bool PlayerHands::onPartenerSkill(int which) {
    Partner* view = partnerSkillPlays || !controlEnabled ? nullptr : battle.views().getActivePartner(which);
    qd::GamePartner* partner = view ? view->getGamePartner() : nullptr;
    if (!partner || !partner->activeSpell || !partner->canBeUseActiveSkill()) return false;
    battle.standstill().handlerPartnerPauseStatus(true, view);  // it may begin in another's spotlight
    partner->playActiveSpell();
    raise(ev::onPartenerSkill, partner->activeSpell.get());
    return true;
}

void PlayerHands::setPartnerSkillAnger(qd::Id partnerId, int anger) {
    const Partner* view = battle.views().getPartner(partnerId);
    for (const int which : {1, 0})
        if (view && view == battle.views().getActivePartner(which))
            return raise(ev::setPartnerSkillAnger, {which + 1, anger});
}
