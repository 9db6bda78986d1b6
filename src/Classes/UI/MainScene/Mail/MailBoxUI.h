#pragma once

#include "Classes/UI/MainScene/Mail/MailItemUI.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"

// The player's mails, the newest first, in two tabs: the town's and the guild's. A tap on one opens it.
class MailBoxUI : public Screen<MailBoxUI> {
 public:
    void initFields() override;
    void refresh() override;
    void show() override { replaceShow(); }

 private:
    Child<Widget> backdrop{this, "Panel_bg"};
    Child<Button> closeButton{this, "btnClose"};
    Tabs tabs{this, {"Button_System", "Button_Guild"}};
    Child<Node> unreadMarks[2]{{this, "tixing"}, {this, "tixing1"}};
    Child<Node> emptyNote{this, "image-BaiKuang"};
    Child<Node> fade{this, "image-JianBian-bai"};
    Rows<MailItemUI> mails{this, "Panel_view", {445, 106}};
};
