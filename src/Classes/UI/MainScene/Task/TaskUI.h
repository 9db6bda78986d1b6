#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "proto/account_records.h"

// One task: what is to be done, how far it has come, the first two of its rewards, and a button that leads to its place
// or claims it.
class TaskUI : public Screen<TaskUI> {
 public:
    enum Status { running, finished };

    void refreashData(const qd::TaskTmp& task);  // stays as it is for a task that the tables don't know

    void setName(Str text) { name->setString(text); }
    void setIcon(Str picture);
    void setDesc(const qd::TaskTmp& task);
    void setCurrProgress(unsigned value) { current->setString(std::to_string(value)); }
    void setAmount(unsigned value) { target->setString(std::to_string(value)); }
    void setProgress(const qd::TaskTmp& task);
    void setBtn(const qd::TaskTmp& task);
    void setReward(const qd::TaskTmp& task);

    void initFields() override;

 private:
    struct RewardSlot {
        RewardSlot(KLWidget* row, Str number);
        void showMoney(Str picture, int64_t amount);
        void showItem(uint32_t itemId, int64_t amount);
        void clear();

        Child<ImageView> icon;
        Child<Text> amount;
        Child<Node> times;
        Child<ItemButtonUI> item;
    };

    void showNote(Str text);  // in place of the numbers

    qd::TaskTmp shown;

    Child<Text> name{this, "name"};
    Child<ImageView> icon{this, "icon"};
    Child<Text> description{this, "taskDesc"};
    Child<Node> numbers{this, "progressNode"};
    Child<Text> current{numbers, "curr"};
    Child<Text> target{numbers, "amount"};
    Child<Node> noteGroup{this, "progressDescNode"};
    Child<Text> note{noteGroup, "desc"};
    RewardSlot slots[3]{{this, "1"}, {this, "2"}, {this, "3"}};
    Child<Node> glow{this, "glow"};
    Child<Button> finishButton{this, "btnFinish"};
    Child<Button> goButton{this, "btnGo"};
};
