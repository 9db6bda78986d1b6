#include "Classes/UI/MainScene/Chip/EquipBagUI.h"

#include <cmath>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "world/avatar/GameAvatar.h"

namespace {

void showPercentChange(Text* text, float now, float then) {
    const float change = now > 0 ? (then / now - 1) * 100 : 0;
    const bool isNone = std::abs(change) < 0.005f;
    text->setString(isNone ? "0%" : format(change > 0 ? "+%.2f%%" : "-%.2f%%", {std::abs(change)}));
    text->setTextColor(isNone ? Color3{66, 83, 130} : change > 0 ? Color3{25, 141, 39} : Color3{220, 0, 0});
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
    const qd::GameAvatar* hero = account().chips().getChipGroupAvatar(group);
    if (!hero) return;
    showPercentChange(attackChange, fitted ? hero->getAttackValueByNewEquip(fitted) : hero->getAttackValue(),
                      hero->getAttackValueByNewEquip(&chip));
    showPercentChange(defenceChange, fitted ? hero->getDefenseValueByNewEquip(fitted) : hero->getDefenseValue(),
                      hero->getDefenseValueByNewEquip(&chip));
}

void EquipBagUI::showChoice(bool chosen) {
    highlight->setVisible(chosen);
    lookButton->setVisible(chosen);
    changeButton->setVisible(chosen && fittedId != chipId);
    dischargeButton->setVisible(chosen && fittedId == chipId);
    swapCaption->setVisible(fittedId != 0);
    fitCaption->setVisible(fittedId == 0);
    for (Text* text : std::initializer_list<Text*>{attackCaption, attackChange, defenceCaption, defenceChange})
        text->setVisible(!chosen);
}
