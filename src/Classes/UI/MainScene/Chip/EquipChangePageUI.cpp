#include "Classes/UI/MainScene/Chip/EquipChangePageUI.h"

#include <algorithm>

#include "Classes/UI/MainScene/Chip/ChipPanel.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/UI/reveal_row.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "account/chips/events.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideEvent.h"

void EquipChangePageUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    initBagTableView();
    initEquipPositionTableView();
    tap(mask, 1, [this] { hideChipTips(); });
    hideChipTips();
    on(qd::ev::equipChange, [this] { onEquipChange(); });
}

void EquipChangePageUI::initBagTableView() {
    bag.before = upHint;
    bag.after = downHint;
    bag.addScrollBar(true);
    bag.fill = [this](EquipBagUI& row, uint64_t id) {
        row.refreashData(account().chips().getChip(id), group);
        row.setClickEvent([this, &row] { select(row); });
        row.setBtnLookClickEvent([this, id] { showChipTips(id); });
        row.setBtnChangeClickEvent([this, id] { net().equip(id, group); });
        row.setBtnDischargeClickEvent([this, id] { net().unEquip(id, group); });
        id == selectedId ? row.setHighlighted() : row.setNormal();
    };
}

void EquipChangePageUI::initEquipPositionTableView() {
    places.rowPosition = {14, 7};
    places.fill = [this](WeaponPositionUI& slot, int place) {
        slot.setScale(0.85f);
        showChipPlace(slot, group, place);
        place == position ? slot.showHighlite() : slot.hideHighlite();
    };
    places.tapped = [this](int place) {
        const Vec2 offset = places.view()->getContentOffset();
        refreashData(place, group);
        places.view()->setContentOffset(offset);
    };
}

void EquipChangePageUI::onExit() {
    KLWidget::onExit();
    account().setAllGameEquipIsNew(false);
}

void EquipChangePageUI::refreashData(uint8_t place, uint8_t chipGroup) {
    position = place;
    group = chipGroup;
    bag.show({});
    reloadBagData();
    emptyNote->setVisible(bag.getItems().empty());
    reloadEquipPositionData();
    places.view()->setContentOffset({0, position < 4 ? -84.f : 0});
    refreashChioInfoTips();
}

std::vector<uint64_t> EquipChangePageUI::getGameEquipListByPosition() const {
    std::vector<const qd::GameEquip*> chips;
    account().forEachGameItem([&](const qd::GameItem* item) {
        const auto* chip = dynamic_cast<const qd::GameEquip*>(item);
        if (chip && chip->getEquipPosition() == position) chips.push_back(chip);
    });
    std::ranges::stable_sort(chips, std::greater{},
                             [](const qd::GameEquip* chip) { return std::pair(chip->getQuality(), chip->getLevel()); });
    std::vector<uint64_t> ids;
    for (const qd::GameEquip* chip : chips) ids.push_back(chip->getId());
    return ids;
}

uint64_t EquipChangePageUI::fittedId() const {
    const qd::GameEquip* fitted = account().chips().getGameEquipByPosition(group, position);
    return fitted ? fitted->getId() : 0;
}

void EquipChangePageUI::select(EquipBagUI& row) {
    if (EquipBagUI* before = getCurrSelectEquip()) before->setNormal();
    selectedId = row.getChipId();
    row.setHighlighted();
    row.setIsShowMark(false);
    if (qd::GameEquip* chip = account().chips().getChip(selectedId)) chip->isNew = false;
    reloadEquipPositionData();
}

void EquipChangePageUI::onEquipChange() {
    reloadBagData();
    reloadEquipPositionData();
    refreashChioInfoTips();
    hideChipTips();
    if (!fittedId()) return;
    KeyMark::put(*wayBack, {keyBack, '\r'});  // all is done here
    if (Node* chip = fittedTips->getChild("panel/frame")) pulse(chip);
    OptionManager::playEffect("sound/buff.wav");
}

// --- Comparing ---

void EquipChangePageUI::showChipTips(uint64_t chipId) {
    constexpr float apart = 205, seconds = 0.3f;
    if (mask->isVisible()) return;
    mask->setVisible(true);
    fittedTips->setVisible(false);

    selectedTips->setVisible(true);
    selectedTips->runAction(easeOut(moveTo(seconds, {apart, 0}), 0.5f));
    selectedTips->refreashData(ChipTipsType::change, chipId, group);
    selectedTips->onEquip = selectedTips->onChange = [this, chipId] { net().equip(chipId, group); };
    selectedTips->onUnmount = [this, chipId] { net().unEquip(chipId, group); };

    compareTips->setVisible(fittedId() != 0 && fittedId() != chipId);
    compareTips->setOpacity(0);
    compareTips->runAction(together(easeOut(moveTo(seconds, {-apart, 0}), 0.5f), fadeIn(seconds)));
    compareTips->refreashData(ChipTipsType::view, fittedId(), -1);
}

void EquipChangePageUI::hideChipTips() {
    mask->setVisible(false);
    fittedTips->setVisible(true);
    for (ChipInfoUI* tips : std::initializer_list<ChipInfoUI*>{compareTips, selectedTips}) {
        tips->stopAllActions();
        tips->setPosition(0, 0);
        tips->setVisible(false);
    }
}

// --- The tutorial ---

EquipBagUI* EquipChangePageUI::getEquipBagUI(int index) { return revealRow(bag, index); }

EquipBagUI* EquipChangePageUI::getCurrSelectEquip() const {
    for (EquipBagUI* row : bag.inSight())
        if (row->getChipId() == selectedId) return row;
    return nullptr;
}

int EquipChangePageUI::getIndexOfChipCanEquip() const {
    for (int index = 0; const uint64_t id : bag.getItems()) {
        const qd::GameEquip* chip = account().chips().getChip(id);
        if (chip && !chip->isInAnyGroup() && chip->getRequireLevel() <= account().getLevel()) return index;
        ++index;
    }
    return -1;
}

void EquipChangePageUI::guideEquipBagChoose(EquipBagUI* row, GuideEvent* step) {
    if (row) select(*row);
    step->onComplete();
}

void EquipChangePageUI::guideEquipBagChange(EquipBagUI* row, GuideEvent*) {
    if (row) net().equip(row->getChipId(), group);
}
