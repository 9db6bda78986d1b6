#pragma once

#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

// A strip of the player's heroes, the strongest first. A tap on one tells "ChangeAvatarComplete" and closes it.
class AvatarChooseUI : public Screen<AvatarChooseUI> {
 public:
    void setSelectedAvatar(uint64_t id) { selectedAvatarId = id; }  // before show()

    void initFields() override;
    void refresh() override;

 private:
    Popup body{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Node> leftArrow{this, "bg/left"};
    Child<Node> rightArrow{this, "bg/right"};
    Rows<HeadButton> heads{this, "bg/tableViewBg", {115, 140}, Way::horizontal};

    uint64_t selectedAvatarId = 0;
};
