#pragma once

#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"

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
    enum Page { joining, founding, finding };
    void openPage(Page);
    void setBadgeId(uint32_t id);
    void found();
    void search();
    void showGuilds(const qd::MessageRandomListGuild&);
    void showFound(const qd::MessageGetInfoGuild&);

    GuildTitle title{this, "header/Text-BiaoTi-lianMeng", "header/Text-BiaoTi-Shadow"};
    Tabs tabs{this, {"btnJoin", "btnCreate", "btnFind"}};
    Child<Node> joinPage{this, "joinPanel"};
    Child<Node> createPage{this, "createPanel"};
    Child<Node> findPage{this, "findGuild"};
    Child<Node> up{joinPage, "up"};
    Child<Node> down{joinPage, "down"};
    Rows<GuildItemUI, qd::GuildTmp> guilds{this, "joinPanel/tableViewBg", {851, 83}};
    Child<TextField> nameField{createPage, "slot/textField"};
    Child<ImageView> badge{createPage, "guildIcon/badge"};
    Child<Button> badgeButton{createPage, "btnChangeBadge"};
    Child<Text> price{createPage, "superMoney"};
    Child<Button> createButton{createPage, "btnCreate"};
    Child<TextField> searchField{findPage, "slot/textField"};
    Child<GuildItemUI> foundRow{findPage, "guildItem"};
    Child<Button> findButton{findPage, "btnFind"};

    bool drawsAnew = false;  // the list, as its tab has been tapped once more
    uint32_t badgeId = 1;
    qd::GuildTmp foundGuild;
};
