#pragma once

#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Rows.h"

namespace qd {
struct MessageGetInfoGuild;
struct MessageRandomListGuild;
}  // namespace qd

// A guild that could be joined.
class GuildItemUI : public Screen<GuildItemUI> {
 public:
    void refreashData(const qd::GuildTmp&);
    void initFields() override;

 private:
    void layTextsInLine();

    Child<Text> name{this, "name"};
    Child<Text> level{this, "level"};
    Child<Text> memberCount{this, "memberCount"};
    Child<Text> neededCaption{this, "txtApplyLvl"};
    Child<Text> neededLevel{this, "applyLvl"};
    Child<Text> notice{this, "notice"};
    Child<ImageView> badge{this, "badge/badge"};
    Child<Node> chosen{this, "badge/choose"};
    Child<Button> joinButton{this, "btnJoin"};
    Child<Button> cancelButton{this, "btnCancel"};
    uint64_t guildId = 0;
};

// For a player without a guild: join one, found one, or look for one by its name.
class JoinGuildPanelUI : public Screen<JoinGuildPanelUI> {
 public:
    void initFields() override;
    void onEnter() override;
    void switchJoinPanel();
    void switchCreatePanel();
    void switchFindPanel();

 private:
    struct Tab {
        Child<Button> button;
        Child<Node> page;
        Child<Node> mark{button, "choose"};
        Child<Text> caption{button, "txt"};
    };
    void openPage(const Tab&);
    void setBadgeId(uint32_t id);
    void found();
    void search();
    void showGuilds(const qd::MessageRandomListGuild&);
    void showFound(const qd::MessageGetInfoGuild&);

    GuildTitle title{this, "header/Text-BiaoTi-lianMeng", "header/Text-BiaoTi-Shadow"};
    Tab joinTab{{this, "btnJoin"}, {this, "joinPanel"}};
    Tab createTab{{this, "btnCreate"}, {this, "createPanel"}};
    Tab findTab{{this, "btnFind"}, {this, "findGuild"}};
    Child<Node> up{joinTab.page, "up"};
    Child<Node> down{joinTab.page, "down"};
    Rows<GuildItemUI, qd::GuildTmp> guilds{this, "joinPanel/tableViewBg", {851, 83}};
    Child<TextField> nameField{createTab.page, "slot/textField"};
    Child<ImageView> badge{createTab.page, "guildIcon/badge"};
    Child<Button> badgeButton{createTab.page, "btnChangeBadge"};
    Child<Text> price{createTab.page, "superMoney"};
    Child<Button> createButton{createTab.page, "btnCreate"};
    Child<TextField> searchField{findTab.page, "slot/textField"};
    Child<GuildItemUI> foundRow{findTab.page, "guildItem"};
    Child<Button> findButton{findTab.page, "btnFind"};

    bool drawsAnew = false;  // the list, as its tab has been tapped once more
    uint32_t badgeId = 1;
    qd::GuildTmp foundGuild;
};
