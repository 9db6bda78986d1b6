#include "hud/Gun/AimSightUI.h"

#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "world/instance/GameInstance.h"

void AimSightUI::wire() {
    config = hud::instance() ? hud::instance()->gunConfig : nullptr;
    gaugePlace->setVisible(false);
    gauge =
        hud::addSweep(gaugePlace->getParent(), SpriteFactory::getInstance()->createSprite("ui/fight/JiaZaiTiao-ge.png"),
                      gaugePlace->getPosition());
    gauge->setReversed(true);
    hotTip->setOpacity(0);
    tooHotTip->setOpacity(0);
    showAimImage(false);
    atEnter([this] { scheduleUpdate(); });
    pauseWithBattle();

    on(ev::AddOverloadProgressEvent, [this] {
        if (firing && config) changeTemperature(config->weaponAttackAddNum);
    });
    on(ev::MachineGunAttackEvent, [this](bool* byItself) {
        if ((byItself && *byItself) || !canAttack) return;
        firing = true;
        waitingToCool = false;
    });
    on(ev::MachineGunStopAttackEvent, [this] {
        firing = false;
        waitingToCool = true;
    });
    on(ev::ResetGunCoolingTimeEvent, [this] { resetHeat(); });
    on(ev::gunKillCanNoUseEvent, [this](int& index) { showSpellMarker(index, false); });
    on(ev::gunKillCanUseEvent, [this](int& index) { showSpellMarker(index, true); });
}

void AimSightUI::initData() {
    const Size window = Director::get().getWindowSize();
    setPosition(getParent()->toLocal({window.width / 2, window.height / 2}));
    addPosition(getPosition());
    for (Node* marker : spellMarkers) marker->setVisible(true);
    setPercentage(0);
}

void AimSightUI::addPosition(Vec2 onField) {
    const Vec2 ground = ConvertFromWorldSpaceToGameSpace(onField);
    aimed = {ground.x, 0, ground.y};
}

void AimSightUI::showAimImage(bool red) {
    plainSight->setVisible(!red);
    redSight->setVisible(red);
}

void AimSightUI::showSpellMarker(int index, bool shown) {
    if (index >= 0 && index < std::ssize(spellMarkers)) spellMarkers[index]->setVisible(shown);
}

// --- The heat ---

// The gauge's picture is the arc from 30 to 70 per cent of a turn.
void AimSightUI::setPercentage(float heat) { gauge->setPercentage(heat * 40 / 100 + 30); }

void AimSightUI::update(float seconds) {
    if (!config) return;
    coolingTimer += seconds;
    if (waitingToCool && coolingTimer <= config->weaponAttackAfterStartCoolingTime) return;
    waitingToCool = false;
    if (coolingTimer <= 1) return;
    coolingTimer = 0;
    if (!firing || !canAttack) changeTemperature(config->weaponCoolingSpeed);
}

void AimSightUI::changeTemperature(float delta) {
    if (!config) return;
    temperature = std::max(0.0f, temperature + delta);
    if (temperature > config->weaponMaxtemperature) {
        temperature = config->weaponMaxtemperature;
        coolingTimer = 0;
        waitingToCool = true;
        setCanAttack(false);
        raise(ev::ToWeaponMaxtemperatureEvent);
        hotTip->stopAllActions();
        hotTip->setOpacity(0);
        tooHotTip->setOpacity(255);
    } else if (temperature < config->weaponCanAttacktemperature && !canAttack) {
        firing = false;
        setCanAttack(true);
        raise(ev::ToWeaponCanAttacktemperatureEvent);
        mayWarn = true;
        tooHotTip->setOpacity(0);
    } else if (temperature > config->weaponCanAttacktemperature && canAttack && mayWarn) {
        mayWarn = false;
        hotTip->setOpacity(255);
        hotTip->runAction(fadeOut(2));
    }
    setPercentage(percentOf(temperature, config->weaponMaxtemperature));
}

void AimSightUI::setCanAttack(bool can) {
    canAttack = can;
    raise(ev::onWeaponClickEnableEvent, bool{can});
    raise(ev::GunCanCastSpell, bool{can});
}

void AimSightUI::resetHeat() {
    canAttack = true;
    firing = waitingToCool = false;
    coolingTimer = temperature = 0;
    setPercentage(0);
    tooHotTip->setOpacity(0);
    raise(ev::onWeaponClickEnableEvent, true);
}
