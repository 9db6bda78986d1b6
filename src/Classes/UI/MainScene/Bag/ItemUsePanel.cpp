#include "Classes/UI/MainScene/Bag/ItemUsePanel.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/upgrade.h"

namespace {

constexpr float firstUseSeconds = 0.5f;
constexpr float nextUseSeconds = 0.3f;
constexpr float partnersLift = 40;

uint32_t potionOfSlot(int index) {
    return qd::tableValue(qd::ServerConfigTemplate::getInstance()->ExpSupplyItemIdDict, index + 1).value_or(0);
}

}  // namespace

void ItemUsePanel::initFields() {
    avatarsHeight = body->getY();
    body->setTouchEnabled(true);
    popup.closeBy(closeButton, backdrop);
    for (int index = 0; index < slotCount; ++index) {
        ItemButtonUI* slot = itemButtons[index] = newWidget<ItemButtonUI>();
        slot->setName("potion" + std::to_string(index + 1));
        slot->setPosition(index * 90 + 10, 15);
        slot->updateContentSize();
        slot->touchBeganCallback = [this, index] { pressSlot(index); };
        slot->touchEndedCallback = [this, index] { releaseSlot(index, holdTime < firstUseSeconds); };
        slot->touchCanceledCallback = [this, index] { releaseSlot(index, false); };
        body->addChild(slot);
    }
    on(qd::ev::updateItemUsePageUI, [this] { updateData(); });
    scheduleUpdate();
}

void ItemUsePanel::refreshWithData() {
    pressedIndex = -1;
    isRepeating = false;
    for (int index = 0; index < slotCount; ++index) showSlot(index);
    body->setY(avatarsHeight + (account().getGameAvatar(targetId) ? 0 : partnersLift));
}

void ItemUsePanel::showSlot(int index) {
    const uint32_t potion = potionOfSlot(index);
    itemButtons[index]->setVisible(potion != 0);
    if (potion == 0) return;
    const auto stacks = account().findGameItem(potion);
    stacks.empty() ? itemButtons[index]->setItem(potion, 0) : itemButtons[index]->refreshData(stacks.front()->getId());
    itemButtons[index]->setItemAmount(account().getItemStack(potion));
}

ItemButtonUI* ItemUsePanel::getItemButtonByTmplId(int itemTemplateId) const {
    for (ItemButtonUI* slot : itemButtons) {
        const qd::GameItem* item = slot->getGameItem();
        if (item && int(item->getItemTemplateId()) == itemTemplateId) return slot;
    }
    return nullptr;
}

// --- Under a finger ---

void ItemUsePanel::pressSlot(int index) {
    pressedIndex = index;
    isRepeating = true;
    repeats = 0;
    holdTime = 0;
    itemButtons[index]->setBtnHiglight();
}

void ItemUsePanel::releaseSlot(int index, bool isTap) {
    pressedIndex = index;
    isRepeating = false;
    holdTime = 0;
    itemButtons[index]->setBtnNormal();
    if (isTap) useSlot(index);
}

void ItemUsePanel::update(float seconds) {
    if (!isRepeating || (holdTime += seconds) < firstUseSeconds + nextUseSeconds * repeats) return;
    ++repeats;
    isRepeating = useSlot(pressedIndex);
}

bool ItemUsePanel::useSlot(int index) {
    const qd::GameItem* potions = itemButtons[index]->getGameItem();
    if (!potions) {
        if (holdTime == 0) raise(MsgName::showItemDetailsUI, {.itemId = potionOfSlot(index)});  // where to find them
        return false;
    }
    if (uses.use(potions->getId(), targetId) != PotionUses::cannotLearn) return true;
    showHint("STR_EXPFULL");
    return false;
}

void ItemUsePanel::updateData() {
    for (int index = 0; index < slotCount; ++index) showSlot(index);
    if (pressedIndex < 0) return;
    if (Node* highlight = itemButtons[pressedIndex]->getChildByName("choose1")) flashOnce(highlight);
    OptionManager::playSound("GET_EXP");
}
