#include "Classes/UI/MainScene/Bag/ItemUsePanel.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/MainScene/Bag/PotionUses.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/upgrade.h"

namespace {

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
        slot->touchBeganCallback = [slot] { slot->setBtnHiglight(); };
        slot->touchEndedCallback = [this, index] { useSlot(index); };
        slot->touchCanceledCallback = [slot] { slot->setBtnNormal(); };
        body->addChild(slot);
    }
    on(qd::ev::updateItemUsePageUI, [this] { updateData(); });
}

void ItemUsePanel::refreshWithData() {
    pressedIndex = -1;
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
    itemButtons[index]->getButton()->isStepwise = !stacks.empty() && stacks.front()->canUse(targetId, 1);
}

ItemButtonUI* ItemUsePanel::getItemButtonByTmplId(int itemTemplateId) const {
    for (ItemButtonUI* slot : itemButtons) {
        const qd::GameItem* item = slot->getGameItem();
        if (item && int(item->getItemTemplateId()) == itemTemplateId) return slot;
    }
    return nullptr;
}

void ItemUsePanel::useSlot(int index) {
    pressedIndex = index;
    itemButtons[index]->setBtnNormal();
    const qd::GameItem* potions = itemButtons[index]->getGameItem();
    if (!potions) return raise(MsgName::showItemDetailsUI, {.itemId = potionOfSlot(index)});  // where to find them
    if (!usePotion(potions->getId(), targetId)) showHint("STR_EXPFULL");
}

void ItemUsePanel::updateData() {
    for (int index = 0; index < slotCount; ++index) showSlot(index);
    if (pressedIndex < 0) return;
    if (Node* highlight = itemButtons[pressedIndex]->getChildByName("choose1")) flashOnce(highlight);
    OptionManager::playSound("GET_EXP");
}
