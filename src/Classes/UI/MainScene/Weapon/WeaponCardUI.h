#pragma once

#include <vector>

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/StarUI.h"
#include "proto/records.h"

namespace qd {
struct WeaponTemplate;
}

// Celebrates the weapons that the player has just got, one after the other. A tap anywhere goes on, and closes it after
// the last.
class WeaponCardUI : public Screen<WeaponCardUI> {
 public:
    void refreshCardInfo(const std::vector<qd::WeaponCardResult>&);  // from the first; without any it hides
    std::string closeEventName;                                      // raised after the last, unless it is empty

    void initFields() override;
    void onEnter() override;

 private:
    void refreshCardInfo(float);
    void showWeapon(const qd::WeaponTemplate&);
    void showEffects(const qd::WeaponTemplate&);
    void goOn();

    Child<ImageView> background{this, "imgBg"};
    Child<Widget> tapArea{this, "panelShade"};
    Child<Node> light{this, "lightSpineNode"};
    Child<ImageView> title{this, "imgTitle"};
    Child<Node> weaponHolder{this, "weapon/spineWeapon"};
    Child<Text> nameText{this, "txtName"};
    Child<ImageView> rankBadge{this, "imgRank"};
    Child<StarUI> stars{this, "star"};
    Child<Node> effects[3]{{this, "effect1"}, {this, "effect2"}, {this, "effect3"}};
    Child<ImageView> effectIcons[3]{{effects[0], "icon"}, {effects[1], "icon"}, {effects[2], "icon"}};
    Child<Text> pieceCount{this, "txtPiece1"};
    Child<Text> pieceNote{this, "txtPiece2"};

    std::vector<qd::WeaponCardResult> results;
    size_t index = 0;
};
