#pragma once

#include "Classes/UI/Screen.h"

// A player as portrait, name and level, for the lists that speak of people.
class AccountInfoUI : public Screen<AccountInfoUI> {
 public:
    void setIcon(Str picture);
    void setAccountName(Str name);
    void setLevel(uint16_t level);
    void refreashData(Str picture, Str name, uint16_t level);
    // An unknown portrait leaves the one that is shown.
    void refreashData(uint32_t portrait, Str name, uint16_t level);

    void initFields() override;

 private:
    Child<ImageView> icon{this, "icon"};
    Child<Text> level{this, "level"};
    Child<Text> name{this, "name"};
};
