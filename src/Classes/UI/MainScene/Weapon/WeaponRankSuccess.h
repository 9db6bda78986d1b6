#pragma once

#include "Classes/UI/MainScene/Growth/attribute_rows.h"
#include "Classes/UI/MainScene/Weapon/WeaponEffect.h"
#include "Classes/UI/Widget/StarUI.h"
#include "core/attribute_map.h"

struct WeaponSheet;

// Celebrates a weapon's new rank with the effects that it brings, or its new star with the attributes that rose. A tap
// anywhere closes it.
class WeaponRankSuccess : public Screen<WeaponRankSuccess> {
 public:
    enum Mode { rankUp = 1, starUp };
    Mode mode = rankUp;

    // After the mode. Each ignores an id of another kind.
    void setAvatarWeaponData(uint64_t weaponId);
    void setPartnerWeaponData(uint64_t partnerId);

    void initFields() override;
    void onEnter() override;

 private:
    void showWeapon(const WeaponSheet&);
    void showEffects(const WeaponSheet&);
    void showAttributes(const qd::AttributeMap& old, const qd::AttributeMap& now);

    Child<Widget> backdrop{this, "bgPanel"};
    Child<Node> light{this, "light"};
    Child<Node> banner{this, "banner"};
    Child<Node> rankTitle{this, "titleRank"};
    Child<Node> starTitle{this, "titleStar"};
    Child<WeaponIconUI> before{this, "left"};
    Child<WeaponIconUI> after{this, "right"};
    Child<Node> arrow{this, "jiantou"};
    Child<StarUI> starsBefore{this, "star1"};
    Child<StarUI> starsAfter{this, "star2"};
    Child<WeaponEffect> effectIcon{this, "effect"};
    Child<Text> effectText{this, "txt"};
    Child<Node> attributes{this, "attrNode"};
    Child<PropertyUpRank> rows[4]{
        {attributes, "attr1"}, {attributes, "attr2"}, {attributes, "attr3"}, {attributes, "attr4"}};
    float iconsY = 0;
};
