#pragma once

#include "Classes/UI/Screen.h"
#include "account/chat/GameChatMsg.h"

class NumericLabel;

// One message: who said it and when, beside the portrait, and the text wrapped in its bubble. A private one that the
// player has sent names whom it went to instead.
class ChatMsgUI : public Screen<ChatMsgUI> {
 public:
    Fn<> clicked;

    void refreashData(const qd::GameChatMsg*);

    static float getCellHeight(Str text);  // of a row with this text

    void initFields() override;

 private:
    void showRole(int guildAuthority);
    void layOut(Str content);

    Child<ImageView> bubble{this, "bg"};
    Child<Node> portraitFrame{this, "iconFrame"};
    Child<ImageView> portraitRing{portraitFrame, "ring"};
    Child<ImageView> portrait{portraitFrame, "icon"};
    Child<Node> vipPlace{this, "vip"};
    Child<Node> levelBadge{bubble, "levelBg"};
    Child<Node> levelPlace{levelBadge, "level"};
    Child<Text> sentTo{this, "txtSend"};
    Child<Text> role{bubble, "txtAuthority"};
    Child<Text> name{bubble, "name"};
    Child<Text> time{bubble, "time"};
    NumericLabel* vip = nullptr;
    NumericLabel* level = nullptr;
    Text* content = nullptr;
};
