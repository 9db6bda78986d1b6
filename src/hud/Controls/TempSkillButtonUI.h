#pragma once

#include "hud/HudWidget.h"

// The button of a skill that the hero has been lent for a while.
class TempSkillButtonUI : public Hud<TempSkillButtonUI> {
 private:
    void wire() override;
    void showSpell(const qd::GameSpell&);
    void coolDown(int ms);

    Child<ImageView> icon{this, "imgSkill"};
    Child<ImageView> sweepPicture{this, "imgFg1"};
    Child<Node> highlight{this, "imgBg2"};
    Child<Text> name{this, "txtName"};
    Child<Text> coolTime{this, "txtCoolTime"};
    ProgressTimer* sweep = nullptr;
};
