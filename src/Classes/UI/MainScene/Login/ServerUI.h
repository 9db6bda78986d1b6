#pragma once

#include "Classes/UI/MainScene/Login/server_rows.h"
#include "Classes/UI/Rows.h"

// The list of servers. Its tabs stand on the left: the player's roles, the recommended servers, and all servers ten to
// a page. It ends with "selectServer", also when the player only closes it; the login screen then takes it away.
class ServerUI : public Screen<ServerUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    // A tab is one of these, or a page's number.
    static constexpr int myServers = -1;
    static constexpr int recommended = -2;

    void addBoxes();
    void open(int newTab);
    void openPage(int page);
    void showTabs();
    void showRoles();
    void showServerList(const std::vector<uint32_t>& ids, Str heading);

    Child<Widget> backdrop{this, "backdrop"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Text> lastCaption{this, "lbLastLogin"};
    Child<ServerInfoUI> lastServer{this, "nodeLastLogin"};

    Child<ServerItemUI> myTab{this, "nodeMyServer"};
    Child<ServerItemUI> recommendedTab{this, "nodeRecommend"};
    Rows<ServerItemUI, int> pageTabs{this, "imgList/pages", {260, 50}};
    int tab = recommended;

    Child<Text> title{this, "lbTitle"};
    Child<Node> content{this, "imgSubList"};
    Rows<AccountRowUI, std::vector<uint32_t>> roles{this, "imgSubList/roles", {170, 200}};
    std::array<ServerInfoUI*, 10> boxes{};
};
