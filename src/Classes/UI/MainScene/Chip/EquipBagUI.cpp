#include "Classes/UI/MainScene/Chip/EquipBagUI.h"

#include <cmath>
#include <memory>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/firepower.h"

namespace {

void showPercentChange(Text* text, float now, float then) {
    const float change = now > 0 ? (then / now - 1) * 100 : 0;
    const bool isNone = std::abs(change) < 0.1f;
    text->setString(isNone ? "0%" : (change > 0 ? "+" : "") + writtenValue(change, "%"));
    text->setTextColor(isNone ? Color3{66, 83, 130} : change > 0 ? Color3{25, 141, 39} : Color3{220, 0, 0});
}

struct Worth {
    float attack = 0;
    float defence = 0;
};

// As in a battle: chips lie in the sets, and the hero feels them only there.
Worth worthWith(const qd::GameEquip* chip, qd::GameAvatar& hero) {
    uint64_t effect = 0;
    auto& world = *qd::GameWorld::getInstance();
    if (chip) {
        const auto values = std::make_shared<qd::AttributeMap>();
        chip->getEquipAttrList(*values);
        effect = world.addAttrEffect(&hero, qd::ServerConfigTemplate::getInstance()->chipEffectId, &hero, values);
    }
    const Worth worth{qd::expectedShot(hero), hero.getDefenseValue()};
    if (effect) world.removeAttrEffect(effect);
    return worth;
}

}  // namespace

void EquipBagUI::refreashData(const qd::GameEquip* chip, uint8_t chipGroup) {
    if (!chip) return;
    chipId = chip->getId();
    group = chipGroup;
    showPicture(frame, chip->getTemplate()->getFrame());
    showPicture(icon, chip->getTemplate()->icon);
    nameText->setString(chip->getName());
    fittedMark->setVisible(chip->getIsEquip(group));
    setIsShowMark(chip->isNew);
    showChanges(*chip);
}

void EquipBagUI::showChanges(const qd::GameEquip& chip) {
    const qd::GameEquip* fitted = account().chips().getGameEquipByPosition(group, chip.getEquipPosition());
    fittedId = fitted ? fitted->getId() : 0;
    qd::GameAvatar* hero = account().chips().getChipGroupAvatar(group);
    if (!hero) return;
    const Worth now = worthWith(fitted, *hero), then = worthWith(&chip, *hero);
    showPercentChange(attackChange, now.attack, then.attack);
    showPercentChange(defenceChange, now.defence, then.defence);
}

void EquipBagUI::showChoice(bool chosen) {
    panel->setTouchEnabled(!chosen);
    highlight->setVisible(chosen);
    lookButton->setVisible(chosen);
    changeButton->setVisible(chosen && fittedId != chipId);
    dischargeButton->setVisible(chosen && fittedId == chipId);
    swapCaption->setVisible(fittedId != 0);
    fitCaption->setVisible(fittedId == 0);
    for (Text* text : std::initializer_list<Text*>{attackCaption, attackChange, defenceCaption, defenceChange})
        text->setVisible(!chosen);
}
