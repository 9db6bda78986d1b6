#pragma once

#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Popup.h"

// What the leader and the officers can do. Only the leader writes to all, and ends the guild.
class GuildManageUI : public Screen<GuildManageUI> {
 public:
    void initFields() override;
    void refresh() override;

 private:
    void tapForLeader(Button*, Fn<> act);
    void askToDismiss();

    Child<Widget> backdrop{this, "panel"};
    Child<Widget> body{this, "bg"};
    Popup popup{this, "bg", 0.5f};
    Child<Button> applicationsButton{body, "btnJoinManage"};
    Child<Node> applicantsWait{applicationsButton, "remind"};
    Child<Button> membersButton{body, "btnMemberMng"};
    Child<Button> noticeButton{body, "btnChangeNotice"};
    Child<Button> settingsButton{body, "btnGuildOption"};
    Child<Button> rewardButton{body, "btnReward"};
    Child<Button> mailButton{body, "btnSendMail"};
    Child<Button> dismissButton{body, "btnDismiss"};
    Child<Button> cancelButton{body, "btnCancel"};
    Child<Node> timeCaption{body, "timeTxt"};
    Child<Text> time{body, "time"};
};
