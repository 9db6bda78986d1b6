#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"
#include "proto/chat_messages.h"

class NumericLabel;

// The card of a player who has said something: to talk to in private, or not to hear any more.
class ChatPlayerInformationUI : public Screen<ChatPlayerInformationUI> {
 public:
    void refreashData(const qd::ChatAccountInfo&);

    void initFields() override;

 private:
    Popup body{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "night"};
    Child<Node> card{this, "bg"};
    Child<Button> closeButton{card, "btnClose"};
    Child<ImageView> portrait{card, "icon"};
    Child<Node> vipPlace{card, "vip"};
    Child<Node> levelPlace{card, "level"};
    Child<Text> name{card, "name"};
    Child<Text> guildName{card, "guildName"};
    Child<Button> talk{card, "btnPrivateChat"};
    Child<Button> block{card, "btnAddBlacklist"};
    Child<Button> unblock{card, "btnRemoveBlacklist"};
    NumericLabel* vip = nullptr;
    NumericLabel* level = nullptr;

    qd::ChatAccountInfo player;
};
