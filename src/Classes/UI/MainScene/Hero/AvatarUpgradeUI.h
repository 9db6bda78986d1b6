#pragma once

#include "Classes/UI/MainScene/Growth/ItemIconAmount.h"
#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/MainScene/Growth/attribute_rows.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Tabs.h"

struct GuideEvent;
struct TeamMember;
struct WornPiece;

// Raises the level or the rank of one of the six things that a hero or partner wears.
class AvatarUpgradeUI : public Screen<AvatarUpgradeUI> {
 public:
    void setGameObject(uint64_t ownerId, int position);  // opens on the rank when only that can be raised

    // --- The tutorial ---
    Button* getUpgradeButton() const { return upgradeButton; }
    Widget* getUpRankTab() const { return tabs[1]; }
    void guideUpRankTabClick(GuideEvent*);
    void guideUpgradeClick(GuideEvent*) { upgrade(); }  // the reply completes the step

    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    void chooseRankTab(bool rank);
    void showOwner(const TeamMember&);
    void showSlots(const TeamMember&);
    void showTabs(const WornPiece&);
    void setEquipProps(const WornPiece&);
    void showAttributes(const WornPiece&, bool atMaximum);
    void showPrice(const WornPiece&, bool atMaximum);
    std::string noteOnPiece(const WornPiece&) const;  // why it can't rise
    void celebrateStep();
    void upgrade();
    void request(const WornPiece&) const;

    Popup body{this, "Panel_2"};
    Child<Widget> backdrop{this, "Panel_1"};
    Child<Widget> sheet{this, "Panel_2"};
    Child<Button> closeButton{sheet, "btnClose"};

    Child<Text> ownerName{sheet, "roleName"};
    Child<Text> ownerQuality{sheet, "nameSuffix"};
    Child<Text> ownerType{sheet, "type1"};
    Child<ImageView> ownerHead{sheet, "roleIcon"};
    Child<ImageView> ownerFrame{sheet, "roleFrame"};
    Child<Node> stars[7]{{sheet, "star1/star"}, {sheet, "star2/star"}, {sheet, "star3/star"}, {sheet, "star4/star"},
                         {sheet, "star5/star"}, {sheet, "star6/star"}, {sheet, "star7/star"}};
    Child<WeaponPositionUI> slots[6]{{sheet, "equip1"}, {sheet, "equip2"}, {sheet, "equip3"},
                                     {sheet, "equip4"}, {sheet, "equip5"}, {sheet, "equip6"}};

    Tabs tabs{this, {"Panel_2/btnUpLevel", "Panel_2/btnUpRank"}};
    Child<WeaponPositionUI> chosenSlot{sheet, "selectedEquip"};
    Child<Text> pieceName{sheet, "selectedEquipName"};
    Child<Text> rankNow{sheet, "currentRank"};
    Child<Text> rankNext{sheet, "upRank"};
    Child<Node> rankArrow{sheet, "arrow1"};
    Child<Node> rankLabel{sheet, "uprankLable"};
    Child<Text> levelNow{sheet, "currentLevel"};
    Child<Text> levelNext{sheet, "upLevel"};
    Child<Node> levelArrow{sheet, "arrow2"};
    Child<Node> levelLabel{sheet, "uplevelLabel"};
    Child<PropertyUpUI> rows[4]{{sheet, "prop1"}, {sheet, "prop2"}, {sheet, "prop3"}, {sheet, "prop4"}};

    Child<ItemIconAmount> costs[3]{{sheet, "cost1"}, {sheet, "cost2"}, {sheet, "cost3"}};
    Child<Node> goldIcon{sheet, "Image_269"};
    Child<Text> goldText{sheet, "costGold"};
    Child<Text> maximumText{sheet, "lvmax"};
    Child<Button> upgradeButton{sheet, "btnUpgrade"};
    Child<Node> raiseLevelCaption{upgradeButton, "labellevel"};
    Child<Node> raiseRankCaption{upgradeButton, "labelrank"};
    Child<Node> upgradeDot{upgradeButton, "noticeIcon"};

    uint64_t ownerId = 0;
    int position = 1;
    bool onRankTab = false;
    int64_t goldCost = 0;
};
