#include "hud/Status/ReloadAreaUI.h"

#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"

void ReloadAreaUI::wire() {
    bullets = hud::addDigits(bulletsPlace, digits::reloadAmmoChars, {1, 0.5f});
    capacity = hud::addDigits(capacityPlace, digits::reloadAmmoChars, {0, 0.5f});
    setPercent(100);
    endlessMark->setVisible(false);
    refreshOn(ev::WeaponChanged, qd::ev::BulletNumChanged);
    on(qd::ev::weaponReloadStart, [this] { setPercent(0); });
    on(qd::ev::weaponReloading, [this](float& percent) { setPercent(percent); });
}

void ReloadAreaUI::updateBulletCount() {
    const qd::GameWeapon* weapon = hud::avatar() ? hud::avatar()->getCurrentWeapon() : nullptr;
    if (!weapon) return;
    const DigitFont& font = weapon->getTemplate()->isTemporary ? digits::reloadCountChars : digits::reloadAmmoChars;
    bullets->setFont(&font);
    capacity->setFont(&font);
    SpriteFactory::getInstance()->setTexture(separator, font.pictureOf('/'));

    const int most = weapon->getAmmunitionCap();
    const bool endless = most == -1;
    for (Node* part : std::initializer_list<Node*>{bullets, capacity, separator}) part->setVisible(!endless);
    endlessMark->setVisible(endless);
    if (endless) return setPercent(100);

    const int left = std::max(0, weapon->getBulletCount());
    bullets->setString(std::to_string(left));
    bullets->setNumericColor(ratio(left, most) < 0.3 ? Color3{255, 0, 0} : Color3{});
    capacity->setString(std::to_string(most));
    setPercent(percentOf(left, most));
}
