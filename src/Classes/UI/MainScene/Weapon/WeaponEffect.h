#pragma once

#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"

// One special effect of a weapon in its socket, and how far it has come.
class WeaponEffect : public Screen<WeaponEffect> {
 public:
    // What its owner's tips say of it.
    struct ActiveInfo {
        std::string name;
        std::string unlockedText;
        std::string lockedText;
        bool isActive = false;
    };
    ActiveInfo& getEffectActiveInfo() { return info; }

    void setEffectIcon(Str picture);
    void setTips(const Fn<bool>& show);

    void lock();
    void newUnlock();
    void newUpgrade(int from, int to);
    void notMaxLevle(int level);
    void maxLevel();

    void initFields() override;

 private:
    void showLabel(Str level, Str nextLevel = "");

    Child<SpellButton> effect{this, "effect"};
    Child<Node> labelBack{this, "effectNewBg"};
    Child<Node> newMark{this, "effectNew"};
    Child<Node> arrow{this, "imgArrow"};
    Child<Text> levelText{this, "level1"};
    Child<Text> nextLevelText{this, "level2"};

    ActiveInfo info;
    float levelX = 0;
};
