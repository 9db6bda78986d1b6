#pragma once

#include "Classes/Template/GuildTemplate.h"
#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Widget/AccountInfoUI.h"

class NumericLabel;

// A member in the hall's muster roll. Those above the player's level can be honoured.
class MemberItemUI : public Screen<MemberItemUI> {
 public:
    void refreashData(const qd::GuildMember&);
    void initFields() override;

 private:
    Child<AccountInfoUI> info{this, "memberInfoNode"};
    Child<Text> role{this, "authority"};
    Child<Button> worship{this, "btnWorship"};
    uint64_t accountId = 0;
};

// A board of the fingerpost; the rules of guilds say where it leads.
class GuildFunctionUI : public Screen<GuildFunctionUI> {
 public:
    void setData(const qd::GuildFunction&);
    void initFields() override;

 private:
    Child<Button> board{this, "board"};
    Child<Node> goldWaits{board, "remind"};
    std::string event;
};

// The guild's hall: its banner, the notice, the members, and the ways to everything else.
class GuildMainPanelUI : public Screen<GuildMainPanelUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onGainFocus() override;

 private:
    void askServer();
    void leaveHall();
    void showNotice(Str text);

    GuildTitle title{this, "header/Text-BiaoTi-lianMeng", "header/Text-BiaoTi-Shadow"};
    Child<Node> lanternGlow{this, "lanternGlow"};
    Child<Node> banner{this, "guildInfo"};
    Child<ImageView> badge{banner, "badgeNode/badge"};
    Child<Node> chosen{banner, "badgeNode/choose"};
    Child<Text> guildName{banner, "guildName"};
    Child<LoadingBar> expBar{banner, "expLbBg/expLb"};
    Child<Text> expText{banner, "expLbBg/text"};
    Child<Text> level{banner, "level"};
    Child<Text> guildId{banner, "guildId"};
    Child<Text> memberCount{banner, "member"};
    Child<Text> ending{this, "ending"};
    Child<ScrollView> noticeView{this, "noticeView"};
    Child<Text> notice{noticeView, "notice"};
    Child<Button> managerButton{this, "btnManager"};
    Child<Node> applicantsWait{managerButton, "remind"};
    Child<Button> logButton{this, "btnLog"};
    Child<Node> membersUp{this, "memberBg/up"};
    Child<Node> membersDown{this, "memberBg/down"};
    Child<Node> functionsUp{this, "functionBg/up"};
    Child<Node> functionsDown{this, "functionBg/down"};
    Child<Node> resource{this, "header/resourceNode"};
    Child<Node> resourcePlace{resource, "sprite0"};
    Child<Widget> resourcePlate{resource, "touch"};
    NumericLabel* active = nullptr;
    Rows<MemberItemUI, qd::GuildMember> members{this, "memberBg/memberTabBg", {620, 66}};
    Rows<GuildFunctionUI, qd::GuildFunction> functions{this, "functionBg/functionTabBg", {225, 66}};

    bool infoRequestPending = false;
    bool membersRequestPending = false;
    bool followsMembers = false;
};
