#pragma once

#include <vector>

#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

// Five portraits side by side. Those that are still locked are grey.
class AccountIconRowUI : public Screen<AccountIconRowUI> {
 public:
    static constexpr size_t places = 5;

    void setFaces(const std::vector<uint32_t>& faceIds, Fn<uint32_t> tapped);

 private:
    struct Place {
        Child<Widget> panel;
        Child<ImageView> portrait{panel, "portrait"};
        Child<Node> lock{panel, "lock"};
        Child<Node> inUse{panel, "inUse"};
    };
    static void showFace(Place&, uint32_t faceId);

    Place faces[places]{{{this, "face1"}}, {{this, "face2"}}, {{this, "face3"}}, {{this, "face4"}}, {{this, "face5"}}};
};

// All portraits of the game, the unlocked ones first. A tap chooses one, or tells how to get it.
class AccountIconChooseUI : public Screen<AccountIconChooseUI> {
 public:
    void initFields() override;
    void refresh() override;

 private:
    void choose(uint32_t faceId);

    Child<Widget> backdrop{this, "Panel_1"};
    Popup body{this, "Panel_4", 0.5f};
    Child<Button> closeButton{this, "Panel_4/btnClose"};
    Rows<AccountIconRowUI, std::vector<uint32_t>> grid{this, "Panel_4/Image_514/grid", {528, 100}};
};
