#pragma once

#include <array>

#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"
#include "world/instance/BattleEntranceData.h"

struct GuideEvent;

// Three heads of the team's list.
class HeadRowUI : public Screen<HeadRowUI> {
 public:
    Child<HeadButton> heads[3]{{this, "head0"}, {this, "head1"}, {this, "head2"}};
    Child<Text> names[3]{{this, "name0"}, {this, "name1"}, {this, "name2"}};
};

// The door to every battle: the player picks a hero, up to four partners and, on a second page, a set of chips. "Go"
// saves the team and lets the battle's entrance rule ask the server; when the battle stands, the loading begins.
class StageAvatarChooseUI : public Screen<StageAvatarChooseUI> {
 public:
    enum ListType { avatars, partners };

    void setBattleEntranceData(const qd::BattleEntranceData& battle) { entranceData = battle; }  // before show()

    // --- The tutorial ---
    Button* getConfirmButton() const { return confirmButton; }
    Widget* getPartnerTab() const { return lists[partners]; }
    int getCurrentListType() const { return lists.getOpen(); }
    HeadButton* getHeadButtonByTmplId(uint32_t tmplId) const;  // null while it is out of sight
    void guidePartnerTabClick(GuideEvent*);
    void guideHeadButton(HeadButton*, GuideEvent*);
    void guideConfirmClick(GuideEvent*);

    void initFields() override;
    void onEnter() override;
    void update(float) override;

 protected:
    // --- What a try-out does otherwise ---
    virtual void switchTeam();
    virtual std::vector<qd::Id> listAvatars() const;
    virtual qd::Id firstAvatar() const;
    virtual bool mayToggleAvatar(qd::Id) const;
    virtual bool isTeamChanged() const;
    virtual void saveAndEnter();
    void delayClick();
    void enterBattle();

    qd::BattleEntranceData entranceData;
    qd::Id chosenAvatar = 0;
    std::array<qd::Id, 4> slotPartners{};

 private:
    // Choosing.
    void refreshChooseData();
    void showList(int type);
    void fillRow(HeadRowUI&, const std::vector<qd::Id>& fighters);
    bool isChosen(qd::Id fighter) const;
    void toggle(qd::Id fighter);
    void onHeadButtonClick(const HeadButton&);
    void onClickChipGroup(int group);
    void refreshChipGroupData();

    // The boat.
    void setAvatar(qd::Id);  // 0: nobody
    void setPartner(qd::Id, int slot);
    int slotOf(qd::Id partner) const;  // -1: in none; 0 finds the first free one
    void showPower(int power);
    void showStar();  // that asks for somebody in the boat

    // Going on, and back.
    void showChipPage(bool);
    void refreshBtnConfirm();
    bool choosesChipsNext() const;
    bool hasAvatarOrSaysSo() const;
    void onClickBtnSelectAvatar();
    void onClickBtnEnterStage();
    void onConfirmClick();
    void goBack();
    std::vector<std::string> partnerIds() const;
    void keepTeam();

    Child<Button> returnButton{this, "ProjectNode_3/btnReturn"};
    Child<Button> confirmButton{this, "btnConfirm"};
    Child<Text> confirmCaption{confirmButton, "txt"};

    Child<Text> countdown{this, "guildRaidCountdown", false};  // a try-out has none

    Child<Node> rolePage{this, "panelRole"};
    Tabs lists{this, {"panelRole/btnAvartar", "panelRole/btnPartner"}};
    Child<Node> noPartnerNote{rolePage, "txtNoPartner"};
    Child<Node> moreBelow{this, "panelRole/moreBelow"};
    Rows<HeadRowUI, std::vector<qd::Id>> heads{this, "panelRole/panelRole", {315, 132}};

    Child<Node> chipPage{this, "panelChip"};
    Child<HeadButton> chipGroups[3]{{chipPage, "group1"}, {chipPage, "group2"}, {chipPage, "group3"}};

    Child<Node> boat{this, "panelShow"};
    Child<Node> avatarNode{boat, "avatar"};
    Child<Button> firstCrewName{boat, "gname1"};
    Child<Node> secondCrewName{boat, "gname2"};
    Child<Node> partnerSlotNodes[4]{{boat, "partner1"}, {boat, "partner2"}, {boat, "partner3"}, {boat, "partner4"}};
    Child<Node> sail{boat, "imgPowerBg"};
    Child<Text> powerOwner{sail, "lbPower"};
    Child<Text> powerText{sail, "txtPower"};
    Child<Node> stars[2]{{this, "starOff", false}, {this, "starOn", false}};

    std::vector<qd::Id> avatarList;
    std::vector<qd::Id> partnerList;
    int slotCount = 2;
    int chipGroup = -1;  // none
    bool busy = false;   // the server is being asked
    bool sails = false;  // as soon as it has the changed team
};
