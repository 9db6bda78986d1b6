#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "proto/account_records.h"

class NumericLabel;

// One of those whom the player doesn't want to hear.
class ChatBlacklistInformationUI : public Screen<ChatBlacklistInformationUI> {
 public:
    void refreashData(const qd::BlacklistTmp&);

    void initFields() override;

 private:
    Child<Node> row{this, "bg"};
    Child<ImageView> portrait{row, "icon"};
    Child<Node> vipPlace{row, "vip"};
    Child<Node> levelPlace{row, "lvl"};
    Child<Text> name{row, "name"};
    Child<Button> unblock{row, "btnRemove"};
    NumericLabel* vip = nullptr;
    NumericLabel* level = nullptr;

    qd::Id player = 0;
};

// All of them.
class ChatBlacklistPanelUI : public Screen<ChatBlacklistPanelUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onGainFocus() override {}

 private:
    Popup body{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "night"};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<Node> nobody{this, "bg/empty"};
    Rows<ChatBlacklistInformationUI, qd::BlacklistTmp> players{this, "bg/tableViewBg", {452, 90}};
};
