#pragma once

#include "Classes/UI/MainScene/Login/server_rows.h"
#include "Classes/UI/Rows.h"

// The list of servers: on the left what to list, on the right the player's roles or up to ten servers. It ends with
// "selectServer", also when the player only closes it; the login screen then takes it away.
class ServerUI : public Screen<ServerUI> {
 public:
    void initFields() override;
    void refresh() override;

 private:
    // What the left column has selected: one of these, or a page's number.
    static constexpr int myServers = -1;
    static constexpr int recommended = -2;

    void addBoxes();
    void choose(int entry);
    void select(int entry);
    void showRoles();
    void showRecommended();
    void showServerList(const std::vector<uint32_t>& ids, Str heading);

    Child<Widget> backdrop{this, "backdrop"};
    Child<Widget> sheet{this, "panelClick"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Text> lastCaption{this, "lbLastLogin"};
    Child<ServerInfoUI> lastServer{this, "nodeLastLogin"};
    Child<ServerItemUI> myEntry{this, "nodeMyServer"};
    Child<ServerItemUI> recommendedEntry{this, "nodeRecommend"};
    Child<Text> title{this, "lbTitle"};
    Child<Node> right{this, "imgSubList"};
    Rows<ServerItemUI, int> pages{this, "imgList/pages", {260, 50}};
    Rows<AccountRowUI, size_t> roles{this, "imgSubList/roles", {170, 200}};

    std::array<ServerInfoUI*, 10> boxes{};
    int selected = recommended;
};
