#pragma once

#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "Classes/UI/MainScene/Item/ItemListViewUI.h"
#include "Classes/UI/MainScene/Result/ExpCounter.h"
#include "Classes/UI/MainScene/Result/ResultButtons.h"
#include "account/StageEndMsg.h"

// A won battle: the stars drop, the crew's experience counts up, the salvage pops into its crate.
class WinUI : public Screen<WinUI> {
 public:
    static WinUI* createWithLayout();  // named "StageWin"

    void setInfo(const qd::StageEndMsg&);
    void enbaleAndHideBarrageButton();

    // The items as the crate shows them: what came from a limited kill or by chance stands apart, with its mark.
    static std::vector<ItemListViewUI::Entry> rewardEntries(const qd::StageEndReward&);

    void initFields() override;
    void onEnter() override;
    void update(float) override;

 private:
    struct Condition {
        void show(bool met);
        void hide();

        Child<Text> text;
        Child<Node> lightDot;
        Child<Node> darkDot;
    };
    struct PartnerPennant {
        Child<Node> node;
        Child<HeadButton> head{node, "headButton"};
        Child<Node> stars{node, "starRow/star"};
        ExpCounter exp{node, "level", "partnerExp"};
    };

    void writeComment();
    void announceWeapon(const qd::StageEndReward& reward);
    void setStar(int count);
    void setConditions();
    void setAvatar(const qd::StageEndMsg&);
    void setPartner(const qd::StageEndMsg&);
    void setGold(const qd::StageEndReward&);
    void setAccountExp(const qd::StageEndReward&);
    void setReward(const qd::StageEndReward&);

    Child<Widget> background{this, "background"};
    Child<Node> sun{this, "panel1/lightSpineNode"};
    Child<Node> stars[3]{{this, "panel1/xingxing1"}, {this, "panel1/xingxing2"}, {this, "panel1/xingxing3"}};
    Child<Node> band{this, "panel2"};
    Condition conditions[3]{
        {{band, "txtCondition_1"}, {band, "dotConditionLight_1"}, {band, "dotConditiondark_1"}},
        {{band, "txtCondition_2"}, {band, "dotConditionLight_2"}, {band, "dotConditiondark_2"}},
        {{band, "txtCondition_3"}, {band, "dotConditionLight_3"}, {band, "dotConditiondark_3"}},
    };

    Child<Node> heroPennant{this, "panel3"};
    Child<HeadButton> heroHead{heroPennant, "avatarNode"};
    Child<Text> heroName{heroPennant, "avatarName"};
    Child<Node> heroStars{heroPennant, "starRow/star"};
    ExpCounter heroExp{heroPennant, "avatarLevel", "avatarExp"};
    Child<Node> partnerPennants{this, "panel4"};
    PartnerPennant partners[4]{{{this, "panel4/partnerNode1"}},
                               {{this, "panel4/partnerNode2"}},
                               {{this, "panel4/partnerNode3"}},
                               {{this, "panel4/partnerNode4"}}};

    Child<Node> gains{this, "panel5"};
    Child<Node> goldLabel{gains, "labelGold"};
    Child<Text> goldText{gains, "gold"};
    Child<Node> expLabel{gains, "labelExp"};
    Child<Text> expText{gains, "accountExp"};
    Child<Node> scoreLabel{gains, "labelScore"};
    Child<Text> scoreText{gains, "accountScore"};
    Child<Node> awardsLabel{gains, "labelAwards"};
    Child<Node> rewardAnchor{gains, "rewardPos"};
    Child<Node> fullBagNote{gains, "txt"};
    Child<Text> newWeaponNote{gains, "newWeapon"};

    Child<Button> commentButton{this, "btnComment"};
    ResultButtons buttons{this, true};
};
