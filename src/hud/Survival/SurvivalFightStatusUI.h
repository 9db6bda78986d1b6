#pragma once

#include "hud/Survival/SurvivalSkillButtonUI.h"

class Enemy;

namespace qd {
class BattleAttack;
class GameMonster;
struct MessageSurvivalSynchronous;
struct SurvivalChallengeTemplate;
struct SurvivalSpellObj;
struct SurvivalStage;
}  // namespace qd

enum SURVIVAL_LOADINGBAR_E { OPPONENT_HP, OPPONENT_BASE, OPPONENT_MONSTERS, OWN_BASE, OWN_ENERGY };

// A match against another player, over the battle: how the opponent is doing, the own base, and two skills that kills
// pay for. It keeps the opponent's game informed, and does here what the opponent casts.
class SurvivalFightStatusUI : public Hud<SurvivalFightStatusUI> {
 public:
    void setBaseMonster(unsigned tmplId) { baseTmplId = tmplId; }
    void moveUp(float height);  // in a tall window; the skills stay at its lower edge
    void onEnter() override;

    // A value or maximum of -1 stays as it was.
    void chageNum(SURVIVAL_LOADINGBAR_E bar, float value, bool addValue, float max, bool addMax, bool asPercent);

 private:
    struct SurvivalLoadingBar {
        Child<Text> text;
        Child<LoadingBar> bar;
        double value = 0;
        double max = 100;
    };

    void wire() override;
    void hearMonsters();
    void hearSkills();
    void sendSurvivalFightSynchronous(int skillTplId);

    void onMonsterCreated(qd::GameMonster&);
    void onMonsterDie(const qd::GameMonster&);
    void onKill(const qd::BattleAttack&);
    void onOpponent(const qd::MessageSurvivalSynchronous&);
    void cast(int skillId);
    void healBase(float share);
    void offerSkills();
    bool canPay(const qd::SurvivalSpellObj&) const;
    const qd::SurvivalSpellObj* skillOf(int skillId) const;

    void promoteElite();
    void spawnMonster(Enemy* replaced);  // null: it comes by itself, anywhere in sight

    SurvivalLoadingBar bars[5]{{{this, "Text1"}, {this, "LoadingBar1"}},
                               {{this, "Text2"}, {this, "LoadingBar2"}},
                               {{this, "Text3"}, {this, "LoadingBar3"}},
                               {{this, "Text4"}, {this, "LoadingBar4"}},
                               {{this, "Text5"}, {this, "LoadingBar5"}}};
    Child<Node> energyTrack{this, "energyTrack", false};
    Child<SurvivalSkillButtonUI> skillButtons[2]{{this, "SkillBtn1"}, {this, "SkillBtn2"}};

    const qd::SurvivalChallengeTemplate* rules = nullptr;
    const qd::SurvivalStage* stage = nullptr;
    unsigned baseTmplId = 0;
    qd::Id baseId = 0;
    qd::Id summonerId = 0;
    int liveMonsters = 0;
    int waveKey = 0;
    int waveExponent = -1;  // no wave has been announced
    int summonLimit = -1;   // none
    int summoned = 0;
};
