// The team of a try-out. Nothing of it is saved, and the battle needs no server.
#pragma once

#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"

class TryOutTeamUI : public StageAvatarChooseUI {
 public:
    void initFields() override;

 private:
    bool isTeamChanged() const override { return false; }
    void saveAndEnter() override;

    Child<Node> ship{this, "panelShow"};
    Child<Node> bareSail{ship, "imgPowerBg"};
    Child<Node> powerWords[2]{{bareSail, "lbPower"}, {bareSail, "txtPower"}};
};

// The hero is lent and fixed; the player picks the partners.
class StageAvatarProbationChooseUI : public Screen<StageAvatarProbationChooseUI, TryOutTeamUI> {
 public:
    void setAvatarTmplId(int tmplId) { entranceData.probationAvatarTmplId = tmplId; }  // before show()
    void onEnter() override;
    void onExit() override;

 private:
    void switchTeam() override;
    std::vector<qd::Id> listAvatars() const override { return {entranceData.avatarId}; }
    qd::Id firstAvatar() const override { return entranceData.avatarId; }
    bool mayToggleAvatar(qd::Id) const override { return false; }
};

// One of the player's own heroes takes the lent weapon.
class StageAvatarProbationWeaponChooseUI : public Screen<StageAvatarProbationWeaponChooseUI, TryOutTeamUI> {
 public:
    void setWeaponTmplId(int tmplId) { entranceData.probationWeaponTmplId = tmplId; }  // before show()
    void onEnter() override;

 private:
    void switchTeam() override;
    qd::Id firstAvatar() const override { return chosenAvatar; }  // nobody, until the player picks
};
