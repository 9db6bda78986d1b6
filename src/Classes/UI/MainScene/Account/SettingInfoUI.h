#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

struct GuideEvent;
namespace qd {
class GameAccount;
}

// Who the player is: portrait, name, level and guild, and the ways to change them.
class SettingInfoUI : public Screen<SettingInfoUI> {
 public:
    void refreashData() { refresh(); }

    // --- The tutorial ---
    Button* getChangeAccountNameButton() const { return changeName; }
    void guideChangeNameButtonClick(GuideEvent* step);

    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    void showGuild(const qd::GameAccount&);

    Popup body{this, "page"};
    Child<Button> closeButton{this, "page/btnClose"};

    Child<ImageView> portrait{this, "page/accountIconBg/accountIcon"};
    Child<Text> name{this, "page/accountName"};
    Child<Text> level{this, "page/accountLevel"};
    Child<Text> experience{this, "page/accountExp"};
    Child<Text> avatarLevelLimit{this, "page/avatarLevelLimit"};
    Child<Text> accountNumber{this, "page/accountId"};
    Child<Text> guildName{this, "page/faction"};
    Child<Text> guildNumber{this, "page/factionId"};
    Child<Node> noGuild{this, "page/noFaction"};

    Child<Button> changePortrait{this, "page/btnChangeIcon"};
    Child<Button> changeName{this, "page/btnChangeName"};
    Child<Button> joinGuild{this, "page/btnJoinGuild"};
    Child<Button> quitGuild{this, "page/btnQuitGuild"};
    Child<Button> statistics{this, "page/btnStat"};
    Child<Button> settings{this, "page/btnSetting"};
};
