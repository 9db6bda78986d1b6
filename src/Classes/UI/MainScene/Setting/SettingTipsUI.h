#pragma once

#include "Classes/UI/Screen.h"

// The switches of the settings page, and its ways to gift codes and the blacklist.
class SettingTipsUI : public Screen<SettingTipsUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    struct Switch {
        void show(bool on);

        Child<Button> button;
        Child<Node> onMark{button, "on"};
        Child<Node> offMark{button, "isOn"};
        Child<Text> state{button, "textIsOn"};
    };

    void switchMusic();
    void switchSounds();
    void switchComments();
    void leaveOutGiftCodes();

    Switch music{{this, "btnSound"}};
    Switch sounds{{this, "btnMusic"}};
    Switch comments{{this, "btnBarrage"}};
    Child<Button> giftCode{this, "btnCDK"};
    Child<Button> blacklist{this, "btnBlacklist"};
    Child<Button> messageOptions{this, "btnMsgOptions"};
};
