#pragma once

#include "Classes/UI/MainScene/Chip/ChipInfoUI.h"
#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"

namespace qd {
struct MessageChipSmelt;
}

// The smelter: up to six spare chips become slag, and at times a new chip. It opens with the six least precious chosen;
// four boxes keep qualities out of the choice.
class ChipSmeltUI : public Screen<ChipSmeltUI> {
 public:
    static inline ChipSmeltUI* _instance = nullptr;  // while it is on the stage

    // --- For the list of ChipSmeltChooseUI ---
    bool isChooseMaxLimit() const { return chosen.size() >= maxChosen; }
    bool isChoose(uint64_t id) const;
    void addChip(uint64_t id);
    void removeChip(uint64_t id);
    void restore();  // the choice from before the list was opened

    void initFields() override;
    void onEnter() override;
    void onExit() override;
    void onGainFocus() override;

 private:
    static constexpr size_t maxChosen = 6;

    // Choosing.
    void setData();
    void chooseChk();
    void setChk();
    void chooseChip();
    void setChip();
    void setSmelt();
    void tapSlot(WeaponPositionUI&);
    void clearChip(WeaponPositionUI&);

    // Melting.
    void smelt();
    void onChipSmelt(const qd::MessageChipSmelt&);
    void setResult(const qd::MessageChipSmelt&);
    void showAnimation();
    void resultAnimation();
    void showTips(uint64_t chipId);

    Child<Node> panel{this, "panel"};
    Child<ImageView> smeltIcon{this, "imgSmeltIcon"};
    Child<Text> smeltText{this, "lbSmelt"};
    Child<Button> shopButton{this, "btnShop"};
    Child<Button> chooseButton{panel, "btnChoose"};
    Child<Button> smeltButton{panel, "btnSmelt"};
    Child<Button> rulesButton{panel, "btnDesc"};
    Child<Node> fire{panel, "fire"};
    Child<CheckBox> boxes[4]{{panel, "chkChip0"}, {panel, "chkChip1"}, {panel, "chkChip2"}, {panel, "chkChip3"}};
    Child<Widget> boxPictures[4]{{panel, "imgChip0"}, {panel, "imgChip1"}, {panel, "imgChip2"}, {panel, "imgChip3"}};
    Child<WeaponPositionUI> slots[maxChosen]{{panel, "equip0"}, {panel, "equip1"}, {panel, "equip2"},
                                             {panel, "equip3"}, {panel, "equip4"}, {panel, "equip5"}};
    Child<ScrollView> resultView{this, "scrollView"};
    Child<Node> emptyNote{this, "empty"};
    Child<ChipInfoUI> tips{this, "tips"};

    std::vector<uint64_t> chosen;
    std::vector<uint64_t> saved;
    std::vector<int> exclusion;  // qualities, as of the last automatic choice
    std::vector<Node*> resultRows;
    bool animating = false;
};
