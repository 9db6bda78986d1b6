#include "Classes/UI/MainScene/Chip/ChipSmeltChooseUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltUI.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"

void ChipSmeltBag::initFields() {
    tap(background, 1, [this] { look(); });
    box->onChanged = [this](CheckBox*, bool ticked) {
        if (ChipSmeltUI* smelter = ChipSmeltUI::_instance)
            ticked ? smelter->addChip(chipId) : smelter->removeChip(chipId);
    };
    on(ev::ShowChipInfo, [this](uint64_t& id) { highlight->setVisible(id == chipId); });
    on(ev::ChooseChipChange, [this] { setChoose(); });
}

void ChipSmeltBag::setId(uint64_t id, bool isShown) {
    chipId = id;
    const qd::GameEquip* chip = account().chips().getChip(id);
    if (!chip) return;
    const qd::ItemTemplate& item = *chip->getTemplate();
    showPicture(icon, item.icon);
    showPicture(frame, item.getFrame());
    nameText->setString(item.name);
    if (const auto* quality = qd::getTemplate<qd::QualityTemplate>(item.quality))
        nameText->setTextColor(Color3{quality->r, quality->g, quality->b});
    levelText->setString(std::to_string(chip->getRequireLevel()));
    highlight->setVisible(isShown);
    newMark->setVisible(chip->isNew);
    setChoose();
}

void ChipSmeltBag::setChoose() {
    const ChipSmeltUI* smelter = ChipSmeltUI::_instance;
    box->setSelected(smelter && smelter->isChoose(chipId));
    box->setVisible(!smelter || box->isSelected() || !smelter->isChooseMaxLimit());
}

void ChipSmeltBag::look() {
    if (qd::GameEquip* chip = account().chips().getChip(chipId)) chip->isNew = false;
    newMark->setVisible(false);
    raise(ev::ShowChipInfo, &chipId);
}

void ChipSmeltChooseUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    candidates.addScrollBar(true);
    candidates.fill = [this](ChipSmeltBag& row, uint64_t id) { row.setId(id, id == shownId); };
    tap(okButton, 0.95f, [this] { close(); });
    tap(closeButton, 0.95f, [this] { close(); });
    tap(cancelButton, 0.95f, [this] {
        if (ChipSmeltUI::_instance) ChipSmeltUI::_instance->restore();
        close();
    });
    on(ev::ShowChipInfo, [this](uint64_t& id) { onShowChipInfo(id); });
}

void ChipSmeltChooseUI::setData(const std::vector<int>& excludedQualities) {
    std::vector<uint64_t> ids;
    for (const auto& chip : account().getChipSmeltList(excludedQualities)) ids.push_back(chip->getId());
    emptyNote->setVisible(ids.empty());
    onShowChipInfo(ids.empty() ? 0 : ids.front());
    candidates.show(std::move(ids));
}

void ChipSmeltChooseUI::onShowChipInfo(uint64_t id) {
    shownId = id;
    tips->refreashData(ChipTipsType::view, id, -1);
}
