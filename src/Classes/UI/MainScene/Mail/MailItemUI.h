#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
class GameMail;
}

// A row of the mail box: title, sender and day, beside the first thing attached or else an envelope.
class MailItemUI : public Screen<MailItemUI> {
 public:
    void setData(const qd::GameMail*);
    static std::string dayInUtc(uint64_t time);  // "2027-1-2"

 private:
    void showPicture(const qd::GameMail&);

    Child<Text> title{this, "Text_Title"};
    Child<Text> sender{this, "Text_sender"};
    Child<Text> day{this, "text_sendTime"};
    Child<Node> newMark{this, "tingxing"};
    Child<Node> sealedEnvelope{this, "Image_2"};
    Child<Node> openEnvelope{this, "Image_1"};
    Child<ImageView> moneyIcon{this, "jingyanyaoshui"};
    Child<Node> itemPlace{this, "monster_choose"};
};
