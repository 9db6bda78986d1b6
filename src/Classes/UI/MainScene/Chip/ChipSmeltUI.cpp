#include "Classes/UI/MainScene/Chip/ChipSmeltUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltChooseUI.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "account/chips/events.h"
#include "account/names.h"
#include "proto/chip_messages.h"

namespace {

const std::vector<int> qualitiesOfBox[] = {{2}, {3}, {4, 5}, {6}};

bool isThereAChipOf(int quality) {
    return std::ranges::any_of(*qd::TemplateManager<qd::EquipTemplate>::getInstance(), [quality](const auto& chip) {
        const auto* item = qd::getTemplate<qd::ItemTemplate>(chip.first);
        return item && item->quality == quality;
    });
}

void rememberBox(const CheckBox& box) { Settings::get().set(box.getName(), Value(box.isSelected())); }

void showInSmelter(WeaponPositionUI& slot, const qd::GameEquip* chip) {
    slot.objectId = chip ? chip->getId() : 0;
    slot.setWeaponIcon(chip ? chip->getTemplate()->icon : ResourceName::pictureJia);
    slot.setWeaponFrame(chip ? chip->getTemplate()->getFrame() : ResourceName::pictureItemLockFrame);
}

}  // namespace

void ChipSmeltUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    if (const auto* slag = qd::getMoneyTmplByTypeName(qd::FinanceName::smelt)) showPicture(smeltIcon, slag->smallIcon);
    for (size_t i = 0; i < std::size(boxes); ++i) {
        const bool hasChips = std::ranges::any_of(qualitiesOfBox[i], isThereAChipOf);
        boxes[i]->setVisible(hasChips);
        boxPictures[i]->setVisible(hasChips);
        boxes[i]->onChanged = [](CheckBox* box, bool) { rememberBox(*box); };
        tap(boxPictures[i], 0.95f, [box = static_cast<CheckBox*>(boxes[i])] {
            box->setSelected(!box->isSelected());
            rememberBox(*box);
        });
    }
    for (WeaponPositionUI* slot : slots) {
        slot->hideNewsMark();
        slot->setIsShowAmountBg(false);
        slot->setClickEvent([this, slot](Widget*) { tapSlot(*slot); });
    }
    tap(shopButton, 0.95f, [this] {
        uiManager->closeNodeByName("ShopWindowUI");  // which the smelter may have been called over
        net().getTraderInfo(qd::ServerConfigTemplate::getInstance()->chipShopId);
    });
    tap(chooseButton, 0.95f, [this] {
        if (animating) return;
        setData();
        if (chosen.empty()) SystemMessageUI::showText(getUIString("STR_CHIP_SMELT_NO_ENOUGH"));
    });
    tap(smeltButton, 0.95f, [this] { smelt(); });
    tap(rulesButton, 0.95f, [] {
        ContentTips rules{getUIString("STR_RULE_DESC"), getUIString("STR_CHIP_SMELT_DESC")};
        raise(MsgName::enterContentTipsUI, &rules);
    });
    tap(tips->backdrop, 1, [this] {
        uiManager->displayUpResourcebar();
        tips->setVisible(false);
    });
    fire->runAction(repeatForever(sequence(scaleTo(0.35f, 0.97f, 1.08f), scaleTo(0.45f, 1))));
    on(qd::ev::chipSmelt, [this](qd::MessageChipSmelt& reply) { onChipSmelt(reply); });
}

void ChipSmeltUI::onEnter() {
    KLWidget::onEnter();
    _instance = this;
    chooseChk();
    setData();
}

void ChipSmeltUI::onExit() {
    KLWidget::onExit();
    if (_instance == this) _instance = nullptr;
}

void ChipSmeltUI::onGainFocus() {
    KLWidget::onGainFocus();
    setSmelt();
}

// --- Choosing ---

void ChipSmeltUI::setData() {
    chooseChip();
    setChip();
    setSmelt();
}

void ChipSmeltUI::chooseChk() {
    for (CheckBox* box : boxes) box->setSelected(Settings::get().getBool(box->getName()));
}

void ChipSmeltUI::setChk() {
    exclusion.clear();
    for (size_t i = 0; i < std::size(boxes); ++i)
        if (boxes[i]->isSelected()) std::ranges::copy(qualitiesOfBox[i], std::back_inserter(exclusion));
}

void ChipSmeltUI::chooseChip() {
    setChk();
    chosen.clear();
    for (const auto& chip : account().getChipSmeltList(exclusion))
        if (!isChooseMaxLimit()) chosen.push_back(chip->getId());
}

void ChipSmeltUI::setChip() {
    std::erase_if(chosen, [](uint64_t id) { return !account().chips().getChip(id); });
    for (size_t i = 0; i < maxChosen; ++i)
        showInSmelter(*slots[i], i < chosen.size() ? account().chips().getChip(chosen[i]) : nullptr);
}

void ChipSmeltUI::setSmelt() { smeltText->setString(std::to_string(account().chips().getSmelt())); }

bool ChipSmeltUI::isChoose(uint64_t id) const { return std::ranges::find(chosen, id) != chosen.end(); }

void ChipSmeltUI::addChip(uint64_t id) {
    if (isChooseMaxLimit()) return;
    if (!isChoose(id)) chosen.push_back(id);
    setChip();
    raise(ev::ChooseChipChange);
}

void ChipSmeltUI::removeChip(uint64_t id) {
    if (chosen.empty()) return;
    std::erase(chosen, id);
    setChip();
    raise(ev::ChooseChipChange);
}

void ChipSmeltUI::restore() {
    chosen = saved;
    setChip();
}

void ChipSmeltUI::clearChip(WeaponPositionUI& slot) {
    std::erase(chosen, slot.objectId);
    showInSmelter(slot, nullptr);
}

void ChipSmeltUI::tapSlot(WeaponPositionUI& slot) {
    if (animating) return;
    if (slot.objectId) return clearChip(slot);
    saved = chosen;
    openScreen<ChipSmeltChooseUI>([kept = exclusion](ChipSmeltChooseUI& list) {
        list.show();
        list.setData(kept);
    });
}

// --- Melting ---

void ChipSmeltUI::smelt() {
    if (animating) return;
    setChip();
    if (chosen.empty()) return SystemMessageUI::showText(getUIString("STR_CHIP_SMELT_EMPTY"));
    const auto melt = [smeltIds = chosen] { net().chipSmelt(smeltIds); };
    const auto qualityOf = [](uint64_t id) { return account().chips().getChip(id)->getQuality(); };
    const qd::GameEquip& finest = *account().chips().getChip(*std::ranges::max_element(chosen, {}, qualityOf));
    PromptUI::showWithCallback(format(getUIString("STR_CHIP_SMELT_CONFIRM"), {finest.getName()}), getUIString("OK"),
                               getUIString("CANCEL"), melt, {});
}

void ChipSmeltUI::onChipSmelt(const qd::MessageChipSmelt& reply) {
    setSmelt();
    chosen.clear();
    saved.clear();
    setResult(reply);
    showAnimation();
}

void ChipSmeltUI::setResult(const qd::MessageChipSmelt& reply) {
    emptyNote->setVisible(false);
    resultRows.clear();
    Column column(*resultView, 20);
    const auto add = [&](Node* row) {
        row->setVisible(false);
        row->getChild("sheet")->setVisible(false);  // the notebook is its paper
        column.add(row, 40, 10);
        resultRows.push_back(row);
    };
    if (reply.smelt != 0) {
        auto* row = newWidget<GetMoneyReward>();
        row->setData(qd::getMoneyTmplIdByTypeName(qd::FinanceName::smelt), reply.smelt);
        add(row);
    }
    for (const qd::ItemTmp& item : reply.items) {
        auto* row = newWidget<GetItemReward>();
        row->setData(item.itemId, 1);
        row->objectId = qd::GameObject::getObjectId(item.gId);
        row->setTouchEvent(tapHandler([this, id = row->objectId] { showTips(id); }, 0.95f));
        add(row);
    }
    column.done();
}

// The chips flicker and are gone, the fire leaps, and what came of it appears line by line.
void ChipSmeltUI::showAnimation() {
    constexpr float seconds = 0.2f;
    animating = true;
    for (WeaponPositionUI* slot : slots)
        if (slot->objectId)
            slot->runAction(sequence(blink(seconds, 3), call([slot] { showInSmelter(*slot, nullptr); })));
    if (Node* flames = fire->getChild("flames"))
        flames->runAction(sequence(backOut(scaleTo(seconds, 1.3f, 1.9f)), delay(0.3f), scaleTo(0.5f, 1)));
    OptionManager::playEffect("sound/burst-fire.wav");
    runAction(sequence(delay(seconds), call([this] { resultAnimation(); })));
}

void ChipSmeltUI::resultAnimation() {
    constexpr float apart = 0.1f;
    float after = 0;
    for (Node* row : resultRows) {
        row->setScale(0.6f);
        row->runAction(sequence(delay(after), appear(), backOut(scaleTo(0.2f, 1))));
        after += apart;
    }
    pulse(smeltText);
    runAction(sequence(delay(std::max(0.f, after - apart)), call([this] { animating = false; })));
}

void ChipSmeltUI::showTips(uint64_t chipId) {
    if (!chipId) return;
    uiManager->displayBelowResourcebar();
    tips->setVisible(true);
    tips->backdrop->setVisible(true);
    tips->refreashData(ChipTipsType::view, chipId, -1);
}
