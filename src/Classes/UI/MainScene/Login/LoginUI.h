#pragma once

#include "Classes/UI/MainScene/Login/AccountUI.h"

namespace qd {
struct MessageGameInit;
}

// The town's gate. The player logs in to the platform, sees the chosen server and may pick another, and enters: the
// game server lets them in, the account arrives, and the figure on the quay runs off into the town.
class LoginUI : public Screen<LoginUI> {
 public:
    static void enterScene();  // in place of the running scene
    ~LoginUI() override;

    void lift() override {}
    void initFields() override;
    void onEnter() override;

 private:
    // What the figure does.
    enum class State { none = -1, idle = 0, held = 1, cheering = 3, running = 4 };

    void fitTallWindow();
    void initSpine();
    void listen();
    void play(State);
    void onFigureDone();

    // The platform account.
    void startAccountLogin();
    void platformLogin();
    void askToLogOut();
    void accountLoginOutEvent();
    void DeviceSDKProAccountLoginUIEvent();

    // The server.
    void openServerList();
    void onSelectServer(uint32_t serverId);
    void setServerInfo(uint32_t serverId);
    void showServerControls(bool);
    void setServerControlsTouchable(bool);
    void showAccountName(bool);

    // Entering, in this order.
    void touchEnter(TouchType);
    void enterChosenServer();
    void gameLoginEvent();
    void login();
    void gameInit(const qd::MessageGameInit&);
    void enterMainScene();
    void onMessageError();

    Child<Node> background{this, "imgBg"};
    Child<Node> title{this, "imgTitle"};
    Child<AccountUI> account{this, "nodeAccount"};
    Child<Button> changeServer{this, "btnChangeArea"};
    Child<Text> serverNumber{changeServer, "lbServer"};
    Child<Text> serverName{changeServer, "lbName"};
    Child<Text> serverState{changeServer, "lbState"};
    Child<Button> enter{this, "btnEnter"};
    Child<Button> logout{this, "btnLogout"};
    Child<Text> userName{this, "lbUserName"};

    Node* serverList = nullptr;  // while it is open
    SkeletonNode* figure = nullptr;
    State state = State::none;
    bool showsAccountName = true;  // not with a platform that has its own accounts
    bool hasAccount = false;
};
