#pragma once

#include "Classes/UI/MainScene/Growth/attribute_rows.h"
#include "Classes/UI/MainScene/Weapon/UpdatePanel.h"
#include "Classes/UI/MainScene/Weapon/WeaponEffect.h"
#include "Classes/UI/Widget/StarUI.h"

struct WeaponSheet;

// The workbench, for the weapons of heroes and of partners alike: the weapon under the lamp, its effects on the pipe,
// now and next on the blueprint, and the kinds of work in the drawers.
class WeaponBench : public KLWidget {
 public:
    void setOprationType(PartnerWeaponOperationType);

    void initFields() override;
    void onGainFocus() override;

 protected:
    using Operation = PartnerWeaponOperationType;
    struct AttributeLine {
        std::string name;
        std::string value;
        std::string gain;
    };

    virtual void operate() = 0;

    // The format is that of a level's label.
    void showWeapon(const WeaponSheet&, Str frame, bool canGrow);
    void showAttributes(const std::vector<AttributeLine>&);
    void celebrateLevel();
    void celebrateResult(Operation, uint64_t weaponOrPartnerId);

    Child<Widget> view{this, "panelUserView"};
    Child<UpdatePanel> panel{view, "levelUpPanel"};
    Operation operation = Operation::level;

 private:
    void showRankLine(int rank, bool canGrow);
    void explain(WeaponEffect&, bool on);

    Child<Node> beam{this, "noAdjust_beam"};
    Child<SpecialWeaponPositionUI> slot{this, "ProjectNode_365"};
    Child<Widget> bench{view, "bench"};
    Child<Text> nameText{view, "txtName"};
    Child<ImageView> damageTypeIcon{view, "Image_614"};
    Child<StarUI> stars{view, "star"};
    Child<Text> rankText{view, "imgRank"};
    Child<Text> nextRankText{view, "imgRank2"};
    Child<Node> nextRankBack{view, "imgRankBg"};
    Child<Text> levelText{view, "txtLevel"};
    Child<Text> nextLevelText{view, "txtLevel2"};
    Child<Node> nextLevelBack{view, "imgRankBg2"};
    Child<WeaponUpAttr> attrRows[8]{{view, "progress1"}, {view, "progress2"}, {view, "progress3"}, {view, "progress4"},
                                    {view, "progress5"}, {view, "progress6"}, {view, "progress7"}, {view, "progress8"}};
    Child<WeaponEffect> effects[3]{{view, "effect1"}, {view, "effect2"}, {view, "effect3"}};
    Child<Node> effectTips{view, "effectTips"};
    Child<Text> tipName{effectTips, "txtName"};
    Child<Text> tipText{effectTips, "txtDesc"};

    bool justRanked = false;  // until the result has closed, and a moment longer
};
