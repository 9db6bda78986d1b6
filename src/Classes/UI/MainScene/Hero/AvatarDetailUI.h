#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Tabs.h"

class Column;
struct TeamMember;

// All values of a hero or partner: what a level adds at the present star, then the attributes by group. A hero's tabs
// put the one or the other weapon into the hand, where it stays.
class AvatarDetailUI : public Screen<AvatarDetailUI> {
 public:
    void setGameObject(uint64_t id);

    void initFields() override;

 private:
    void chooseWeapon(bool isPrivate);
    void setPrivate(bool isPrivate);
    void setProps();
    void addPower(Column&, const TeamMember&);
    void addStarGrowth(Column&, const TeamMember&);
    void addAttributeGroups(Column&, const TeamMember&);
    // The heading stands before the first row of its group.
    void addRow(Column&, std::string& heading, Str caption, const Text* captionColour, Str value);
    void addRemark(Column&, Str remark);

    Popup body{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "Panel_1"};
    Child<Widget> sheet{this, "bg"};
    Child<Button> closeButton{sheet, "btnClose"};
    Child<Text> descriptionText{sheet, "partnerdescription"};
    Child<ScrollView> list{sheet, "Image_6/ScrollView_1"};
    Tabs weapons{this, {"bg/btnPrivate", "bg/btnGenral"}};
    Child<Node> heroParts[3]{{sheet, "avatarLabel"}, {sheet, "avatarproperty"}, {sheet, "Panel_3"}};
    Child<Node> partnerParts[2]{{sheet, "partnerLabel"}, {sheet, "partnerproperty"}};

    // Never shown: rows copy their words and looks.
    Child<Node> styles{this, "Node_15"};
    Child<Text> growthCaptions[10]{{styles, "powertxt"},       {styles, "agiletxt"},   {styles, "intelligencetxt"},
                                   {styles, "maintxt"},        {styles, "damagetxt"},  {styles, "maxhptxt"},
                                   {styles, "txtarmor"},       {styles, "txtreisist"}, {styles, "txtsunderArmor"},
                                   {styles, "txtsunderResist"}};
    Child<Text> headingStyle{styles, "growupProp"};
    Child<Text> captionStyle{styles, "maintxt"};
    Child<Text> separator{styles, "txtProp"};
    Child<Text> valueStyle{styles, "powerrate"};

    uint64_t shownId = 0;
};
