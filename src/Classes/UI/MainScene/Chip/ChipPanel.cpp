#include "Classes/UI/MainScene/Chip/ChipPanel.h"

#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "account/terms/chips.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"

void showChipPlace(WeaponPositionUI& slot, int group, int position) {
    const qd::GameEquip* chip = account().chips().getGameEquipByPosition(group, position);
    const auto* place = qd::getTemplate<qd::EquipPositionTemplate>(position);
    slot.setEquipPosition(position);
    slot.setIsShowAmountBg(false);
    slot.setWeaponIcon(chip ? chip->getTemplate()->icon : place ? place->icon : "");
    slot.setWeaponFrame(chip ? chip->getTemplate()->getFrame() : ResourceName::pictureItemLockFrame);
    if (Node* icon = slot.getChild("imgElement")) {
        setGrey(icon, !chip);
        icon->setOpacity(chip ? 255 : 150);
    }
    account().chips().isChipPositionCanOperation(group, position) ? slot.showNewsMark() : slot.hideNewsMark();
}

void ChipPanel::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    for (int index = 0; index < qd::chipPositions; ++index) {
        positions[index]->setClickEvent([this, index](Widget*) { openPlace(index); });
        const auto* place = qd::getTemplate<qd::EquipPositionTemplate>(index + 1);
        if (auto* name = positions[index]->getChild<Text>("place"); name && place) name->setString(place->name);
        if (Node* glow = positions[index]->getChild("bg"))
            glow->runAction(repeatForever(sequence(delay(0.3f * index), scaleTo(0.4f, 1.2f), scaleTo(0.6f, 1),
                                                   delay(0.3f * (qd::chipPositions - index)))));
    }
    groups.tapped = [this](int group) { chooseGroup(group); };
    tap(avatarButton, [this] { raise(MsgName::enterAvatarChooseUI, &avatarId); });
    tap(rulesButton, [] {
        ContentTips rules{getUIString("STR_RULE_DESC"), getUIString("STR_CHIP_RULE_DESC")};
        raise(MsgName::enterContentTipsUI, &rules);
    });
    on(ev::ChangeAvatarComplete, [this](uint64_t& id) { setAvatar(id); });
}

void ChipPanel::onEnter() {
    KLWidget::onEnter();
    setCurrChipGroupId(0);
}

void ChipPanel::onGainFocus() {
    KLWidget::onGainFocus();
    refreashData();
}

void ChipPanel::chooseGroup(int group) {
    if (group == 0 || routing::passesGate(qd::chipGroupFeatures[group])) setCurrChipGroupId(group);
}

void ChipPanel::setCurrChipGroupId(int group) {
    currentGroup = group;
    avatarId = account().chips().getChipGroupDefaultAvatar(group);
    const qd::GameAvatar* avatar = account().chips().getChipGroupAvatar(group);
    setAvatar(avatar ? avatar->getId() : avatarId);
    groups.open(group);
    for (int each = 1; each < qd::chipGroupCount; ++each)
        groups.show(each, "lock", !account().isOpenByFunctionName(qd::chipGroupFeatures[each]));
    refreashData();
}

void ChipPanel::setAvatar(uint64_t id) {
    if (std::exchange(avatarId, id) != id) {
        account().chips().setChipGroupDefaultAvatar(currentGroup, id);
        net().setChipGroupAvatar(currentGroup, id);
    }
    head->setDataWithAvatar(account().getGameAvatar(id));
}

void ChipPanel::refreashData() {
    for (int position = 1; WeaponPositionUI * slot : positions) {
        showChipPlace(*slot, currentGroup, position);
        slot->setIsShowBackground(account().chips().getGameEquipByPosition(currentGroup, position++));
    }
    setChipGroupTips();
}

void ChipPanel::setChipGroupTips() {
    const qd::AccountChips& chips = account().chips();
    qd::AttributeMap base, main, extra;
    chips.getChipGroupBaseAttrList(base, currentGroup);
    chips.getChipGroupMainAttrList(main, currentGroup);
    chips.getChipGroupExtraAttrList(extra, currentGroup);
    emptyNote->setVisible(base.empty());

    notes.begin(tipsView);
    notes.addAttributes("STR_CHIP_BASE_ATTR", base);
    notes.addAttributes("STR_CHIP_MAIN_ATTR", main);
    notes.addAttributes("STR_CHIP_EXTRA_ATTR", extra);
    const auto sets = chips.getChipGroupStatus(currentGroup);
    if (!sets.empty()) notes.addSetsHeader();
    for (const auto& [setId, fitted] : sets)
        notes.addSet(*qd::getTemplate<qd::ChipGroupEffectTemplate>(setId), fitted, ChipNotes::unlockedEffects);
    notes.end();
}

void ChipPanel::openPlace(int index) const {
    ChipPlace place{.position = index + 1, .group = currentGroup};
    raise(MsgName::enterEquipChangePage, &place);
}

WeaponPositionUI* ChipPanel::getPositionUI(int index) const {
    if (index < 0 || index >= qd::chipPositions) return nullptr;
    return positions[index];
}

void ChipPanel::guidePositionUIClick(int index, GuideEvent* step) {
    openPlace(index);
    step->onComplete();
}
