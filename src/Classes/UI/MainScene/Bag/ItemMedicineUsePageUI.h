#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"

namespace qd {
class GameAvatar;
class GamePartner;
}  // namespace qd

// A hero or partner with their experience. A tap calls back.
class ExpBarUI : public Screen<ExpBarUI> {
 public:
    void refreashData(uint64_t fighterId);
    void refreashData(const qd::GameAvatar*);
    void refreashData(const qd::GamePartner*);
    uint64_t getTargetId() const { return targetId; }
    void setStar(int count);
    void setStepwise(bool on) { panel->isStepwise = on; }

    void setBtnCallBack(Fn<ExpBarUI*, uint64_t> act) { callback = std::move(act); }
    void setHighlighted();
    void setNormal();
    void blink();

    void initFields() override;

 private:
    void showFighter(Str picture, Str name, int level, unsigned mainAttributeId);
    void showExp(uint64_t current, uint64_t needed, Str noteWhenFull);
    void onTouch(TouchType);

    Child<Widget> panel{this, "panel"};
    Child<ImageView> icon{panel, "icon"};
    Child<ImageView> mainAttribute{panel, "mainAttrType"};
    Child<Node> stars[7]{{panel, "star1"}, {panel, "star2"}, {panel, "star3"}, {panel, "star4"},
                         {panel, "star5"}, {panel, "star6"}, {panel, "star7"}};
    Child<Text> nameText{panel, "name"};
    Child<Text> levelText{panel, "level"};
    Child<Node> highlights[2]{{panel, "choose"}, {panel, "loadingBarBg/choose"}};
    Child<LoadingBar> bar{panel, "loadingBarBg/loadingBar"};
    Child<Text> expText{panel, "exp"};

    uint64_t targetId = 0;
    Fn<ExpBarUI*, uint64_t> callback;
};

// Two of them, side by side.
class ExpBarRowUI : public Screen<ExpBarRowUI> {
 public:
    Child<ExpBarUI> bars[2]{{this, "left"}, {this, "right"}};
};

// Pours one kind of experience potion into heroes or partners.
class ItemMedicineUsePageUI : public Screen<ItemMedicineUsePageUI> {
 public:
    enum ButtonType { avatars, partners };

    void refreashData(uint64_t potionItemId);
    void selectType(int type);

    void initFields() override;
    void refresh() override;

 private:
    void showPotion();
    void fillRow(ExpBarRowUI&, const std::vector<uint64_t>& fighterIds);
    void showFighter(ExpBarUI&, uint64_t fighterId);
    void useMedicine(uint64_t targetId);
    void updateData(uint64_t targetId);

    Popup body{this, "bg"};
    Child<Widget> backdrop{this, "backdrop"};
    Child<Button> closeButton{this, "bg/btnClose"};
    Tabs tabs{this, {"bg/btnAvatar", "bg/btnPartner"}};
    Child<ImageView> potionIcon{this, "bg/medicineIcon"};
    Child<Text> potionCount{this, "bg/amount"};
    Child<Node> moreBelow{this, "bg/shaderDown"};
    Rows<ExpBarRowUI, std::vector<uint64_t>> fighters{this, "bg/tableViewBg", {664, 130}};

    uint64_t potionItemId = 0;
};

// Says that the potions are used up.
class ExpUselessUI : public Screen<ExpUselessUI> {
 public:
    void initFields() override;

 private:
    Child<Widget> backdrop{this, "Panel_1"};
};
