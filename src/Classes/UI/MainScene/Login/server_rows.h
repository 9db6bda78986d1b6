// The small widgets of the list of servers.
#pragma once

#include <array>

#include "Classes/UI/Screen.h"

// Writes a server's number, name and state in the state's colour; nothing for one that isn't known.
void showServer(uint32_t serverId, Text* number, Text* name, Text* state = nullptr);

// "1 to 10"
std::string pageCaption(int page);

// A tab of the left column: the player's servers, the recommended ones, or a page of all.
class ServerItemUI : public Screen<ServerItemUI> {
 public:
    Fn<> chosen;  // by a tap, unless it is selected already

    void setHeading(Str textKey);
    void setPage(int page);
    void setSelected(bool selected) { highlight->setVisible(selected); }

    void initFields() override;

 private:
    Child<Node> highlight{this, "imgBg"};
    Child<Text> caption{this, "lbServer"};
};

// One server. A tap selects it, unless it is closed.
class ServerInfoUI : public Screen<ServerInfoUI> {
 public:
    void setData(uint32_t id);
    void hideLine() { line->setVisible(false); }

    void initFields() override;

 private:
    void touched(TouchType);

    Child<Node> highlight{this, "imgBg"};
    Child<Text> number{this, "lbServer"};
    Child<Text> name{this, "lbName"};
    Child<Text> state{this, "lbState"};
    Child<Node> isNew{this, "imgNew"};
    Child<Node> line{this, "imgLine"};
    uint32_t serverId = 0;
};

// The player's role on one server. A tap selects that server.
class AccountHeadUI : public Screen<AccountHeadUI> {
 public:
    void setData(uint32_t id);  // hidden without a role there

    void initFields() override;

 private:
    Child<Widget> touchArea{this, "panelClick"};
    Child<ImageView> head{this, "imgHead"};
    Child<Text> level{this, "lbLevel"};
    Child<Text> name{this, "lbName"};
    Child<Text> serverNumber{this, "lbServer"};
    Child<Text> serverName{this, "lbServerName"};
    uint32_t serverId = 0;
};

// Roles side by side.
class AccountRowUI : public Screen<AccountRowUI> {
 public:
    static constexpr size_t places = 3;

    void setData(const std::vector<uint32_t>& serverIds);

 private:
    std::array<Child<AccountHeadUI>, places> heads{{{this, "head1"}, {this, "head2"}, {this, "head3"}}};
};
