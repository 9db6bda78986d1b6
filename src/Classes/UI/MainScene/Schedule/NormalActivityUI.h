#pragma once

#include "Classes/UI/Screen.h"

// The page of an activity that needs no more than a text.
class NormalActivityUI : public Screen<NormalActivityUI> {
 public:
    void setTitle(Str text) { title->setString(text); }
    void setTime(Str start, Str end);
    void setDesc(Str text);
    void initFields() override;

 private:
    Child<Text> title{this, "title"};
    Child<Text> time{this, "time"};
    Child<ScrollView> scroll{this, "ScrollView_1"};
    Child<Text> description{this, "ScrollView_1/desc"};
};
