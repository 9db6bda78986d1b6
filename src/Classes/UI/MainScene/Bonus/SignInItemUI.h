#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

// A day of the watch book: a stamp, around its own 0,0.
class SignInItemUI : public Screen<SignInItemUI> {
 public:
    void setId(int day) { id = day; }
    int getId() const { return id; }

    void setItemData(uint32_t itemId, int count) { reward->setItem(itemId, count); }
    void setMoneyData(uint32_t type, int count) { reward->setMoney(type, count); }
    void setFrameIcon(Str picture) { reward->setFrameIcon(picture); }
    void setDouble(int vipLevel);  // from which the day pays twice; -1: it never does

    void setOrtherDay();       // signed earlier
    void setCompleteReward();  // today, and done
    void setGetVipReward();    // today, and the VIP part is open
    void setCanSignIn();       // today's turn
    void setCantSignIn();      // later

    Fn<SignInItemUI&> tapped;  // while it is lit; else a press describes the reward

    void initFields() override;

 private:
    void showState(bool isToday, bool isSigned, bool isHalf);
    void light(bool on);

    Child<Widget> area{this, "area"};
    Child<Node> plainLook{this, "bg"};
    Child<Node> todaysLook{this, "bg2"};
    Child<ItemButtonUI> reward{this, "item"};
    Child<Node> signedMark{this, "tixing"};
    Child<Node> onceMore{this, "continue"};
    Child<Node> ribbon{this, "vip_bg"};
    Child<ImageView> digits[2]{{ribbon, "text_1"}, {ribbon, "text_2"}};
    Child<Node> twice{ribbon, "text_double"};
    Vec2 twicePlace;

    int id = 0;
    bool isLit = false;
};

// Five days.
class SignInRow : public Screen<SignInRow> {
 public:
    Child<SignInItemUI> days[5]{{this, "day1"}, {this, "day2"}, {this, "day3"}, {this, "day4"}, {this, "day5"}};
};
