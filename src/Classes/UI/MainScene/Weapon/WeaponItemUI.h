#pragma once

#include "Classes/UI/MainScene/Weapon/WeaponEffect.h"
#include "Classes/UI/Widget/StarUI.h"

struct GuideEvent;
struct WeaponSheet;

namespace qd {
class GameWeapon;
}

// A weapon in the wardrobe, with the ways to the workbench and to the armoury.
class WeaponItemUI : public Screen<WeaponItemUI> {
 public:
    void setGameWeapon(const qd::GameWeapon*, uint64_t heroId);  // null: the empty place of a second weapon
    void setPartnerWeapon(uint64_t partnerId);

    // --- The tutorial ---
    Button* getUpButton() const { return upButton; }
    Button* getEquipWeapon() const { return equipButton; }
    void guideUpButton(GuideEvent*);
    void guideEquipWeapon(GuideEvent*);

    void initFields() override;
    void refresh() override;

 private:
    void showWeapon(const WeaponSheet&, bool canGrow);
    void setNullWeapon();
    void setIsGeneral(bool general);
    void showDetails(bool show);
    void onTouchBtnUp() const;
    void onTouchBtnChange() const;

    Child<Node> detailsBack{this, "Image_6"};
    Child<Node> generalMark{this, "general"};
    Child<Node> privateMark{this, "private"};
    Child<ImageView> icon{this, "weaponIcon"};
    Child<ImageView> damageTypeIcon{this, "imgDamageType"};
    Child<Text> nameText{this, "txtWeaponName"};
    Child<Text> levelText{this, "txtWeaponLevel"};
    Child<Text> damageTypeText{this, "txtDamageType"};
    Child<Text> damageText{this, "txtDamageValue"};
    Child<Text> secondLabel{this, "secondLabel"};
    Child<Text> secondText{this, "damageASecond"};
    Child<WeaponEffect> effects[3]{{this, "ProjectNode_67"}, {this, "ProjectNode_68"}, {this, "ProjectNode_69"}};
    Child<StarUI> stars{this, "star"};
    Child<Button> upButton{this, "btnUp"};
    Child<Node> dot{upButton, "noticeicon"};
    Child<Button> changeButton{this, "btnChange"};
    Child<Button> equipButton{this, "btnChange_Copy"};
    Child<Node> betterDots[2]{{changeButton, "noticeicon"}, {equipButton, "noticeicon"}};

    uint64_t heroId = 0;
    uint64_t weaponId = 0;
    uint64_t partnerId = 0;
};
