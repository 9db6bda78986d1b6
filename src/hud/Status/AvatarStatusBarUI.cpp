#include "hud/Status/AvatarStatusBarUI.h"

#include "world/avatar/GameAvatar.h"
#include "world/events.h"

namespace {

constexpr DigitFont healthChars{"ui/fight/text-hong-", {{'/', "ui/fight/text-hong-xiegang.png"}}};

}  // namespace

void AvatarStatusBarUI::wire() {
    numbers = hud::addDigits(numbersPlace, healthChars, {0, 0.5f});
    fullBar = bar->getTextureRect();
    manaTrack->setVisible(false);
    manaIcon->setVisible(false);
    on(qd::ev::AvatarHpChanged, [this](qd::HpChanged& change) {
        if (hud::avatar() && hud::avatar()->getId() == change.gId) updateHp();
    });
}

void AvatarStatusBarUI::updateHp() {
    const qd::GameAvatar* avatar = hud::avatar();
    if (!avatar) return;
    const float most = avatar->getMaxHp();
    const float hp = avatar->getHp() < 0.000001f ? 0 : avatar->getHp();
    const float share = percentOf(hp, most) / 100;
    bar->setTextureRect({fullBar.x, fullBar.y, share * fullBar.width, fullBar.height}, true);
    numbers->setString(std::to_string(static_cast<int64_t>(hp)) + "/" + std::to_string(static_cast<int64_t>(most)));
}
