#pragma once

#include "Classes/UI/MainScene/Mail/MailItemUI.h"
#include "Classes/UI/Rows.h"

// The player's mails, the newest first, in two tabs: the town's and the guild's. A tap on one opens it.
class MailBoxUI : public Screen<MailBoxUI> {
 public:
    void initFields() override;
    void refresh() override;
    void show() override { replaceShow(); }

 private:
    struct Tab {
        int type;  // of its mails
        Child<Button> button;
        Child<Node> unreadMark;
        Child<Node> plainLook{button, "state1"};
        Child<Node> chosenLook{button, "state2"};
    };
    void openTab(int type);

    Child<Widget> backdrop{this, "Panel_bg"};
    Child<Widget> sheet{this, "sheet"};
    Child<Button> closeButton{this, "btnClose"};
    Tab tabs[2]{{1, {this, "Button_System"}, {this, "tixing"}}, {2, {this, "Button_Guild"}, {this, "tixing1"}}};
    Child<Node> emptyNote{this, "image-BaiKuang"};
    Child<Node> fade{this, "image-JianBian-bai"};
    Rows<MailItemUI> mails{this, "Panel_view", {445, 106}};

    int openType = 1;
};
