#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Popup.h"

// The four experience potions, for one hero or partner: a tap uses one, a held finger goes on.
class ItemUsePanel : public Screen<ItemUsePanel> {
 public:
    void setTargetId(uint64_t fighterId) { targetId = fighterId; }
    void refreshWithData();

    // For the tutorial; null unless the player has that potion.
    ItemButtonUI* getItemButtonByTmplId(int itemTemplateId) const;

    void initFields() override;
    void refresh() override { refreshWithData(); }

 private:
    static constexpr int slotCount = 4;

    void showSlot(int index);
    void useSlot(int index);
    void updateData();

    Popup popup{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Widget> body{this, "bg"};
    Child<Button> closeButton{body, "btnClose"};
    ItemButtonUI* itemButtons[slotCount] = {};

    float avatarsHeight = 0;  // of the body, as the layout has it
    uint64_t targetId = 0;
    int pressedIndex = -1;  // the slot last pressed
};
