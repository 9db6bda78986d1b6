// Pop-ups about one member. They keep the account's id, for each list of members that arrives replaces the records, and
// close when that member is gone.
#pragma once

#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Widget/AccountInfoUI.h"

// Who it is, and how to honour them or talk with them.
class MemberDetailsPanelUI : public Screen<MemberDetailsPanelUI> {
 public:
    bool refreashData(const qd::GuildMember&);  // false when nobody of that account is in the guild any more
    void initFields() override;

 private:
    void honour() const;
    void chat();

    Popup popup{this, "bg", 0.5f};
    Child<Node> body{this, "bg"};
    Child<AccountInfoUI> info{body, "memberInfoNode"};
    Child<Text> role{body, "authority"};
    Child<Text> active{body, "active"};
    Child<Text> unused{body, "txt"};
    Child<Text> time{body, "time"};
    Child<Button> closeButton{body, "btnClose"};
    Child<Button> worshipButton{body, "btnWorship"};
    Child<Button> chatButton{body, "btnChat"};
    uint64_t accountId = 0;
};

// The member's role, and what the leader and the officers can do about it.
class AuthorityPanelUI : public Screen<AuthorityPanelUI> {
 public:
    bool refreashData(const qd::GuildMember&);  // likewise
    void initFields() override;

 private:
    void refreshMember();
    // What can't be taken back has a question.
    void tapFor(Button*, uint8_t newRole, Fn<uint64_t> act, const char* question = nullptr);

    Popup popup{this, "bg", 0.5f};
    Child<Node> body{this, "bg"};
    Child<AccountInfoUI> info{body, "memberInfoNode"};
    Child<Text> role{body, "authority"};
    Child<Button> closeButton{body, "btnClose"};
    Child<Button> appointButton{body, "btnAppointDirector"};
    Child<Button> handOverButton{body, "btnAppointSpeaker"};
    Child<Button> expelButton{body, "btnExpel"};
    Child<Button> demoteButton{body, "btnDemotion"};
    uint64_t accountId = 0;
};
