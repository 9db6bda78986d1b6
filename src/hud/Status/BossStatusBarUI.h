#pragma once

#include "hud/HudWidget.h"
#include "world/monster/GameMonster.h"

class BossHp3;

// Name, level and health of the monster that the hero has hit last. A boss keeps the bar until it is dead.
class BossStatusBarUI : public Hud<BossStatusBarUI> {
 public:
    void updateMonsterInfo(qd::GameMonster*);
    void onExit() override;

 private:
    void wire() override;
    void onAttackEnd(const qd::BattleAttack&);
    void updateInfo();
    void updateHp(float share);
    void letGo();

    Child<Text> name{this, "txtName"};
    Child<Node> levelPlace{this, "Node_4"};
    Child<Node> sparePlace{this, "Node_4_Copy"};
    Child<Node> gaugePlace{this, "hp0"};
    Child<Node> bossBadge{this, "monsterTypeIcon"};
    NumericLabel* level = nullptr;
    NumericLabel* spareBars = nullptr;
    BossHp3* gauge = nullptr;
    Weak<qd::GameMonster> monster;
};
