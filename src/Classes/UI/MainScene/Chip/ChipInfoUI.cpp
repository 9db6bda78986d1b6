#include "Classes/UI/MainScene/Chip/ChipInfoUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"

void ChipInfoUI::initFields() {
    const auto calls = [this](Button* button, Fn<>& callback) {
        tap(button, [&callback] {
            if (const Fn<> act = callback) act();
        });
    };
    calls(changeButton, onChange);
    calls(sellButton, onSell);
    calls(unmountButton, onUnmount);
    calls(equipButton, onEquip);
    backdrop->setVisible(false);
    sellBoxPosition = sellBox->getPosition();
    tipsSize = tipsView->getContentSize();
    divider = static_cast<Node*>(line);
    divider->removeFromParent();
    setChipIsNull(true);
}

void ChipInfoUI::refreashData(ChipTipsType type, uint64_t id, int callersGroup) {
    chipId = id;
    group = callersGroup;
    const qd::GameEquip* chip = account().chips().getChip(chipId);
    setChipIsNull(!chip);
    if (!chip) return;
    const qd::ItemTemplate& item = *chip->getTemplate();
    setIcon(item.getFrame(), item.icon);
    setChipName(chip->getName());
    setQuality(chip->getQuality());
    setChipPosition(chip->getEquipPosition());
    setRequireLevel(chip->getRequireLevel());
    setBaseAttr(chip->getBaseAttrId(), chip->getBaseAttrValue().first);
    setGold(item.price);
    setChipTipsType(type);
    setChipTips();
}

void ChipInfoUI::setChipIsNull(bool isNull) {
    emptyPanel->setVisible(isNull);
    panel->setVisible(!isNull);
}

void ChipInfoUI::setIcon(Str framePicture, Str iconPicture) {
    showPicture(frame, framePicture);
    showPicture(icon, iconPicture);
}

void ChipInfoUI::setQuality(uint8_t quality) {
    if (const auto* row = qd::getTemplate<qd::QualityTemplate>(quality))
        nameText->setTextColor(Color3{row->deepR, row->deepG, row->deepB});
}

void ChipInfoUI::setChipPosition(uint8_t position) {
    const auto* place = qd::getTemplate<qd::EquipPositionTemplate>(position);
    positionText->setString(place ? place->name : "");
}

void ChipInfoUI::setRequireLevel(uint16_t level) {
    const Color3 colour = account().getLevel() < level ? Color3{255, 13, 13} : Color3{76, 76, 76};
    levelText->setString(std::to_string(level));
    levelText->setTextColor(colour);
    levelLabel->setTextColor(colour);
}

void ChipInfoUI::setBaseAttr(unsigned attributeId, float value) {
    baseAttrName->setString(attributeRow(attributeId).name);
    baseAttrValue->setString(getAttrValueString(attributeId, value, value));
}

// Without a button, the notes take its room.
void ChipInfoUI::setChipTipsType(ChipTipsType type) {
    const qd::GameEquip* chip = account().chips().getChip(chipId);
    const bool changes = type == ChipTipsType::change && chip;
    const qd::GameEquip* fitted =
        changes ? account().chips().getGameEquipByPosition(group, chip->getEquipPosition()) : nullptr;
    sellButton->setVisible(type == ChipTipsType::bag);
    unmountButton->setVisible(changes && fitted == chip);
    changeButton->setVisible(fitted && fitted != chip);
    equipButton->setVisible(changes && !fitted);

    const float more = type == ChipTipsType::view ? changeButton->getContentSize().height - 5 : 0;
    sellBox->setPosition(sellBoxPosition.x, sellBoxPosition.y - more);
    tipsBack->setContentSize({tipsSize.width, tipsSize.height + more});
    tipsView->setContentSize({tipsSize.width, tipsSize.height + more});
}

void ChipInfoUI::setChipTips() {
    notes.begin(tipsView);
    if (const qd::GameEquip* chip = account().chips().getChip(chipId)) {
        notes.addAttributes("STR_CHIP_MAIN_ATTR", chip->getMainAttrs());
        notes.addAttributes("STR_CHIP_EXTRA_ATTR", chip->getExtraAttrs());
        if (const auto* set = qd::getTemplate<qd::ChipGroupEffectTemplate>(chip->getGroupEffectTmplId())) {
            notes.addSetsHeader();
            notes.addSet(*set, account().chips().getChipCount(set->tmplId), ChipNotes::allEffects);
        }
        notes.addDivider(divider);
        notes.addParagraph(chip->getTemplate()->description);
    }
    notes.end();
}
