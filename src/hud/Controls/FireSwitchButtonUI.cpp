#include "hud/Controls/FireSwitchButtonUI.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "world/avatar/GameAvatar.h"

namespace {

Avatar* steeredView() { return BattleField::running ? BattleField::running->views().avatarView() : nullptr; }

}  // namespace

void FireSwitchButtonUI::wire() {
    showFireIcon(weaponIcon);
    switchTurning->setVisible(false);

    const auto release = [this] { releaseFire(); };
    hearTouches(fireArea, [this] { pressFire(); }, release, release);
    const qd::GameAvatar* avatar = hud::avatar();
    if (avatar && avatar->getGameWeaponList().size() >= 2) {
        hearTouches(
            switchArea, [this] { switchSelected(); }, [this] { releaseSwitch(); },
            [this] {
                clickEnabled = true;
                switchUnselected();
            });
    } else {
        setSwitchBtnVisible(false);
    }

    atEnter([this] { updateWeapon(); });
    on(ev::WeaponChanged, [this] { updateWeapon(); });
    on(ev::WeaponPrepareEnd, [this] {
        clickEnabled = true;
        switchUnselected();
    });
    on(ev::onWeaponClickEnableEvent, [this](bool& enabled) {
        clickEnabled = enabled;
        if (!enabled) fireUnselected();
    });
    on(ev::ChangeFireButtonIcon, [this] { showFireIcon(boxIcon); });
    on(ev::showGunWeaponButtonIcon, [this] { showFireIcon(gunIcon); });
}

// A finger that has come down on the area keeps it, wherever it slides. One on the trigger may come too early: she
// shoots as soon as she can.
void FireSwitchButtonUI::hearTouches(Node* area, Fn<> began, Fn<> ended, Fn<> cancelled) {
    auto* listener = make<TouchListener>();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [this, area, began](Touch& touch) {
        if ((!clickEnabled && area != fireArea) || !area->isShown() || !hud::covers(*area, touch)) return false;
        began();
        return true;
    };
    listener->onTouchEnded = [ended](Touch&) { ended(); };
    listener->onTouchCancelled = [cancelled](Touch&) { cancelled(); };
    Input::get().add(listener, area);
}

void FireSwitchButtonUI::setSwitchBtnVisible(bool visible) {
    switchButton->setVisible(visible);
    switchPlate->setVisible(visible);
}

void FireSwitchButtonUI::pressFire() {
    raise(ev::SetAvatarUnderHandle);
    fireSelected();
    if (BattleField::running) BattleField::running->hands().onStartShot();
}

void FireSwitchButtonUI::releaseFire() {
    fireUnselected();
    if (BattleField::running) BattleField::running->hands().onCancelShot();
}

void FireSwitchButtonUI::releaseSwitch() {
    switchUnselected();
    const auto gunInHand = [] { return hud::avatar() ? hud::avatar()->getCurrentWeapon() : nullptr; };
    hud::inTurn(switchButton, [this, gunInHand, putAway = gunInHand()] {
        if (!steeredView() || !BattleField::running->hands().isEnableControl() || gunInHand() != putAway) return;
        clickEnabled = false;
        BattleField::running->hands().onChangeWeapon();
    });
}

void FireSwitchButtonUI::updateWeapon() {
    const qd::GameAvatar* avatar = hud::avatar();
    if (const qd::GameWeapon* weapon = avatar ? avatar->getCurrentWeapon() : nullptr) {
        if (const auto* family = qd::getTemplate<qd::WeaponTypeTemplate>(weapon->getTemplate()->weaponType)) {
            SpriteFactory::getInstance()->setTexture(weaponIcon, family->iconFireNormal);
        }
    }
    switchUnselected();
}

void FireSwitchButtonUI::showFireIcon(const Node* shown) {
    for (Node* icon : std::initializer_list<Node*>{weaponIcon, boxIcon, gunIcon}) icon->setVisible(icon == shown);
}

// --- The looks ---

void FireSwitchButtonUI::fireSelected() {
    pressed = true;
    Avatar* view = steeredView();
    if (!view) return;
    view->checkTurnable();
    if (!hud::avatar() || !hud::avatar()->getCurrentWeapon()) return;
    fireButton->stopAllActions();
    fireButton->runAction(
        repeatForever(sequence(moveTo(0.1f, {0, 2.5f}), moveTo(0.1f, {0, 0}), moveTo(0.1f, {0, -2.5f}),
                               moveTo(0.1f, {0, 0}), call([] { raise(ev::SetAvatarUnderHandle); }))));
}

void FireSwitchButtonUI::fireUnselected() {
    pressed = false;
    if (Avatar* view = steeredView()) view->checkTurnable();
    fireButton->stopAllActions();
    fireButton->setPosition(0, 0);
}

void FireSwitchButtonUI::switchSelected() {
    switchResting->setVisible(false);
    switchTurning->setVisible(true);
    switchTurning->runAction(
        repeatForever(sequence(rotateTo(0.6f, 180), call([this] { switchTurning->setRotation(0); }))));
}

void FireSwitchButtonUI::switchUnselected() {
    switchResting->setVisible(true);
    switchTurning->setVisible(false);
    switchTurning->stopAllActions();
}
