#pragma once

#include "Classes/UI/MainScene/Bonus/SignInItemUI.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

struct GuideEvent;
namespace qd {
struct MessageSignInRewardInfo;
}

// The watch book: a calendar whose next day is signed by a tap on it.
class SignInUI : public Screen<SignInUI> {
 public:
    void setSignInData();

    SignInItemUI* getFirstSignInItem() const;
    void guideFirstSignInItem(GuideEvent* step);

    void initFields() override;
    void refresh() override { setSignInData(); }

 private:
    static constexpr int daysInRow = 5;
    static constexpr float rowHeight = 131;

    void showDay(SignInItemUI& widget, int day);
    void sign(int day);
    void turnToToday();

    Child<Widget> backdrop{this, "Panel_1"};
    Popup book{this, "bg", 0.5f};
    Child<Widget> pages{this, "bg/bg1"};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<Button> rulesButton{this, "bg/btnDescript"};
    Child<Text> countText{this, "bg/txtCount"};
    Child<Text> nameShadow{this, "bg/txtNameDown"};
    Child<Text> nameText{this, "bg/txtNameUp"};
    Child<Node> moreAbove{this, "bg/right"};
    Child<Node> moreBelow{this, "bg/left"};
    Rows<SignInRow, int> rows{this, "bg/tableViewParent", {678, rowHeight}};  // by their first day
};

// What a sign-in has brought.
class SignInRewardUI : public Screen<SignInRewardUI> {
 public:
    void setRewardData(const qd::MessageSignInRewardInfo* reply);
    void initFields() override;

 private:
    struct Line {
        Line(const Child<Node>& lines, Str number)
            : name(lines, "txtReward" + number),
              item(lines, "rewardItem" + number),
              amount(lines, "txtAmount" + number) {}
        void show(bool on);

        Child<Text> name;
        Child<ItemButtonUI> item;
        Child<Text> amount;
    };

    void drawTogether();

    Child<Widget> backdrop{this, "Panel_1"};
    Child<Node> rays{this, "rays"};
    Child<Node> sheet{this, "sheet"};
    Child<Button> okButton{this, "Button"};
    Child<Node> doubleCaption{this, "Text_double"};
    Child<Node> vipCaption{this, "Text_VIP"};
    Child<Text> vipLevel{this, "txtVipLevle"};
    Child<Node> lines{this, "lines"};
    Child<Node> plainCaption{lines, "Text_reward"};
    Child<Node> patronCaption{lines, "Text_reward_Copy"};
    Line first{lines, "1"};
    Line second{lines, "2"};
};

// The VIP level that the second part of a day needs.
class SignInHintUI : public Screen<SignInHintUI> {
 public:
    void setVipLevel(Str text) { levelText->setString(text); }
    void initFields() override;

 private:
    Child<Button> okButton{this, "btnOk"};
    Child<Text> levelText{this, "txtVipLevel"};
};
