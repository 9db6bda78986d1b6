#pragma once

#include "Classes/UI/Screen.h"

enum class DisConnectType {
    timeOut = 1,
    noNetwork = 2,
    socketClosed = 3,  // the connection of a match against another player
    socketFailed = 4,
    notSaved = 5,  // the server answers, but can't write
    noServer = 6   // it can't be started
};

// Tells over whatever scene is running that a request or a connection failed, and offers the way on: to send the last
// request again, or to leave the match.
class DisconnectUI : public Screen<DisconnectUI> {
 public:
    static void showUI(DisConnectType, Str reason = "");  // the last two have no text of their own
    static inline std::string whyNoServer;                // "" while there is one

    void initFields() override;

 private:
    static DisconnectUI* offerToResend(const Scene&);  // null: none is open
    void setType(DisConnectType, Str reason);
    void fitSheet();
    void confirm();

    // Several dialogs may lie over each other: all act on the newest failure.
    static inline DisConnectType lastType = DisConnectType::timeOut;

    Child<Widget> sheet{this, "sheet"};
    Child<Node> plate{this, "plate"};
    Child<Text> title{this, "lbTitle"};
    Child<Text> content{this, "lbContent"};
    Child<Button> connect{this, "btnConnect"};
    DisConnectType type = DisConnectType::timeOut;
    bool confirmed = false;
};
