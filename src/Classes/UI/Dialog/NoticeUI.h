#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/RichTextUI.h"

// The notices of the day, one after the other, over the login.
class NoticeUI : public Screen<NoticeUI> {
 public:
    using Notices = std::vector<std::pair<std::string, std::string>>;  // title, text

    using KLWidget::show;
    static void show(Notices notices);        // over the running scene; nothing without notices
    static void setTextArr(Notices notices);  // begins with the first again
    void fadeShow();                          // the next one; after the last the board closes
    void setData(Str title, Str text);

    void initFields() override;

 private:
    static inline Notices noticeTextArr;
    static inline size_t index = 0;

    Child<Text> title{this, "lbTitle"};
    Child<Node> sheet{this, "imgContent"};
    Child<ScrollView> scroll{this, "scrollNotice"};
    Child<Button> next{this, "btnOK"};
    RichTextUI* text = nullptr;
};
