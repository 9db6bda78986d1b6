// From keys, stick and buttons to the fighters.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/View/Box.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int gunStageType = 1;  // the stick moves the sights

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

// --- Who may steer ---

bool BattleFieldScene::takesInput() const {
    return state == SceneState::fighting && controlEnabled && moveEnabled && pauseLevel < everythingPaused;
}

void BattleFieldScene::enableControl(bool on) {
    if (!on) onCancelShot();  // its release would not be heard
    if (!on && controlEnabled && state == SceneState::fighting) setTargetVelocity({});
    controlEnabled = on;
    raise(ev::BattleFieldControlable, controlEnabled);
    followKeys();
}

void BattleFieldScene::enableMove(bool on) {
    moveEnabled = on;
    if (!on && avatar) avatar->setVelocity({});
    followKeys();
}

Vec2 BattleFieldScene::getVelocity() const {
    if (!controlEnabled || !moveEnabled) return {};
    if (hud->isJoystickActive()) return hud->getJoystickVelocity();
    return start.stage->autoRun ? Vec2(1, 0) : keyboardVelocity();
}

void BattleFieldScene::setTargetVelocity(Vec2 velocity) {
    const qd::GameInstance* instance = getGameInstance();
    if (!instance || !avatar) return;
    if (instance->getInstanceLogicType() == gunStageType) {
        aimVelocity = velocity;
    } else if (avatar->isMoveable()) {
        avatar->setVelocity(velocity);
    }
}

void BattleFieldScene::onUpdateVelocity(Vec2 velocity) {
    qd::GameAvatar* fighter = getGameAvatar();
    const qd::GameInstance* instance = getGameInstance();
    if (state != SceneState::fighting || !fighter) return;
    fighter->setUnderPlayerHandle(true);
    if (!controlEnabled || !moveEnabled || !instance) return;
    if (velocity == Vec2()) velocity = keyboardVelocity();
    setTargetVelocity(velocity);
    if (instance->getInstanceLogicType() == gunStageType || !avatar->isMoveable()) return;
    for (const auto& partner : partnersInBattle()) partner->setVelocity(velocity);
}

// --- Keys ---

// On a node of its own: a paused scene hears nothing, and a key may come up meanwhile.
bool BattleFieldScene::listenToKeys() {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = [this](int key) { onKeyPressed(key); };
    keys->onKeyReleased = [this](int key) { onKeyReleased(key); };
    Node* ear = make<Node>();
    addChild(ear);
    Input::get().add(keys, ear);
    fireKeyHeld = Input::get().isKeyDown(keyFire);
    return true;
}

void BattleFieldScene::onKeyPressed(int key) {
    if (key == keyFire) {
        fireKeyHeld = true;
        if (conversationShown && runningCutScene) runningCutScene->autoHideConversation();
        if (avatar) avatar->checkTurnable();
    }
    qd::GameAvatar* fighter = getGameAvatar();
    if (!takesInput() || !fighter) return;
    if (key == keyQuit) return Director::get().end();
    if (key == keyFire || isArrow(key)) fighter->setUnderPlayerHandle(true);
    if (key == keyFire) onStartShot();
    if (key != keyBack) setTargetVelocity(getVelocity());
}

void BattleFieldScene::onKeyReleased(int key) {
    if (key == keyFire) {
        fireKeyHeld = false;
        if (avatar) avatar->checkTurnable();
        onCancelShot();
    }
    if (key == keyBack && state == SceneState::fighting && controlEnabled) return raise(ev::keyBackEvent);
    if (takesInput()) setTargetVelocity(getVelocity());
}

// Control has returned: what is held down counts from now on, and what came up meanwhile doesn't.
void BattleFieldScene::followKeys() {
    qd::GameAvatar* fighter = getGameAvatar();
    if (!takesInput() || !fighter) return;
    if (getVelocity() != Vec2() || fireKeyHeld) fighter->setUnderPlayerHandle(true);
    if (fighter->isUnderPlayerHandle()) setTargetVelocity(getVelocity());
    if (fireKeyHeld) onStartShot();
}

// --- Weapons ---

void BattleFieldScene::onStartShot() {
    if (state != SceneState::fighting || !controlEnabled || conversationShown) return;
    if (!avatar || !avatar->isShootable()) return;
    if (isDropBoxWaiting()) return dropBox->open();
    if (qd::GameInstance* instance = getGameInstance()) instance->onStartShot();
}

void BattleFieldScene::onCancelShot() {
    if (state != SceneState::fighting || !controlEnabled) return;
    const qd::GameAvatar* fighter = getGameAvatar();
    const qd::GameWeapon* weapon = fighter ? fighter->getCurrentWeapon() : nullptr;
    if (weapon && weapon->autoShoot) return;
    if (qd::GameInstance* instance = getGameInstance()) instance->onCancelShot();
}

void BattleFieldScene::onChangeWeapon() {
    qd::GameAvatar* fighter = getGameAvatar();
    if (!avatar || !fighter) return;
    avatar->switchGun();
    fighter->setUnderPlayerHandle(true);
}

// --- Skills ---

void BattleFieldScene::onCastSkill() {
    if (avatar) avatar->castSpell();
}

void BattleFieldScene::onAvatarSkill(qd::GameSpell* spell) {
    qd::GameAvatar* fighter = getGameAvatar();
    if (!controlEnabled || state != SceneState::fighting || !fighter || !fighter->canBeUseActiveSkill()) return;
    for (const int button : {3, 4}) hud->getSkillButton(button)->setCanCast(false);
    if (!spell || !spell->consumePower()) return;
    if (!spell->getTemplate()->castAnimation.empty()) handlerAvaterPauseStatus(true);
    playOrCast(*spell, *avatar, *fighter);
    fighter->setUnderPlayerHandle(true);
    fighter->setIsPlayingSpell(true);
    raise(ev::OnAvatarSkill, spell);
}

void BattleFieldScene::onAvatarTemporarySkill() {
    qd::GameAvatar* fighter = getGameAvatar();
    qd::GameSpell* spell = fighter && state == SceneState::fighting ? fighter->getTemporarySpell() : nullptr;
    if (!spell) return;
    playOrCast(*spell, *avatar, *fighter);
    raise(ev::onStartAvatarTemporarySkillCD, static_cast<int>(spell->getCoolDownTime()));
}

bool BattleFieldScene::onPartenerSkill(int which) {
    Partner* view = partnerSkillPlays || !controlEnabled ? nullptr : getActivePartner(which);
    qd::GamePartner* partner = view ? view->getGamePartner() : nullptr;
    if (!partner || !partner->activeSpell || !partner->canBeUseActiveSkill()) return false;
    handlerPartnerPauseStatus(true, view);  // it may begin in another's spotlight
    partner->playActiveSpell();
    raise(ev::onPartenerSkill, partner->activeSpell.get());
    return true;
}

void BattleFieldScene::setPartnerSkillAnger(qd::Id partnerId, int anger) {
    const Partner* view = getPartner(partnerId);
    for (const int which : {1, 0})
        if (view && view == getActivePartner(which)) return raise(ev::setPartnerSkillAnger, {which + 1, anger});
}
