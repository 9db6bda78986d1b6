#pragma once

#include "Classes/UI/Screen.h"
#include "account/schedules/LimitActivityScheduleStatus.h"

// From when to when, as the tables have it; what outlasts a year simply goes on.
std::string periodInWords(Str start, Str end);

// What an activity is about: its name, from when to when it runs, and its description. It is as high as its text, and
// hangs from its upper edge.
class ActivityInfoUI : public Screen<ActivityInfoUI> {
 public:
    void setLimitActivityData(const qd::LimitActivityScheduleStatus* schedule);
    void setTitle(Str text) { title->setString(text); }
    void setTime(Str start, Str end);
    void setDesc(Str text);
    void setActEndDesc(Str text);
    float getHeight() const;
    static float getCellHeight(const qd::LimitActivityScheduleStatus* schedule);

    void initFields() override;

 private:
    Text* createLabel(Text* like);

    Child<Text> title{this, "title"};
    Child<Text> time{this, "time"};
    Child<Text> desc{this, "desc"};
    Child<Text> activityEndDesc{this, "activityEndDesc"};
    Text* descLabel = nullptr;
    Text* endDescLabel = nullptr;
};
