#pragma once

#include "hud/HudWidget.h"
#include "world/combat/GameSpell.h"

namespace qd {
struct GunInstanceSpellObj;
}

// A button that casts. Named "skill1" or "skill2" it is a partner's and fills from below with the partner's anger;
// otherwise it is the hero's or the fixed gun's, and clears like a clock while the spell comes back.
class BattleSkillButtonUI : public Hud<BattleSkillButtonUI> {
 public:
    // Null leaves the place empty. A lock hangs there if the hero will learn one for it.
    void setSpell(qd::GameSpell*, bool isPromised = false);
    qd::GameSpell* getSpell() const { return spell; }
    void setCurGunInstanceSpellIndex(int index);
    // Shows what it stands for now, or hides when there is nothing.
    void refreashSkill();
    void setCanCast(bool);
    void setHeld(bool);  // a partner who lies or is held casts nothing, however full his anger
    bool canCast() const { return icon->hasListener(); }
    Node* touchArea() const { return icon; }
    void update(float seconds) override;  // whoever fights beneath it shines through

 private:
    void wire() override;
    void buildAngerBar();
    void buildCoolDown();
    void hearSpells();
    void onClick();

    void refreshPartnerSkill();
    void refreshAvatarSkill();
    void showIcon(Str picture);
    void updatePowerNum(bool available);
    void funRepowerStart();
    void setPartnerSkillAnger(int anger);
    void showSpent();
    void setIconOpacity(int);
    void setLightLinePercentage(float);

    bool isPartnerButton() const { return partnerIndex >= 0; }
    bool hasGunSpell() const { return gunSpellIndex != -1; }
    const qd::GunInstanceSpellObj* gunSpell() const;
    bool showsHeroSpell() const;

    Child<ImageView> icon{this, "imgSkill"};
    Child<ImageView> angerPicture{this, "imgFg1"};
    Child<ImageView> cover{this, "imgFg2"};
    Child<ImageView> readyFrame{this, "imgFgBig"};
    Child<Sprite> sweepPicture{this, "imgProgress"};
    Child<Node> lock{this, "imgLock", false};
    Child<Node> powerBadge{this, "imgPowerNumBg"};
    Child<Text> powerCount{this, "txtPower"};
    Child<Text> keyLetter{this, "cap/letter"};
    Child<ImageView> owner{this, "owner", false};  // whose skill it is: a partner's face

    ProgressTimer* progress = nullptr;
    Sprite* glowLine = nullptr;  // rides on a partner's anger
    Node* glow = nullptr;
    Weak<qd::GameSpell> spell;
    int gunSpellIndex = -1;
    int partnerIndex = -1;
    bool isPromised = false;
    bool isFightOver = false;
    bool isHeld = false;
};
