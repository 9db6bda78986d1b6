#pragma once

#include "Classes/UI/MainScene/Weapon/WeaponItem0.h"
#include "Classes/UI/Rows.h"

namespace qd {
class GameWeapon;
struct WeaponTemplate;
}  // namespace qd

// The lists of the armoury, by ascending template id. It keeps nothing.
class WeaponManager {
 public:
    static constexpr unsigned anyType = 0;
    static constexpr unsigned privateType = 6;

    static WeaponManager* getInstance();
    std::vector<const qd::WeaponTemplate*> getListType(unsigned type) const;  // all but those lent in battle
    std::vector<qd::GameWeapon*> getGeneralWeapon(unsigned type) const;       // the player's, that anybody may carry
};

// The armoury: every weapon there is, to be looked at and built; or, for a hero, those that can be the second weapon.
class WeaponLibraryUI : public Screen<WeaponLibraryUI> {
 public:
    void refreshData(uint64_t heroId);            // 0: every weapon
    WeaponItem0* getEquipItem(int tmplId) const;  // for the tutorial; null unless its card is in sight

    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    struct Tab {
        Tab(KLWidget* screen, Str name) : button(screen, "noAdjust_menu/" + name) {}
        Child<Button> button;
        Child<Node> normal{button, "normal"};
        Child<Node> highlight{button, "highlight"};
        Child<Node> mark{button, "mark"};
        float x = 0;
    };

    void setWeaponType(unsigned type);
    void refreshBtnState();
    static void onCreateWeapon(const qd::GameWeapon&);

    Child<Node> beam{this, "noAdjust_beam"};
    Child<Text> title{beam, "title"};
    Tab tabs[7]{{this, "btn0"}, {this, "btn1"}, {this, "btn2"}, {this, "btn3"},
                {this, "btn4"}, {this, "btn5"}, {this, "btn6"}};
    Rows<WeaponItem0, uint32_t> cards{this, "tableViewBg", {280, 400}, Way::horizontal};
    Child<Node> emptyNote{this, "desc"};
    Node* barEnds = nullptr;

    uint64_t heroId = 0;
    unsigned weaponType = WeaponManager::anyType;
};
