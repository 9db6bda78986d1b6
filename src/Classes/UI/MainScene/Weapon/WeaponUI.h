#pragma once

#include "Classes/UI/MainScene/Weapon/WeaponBench.h"

struct GuideEvent;

namespace qd {
class GameWeapon;
}  // namespace qd

// The workbench with a hero's weapon on it.
class WeaponUI : public Screen<WeaponUI, WeaponBench> {
 public:
    void refreshWeaponInfo(uint64_t weaponId);
    void openWhereWorkWaits();

    // --- The tutorial ---
    Button* getLevelUpButton() const { return panel->getUpButton(); }
    Widget* getEvolutionTab() const { return panel->getRankTab(); }
    Button* getEvolutionUp() const { return panel->getUpButton(); }
    void guideLevelUpButton(GuideEvent*);
    void guideEvolutionUp(GuideEvent*);
    void guideEvolutionTabClick(GuideEvent*);

    uint64_t heroId = 0;  // in whose hands it is judged; 0: the bearer's

    void initFields() override;
    void refresh() override;

 private:
    qd::GameWeapon* weapon() const;
    void operate() override { ask(operation); }
    void ask(Operation) const;
    void followChangeOfWeapons();
    std::vector<AttributeLine> attributeLines(const qd::GameWeapon&, Str damageName, bool canGrow) const;

    Child<Text> whatCounts{view, "whatCounts"};
    uint64_t weaponId = 0;
};

// The workbench with a partner's weapon on it.
class PartnerWeaponUI : public Screen<PartnerWeaponUI, WeaponBench> {
 public:
    void showWeapon(uint64_t partnerId);

    void initFields() override;
    void refresh() override;

 private:
    void operate() override;
    std::vector<AttributeLine> attributeLines(bool canGrow) const;

    uint64_t partnerId = 0;
};
