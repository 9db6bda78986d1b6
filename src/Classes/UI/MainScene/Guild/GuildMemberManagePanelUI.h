// Lists of people for the leader and the officers: the members, and those who would like to be.
#pragma once

#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"
#include "Classes/UI/Widget/AccountInfoUI.h"

// What stands at the end of a person's row.
enum class MemberMngItemUIType { application = 1, lastLogin = 2, activity = 3, stageActivity = 4 };

class MemberManageItemUI : public Screen<MemberManageItemUI> {
 public:
    void refreashData(const qd::GuildMember&, MemberMngItemUIType);
    static std::string getTimeStr(int64_t seconds);  // "Today 18:30", or so many days ago
    void initFields() override;

 private:
    // A number and its unit right behind it.
    struct Count {
        void show(uint64_t value);
        Child<Node> panel;
        Child<Text> number;
        Child<Text> unit{panel, "txt2"};
    };

    Child<AccountInfoUI> info{this, "memberInfoNode"};
    Child<Text> role{this, "authority"};
    Child<Node> managePanel{this, "managePanel"};
    Child<Button> agreeButton{managePanel, "btnAgree"};
    Child<Button> refuseButton{managePanel, "btnRefuse"};
    Child<Node> lastLoginPanel{this, "lastLineTimePanel"};
    Child<Text> lastLogin{lastLoginPanel, "time"};
    Count activity{{this, "activePanel"}, {this, "activePanel/active"}};
    Count stageActivity{{this, "TDCountPanel"}, {this, "TDCountPanel/TDCount"}};
    uint64_t accountId = 0;
};

// All members with one column, by which they are sorted. A tap on one leads to the roles.
class GuildMemberManagePanelUI : public Screen<GuildMemberManagePanelUI> {
 public:
    void setMemberManageUIType(MemberMngItemUIType type);
    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    std::vector<qd::GuildMember> inOrder(qd::GameGuild&) const;

    Popup popup{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Widget> sheet{this, "bg/background"};
    GuildTitle title{this, "bg/Text-BiaoTi-chengYuanGuanLi", "bg/Text-BiaoTi-Shadow"};
    Child<Text> memberCount{this, "bg/memberCount"};
    Tabs tabs{this, {"bg/btnLineTime", "bg/btnActive", "bg/btnTDCount"}};
    Child<Node> up{this, "bg/up"};
    Child<Node> down{this, "bg/down"};
    Rows<MemberManageItemUI, qd::GuildMember> members{this, "bg/tableViewBg", {650, 66}};
};

// Who asks to join, with a yes and a no for each.
class GuildApplyPanelUI : public Screen<GuildApplyPanelUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    Popup popup{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Widget> body{this, "bg"};
    GuildTitle title{this, "bg/Text-BiaoTi-ruHuiShenQing", "bg/Text-BiaoTi-Shadow"};
    Child<Text> memberCount{this, "bg/memberCount"};
    Child<Text> nobody{this, "bg/txtNull"};
    Child<Node> up{this, "bg/up"};
    Child<Node> down{this, "bg/down"};
    Rows<MemberManageItemUI, qd::GuildMember> applicants{this, "bg/tableViewBg", {655, 76}};
};
