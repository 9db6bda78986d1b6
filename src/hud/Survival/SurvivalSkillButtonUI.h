#pragma once

#include "hud/HudWidget.h"

struct SurvivalCast {
    bool isPossible = false;
    int skillId = 0;
};

namespace ev {

// A skill of the match against another player, by its number in the survival record.
inline constexpr Ev<SurvivalCast> SurvivalCanCastSpell{"SurvivalCanCastSpell"};
inline constexpr Ev<int> onDeliverSurvivalSpellEvent{"onDeliverSurvivalSpellEvent"};
inline constexpr Ev<int> survivalSkillRepowerOverEvent{"survivalSkillRepowerOverEvent"};

}  // namespace ev

// Casts such a skill. After that it clears like a clock, and then waits until there is energy for another.
class SurvivalSkillButtonUI : public Hud<SurvivalSkillButtonUI> {
 public:
    void setData(Str icon, int rePowerTime, int skillTmplId);
    void setCanCast(bool);

 private:
    void wire() override;
    void funRepowerStart();
    void setIconOpacity(int);

    Child<ImageView> icon{this, "imgSkill"};
    Child<Node> restingFrame{this, "imgFg1"};
    Child<Node> cover{this, "imgFg2"};
    Child<Node> readyFrame{this, "imgFgBig"};
    Child<Sprite> sweepPicture{this, "imgProgress"};
    Child<Text> keyLetter{this, "cap/letter"};
    ProgressTimer* progress = nullptr;
    Node* glow = nullptr;
    int repowerMs = 0;
    int skillId = 0;
    bool isRepowered = true;
};
