#pragma once

#include "Classes/UI/MainScene/Chip/ChipInfoUI.h"
#include "Classes/UI/MainScene/Chip/EquipBagUI.h"
#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/Rows.h"

struct GuideEvent;

// One place of a group: the chip in it, and all that would fit, the best first. Any of them can be laid beside it to
// compare. Whoever leaves has seen all new chips.
class EquipChangePageUI : public Screen<EquipChangePageUI> {
 public:
    void refreashData(uint8_t position, uint8_t group);

    // --- The tutorial ---
    EquipBagUI* getEquipBagUI(int index);    // scrolls to it; null when there is none
    EquipBagUI* getCurrSelectEquip() const;  // null while it is out of sight
    int getIndexOfChipCanEquip() const;      // the first that is spare and low enough, or -1
    void guideEquipBagChoose(EquipBagUI*, GuideEvent*);
    void guideEquipBagChange(EquipBagUI*, GuideEvent*);

    void initFields() override;
    void onExit() override;

 private:
    void initBagTableView();
    void initEquipPositionTableView();
    std::vector<uint64_t> getGameEquipListByPosition() const;
    uint64_t fittedId() const;
    void reloadBagData() { bag.show(getGameEquipListByPosition()); }
    void reloadEquipPositionData() { places.show({1, 2, 3, 4, 5, 6}); }
    void refreashChioInfoTips() { fittedTips->refreashData(ChipTipsType::view, fittedId(), -1); }
    void select(EquipBagUI& row);
    void showChipTips(uint64_t chipId);
    void hideChipTips();
    void onEquipChange();

    Rows<WeaponPositionUI, int> places{this, "tableViewBg1", {90, 76}};
    Rows<EquipBagUI> bag{this, "bagTableViewBg", {327, 100}};
    Child<Node> upHint{this, "up2"};
    Child<Node> downHint{this, "down2"};
    Child<Node> emptyNote{this, "empty"};
    Child<Button> wayBack{this, "header/btnReturn"};
    Child<ChipInfoUI> fittedTips{this, "equipInfo"};
    Child<Widget> mask{this, "mask"};
    Child<Node> compareCentre{this, "equipInfo2"};
    Child<ChipInfoUI> compareTips{compareCentre, "fitted"};
    Child<ChipInfoUI> selectedTips{compareCentre, "selected"};

    uint8_t position = 1;
    uint8_t group = 0;
    uint64_t selectedId = 0;
};
