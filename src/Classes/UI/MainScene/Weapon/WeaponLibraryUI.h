#pragma once

#include "Classes/UI/MainScene/Weapon/WeaponItem0.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"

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
    void setWeaponType(int type);
    void refreshBtnState();
    static void onCreateWeapon(const qd::GameWeapon&);

    Child<Node> beam{this, "noAdjust_beam"};
    Child<Text> title{beam, "title"};
    Child<Node> menu{this, "noAdjust_menu"};
    Tabs types{this,
               {"noAdjust_menu/btn0", "noAdjust_menu/btn1", "noAdjust_menu/btn2", "noAdjust_menu/btn3",
                "noAdjust_menu/btn4", "noAdjust_menu/btn5", "noAdjust_menu/btn6"}};
    Rows<WeaponItem0, uint32_t> cards{this, "tableViewBg", {280, 400}, Way::horizontal};
    Child<Node> emptyNote{this, "desc"};
    Node* barEnds = nullptr;

    uint64_t heroId = 0;
};
