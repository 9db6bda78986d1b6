#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
class GameMail;
}

// One mail as a letter, with what is attached below it. Its button takes that, or closes it as read.
class MailInfoUI : public Screen<MailInfoUI> {
 public:
    bool setData(uint64_t mailId);  // false when the mail is gone

    void initFields() override;

 private:
    // The letter is laid out from its foot upwards; each of these answers where it ends.
    float layItems(const qd::GameMail&);
    float layMoney(const qd::GameMail&, float y);
    float layText(const qd::GameMail&, float y);

    const qd::GameMail* mail() const;
    void takeAttachments();
    void closeAsRead();

    Child<Widget> backdrop{this, "Panel_3"};
    Child<Widget> sheet{this, "sheet"};
    Child<Text> title{this, "Text_title"};
    Child<ScrollView> view{this, "ScrollView_2"};
    Child<Node> letter{view, "letter"};
    Child<Text> receiver{letter, "Text_receiver"};
    Child<Text> content{letter, "Text_1_Content"};
    Child<Text> sender{letter, "Text_sender"};
    Child<Node> rule{letter, "Image_Line"};
    Child<Text> attachedCaption{letter, "Text_1"};
    Child<Node> attached{letter, "attached"};
    Child<Node> fade{this, "huangseguangxian_Copy"};
    Child<Button> takeButton{this, "Button_get"};
    Child<Button> closeButton{this, "Button_close"};

    uint64_t mailId = 0;
};
