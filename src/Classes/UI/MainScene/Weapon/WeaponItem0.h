#pragma once

#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/MainScene/Growth/attribute_rows.h"
#include "Classes/UI/Widget/StarUI.h"

struct GuideEvent;

namespace qd {
class GameWeapon;
struct WeaponTemplate;
}  // namespace qd

// A weapon of the armoury, grey until it is built, with the one thing that can be done about it. For a hero its values
// are compared with those of the second weapon.
class WeaponItem0 : public Screen<WeaponItem0> {
 public:
    void refreshData(uint32_t tmplId, uint64_t heroId);  // 0: for nobody
    uint32_t getTmplId() const { return tmplId; }

    // --- The tutorial ---
    Button* getEquipWeaponButton() const;     // null unless a tap would hand it to the hero
    bool guideEquipWeaponClick(GuideEvent*);  // false: it can't be done, and the lesson is to be skipped

    // --- Kept for other callers ---
    Button* getComposeButton() const { return button; }

 private:
    qd::GameWeapon* owned() const;
    qd::GameWeapon* secondWeapon() const;
    std::pair<float, float> valueOf(const qd::GameWeapon*, Str attribute) const;  // without a weapon: a new one's

    void setWeaponIcon(const qd::WeaponTemplate&);
    void setDamage(const qd::WeaponTemplate&);
    void showDamageASecond(const qd::WeaponTemplate&);
    void setEffects(const qd::WeaponTemplate&);
    void setAttr();
    void setCompose(const qd::WeaponTemplate&);
    void offerChange();
    void offerBuilding(const qd::WeaponTemplate&);
    void sayWhoCarries(const qd::GameWeapon&);
    void offer(Str caption, Fn<> act);
    void say(Str text);  // where a button would be

    Child<Node> card{this, "node"};
    Child<Text> nameText{card, "lbName"};
    Child<StarUI> stars{card, "star"};
    Child<WeaponIconUI> icon{card, "icon"};
    Child<Node> carriedMark{card, "imgCheck"};
    Child<ImageView> damageTypeIcon{card, "damageType"};
    Child<Text> damageName{card, "damageName"};
    Child<Text> damageText{card, "damageVal"};
    Child<Text> bulletText{card, "bullet"};
    Child<Text> secondText{card, "damageASecond"};
    Child<Text> moreASecond{card, "moreASecond"};
    Child<SpellButton> effects[3]{{card, "nodeEffect0"}, {card, "nodeEffect1"}, {card, "nodeEffect2"}};
    Child<WeaponAttr0> rows[3]{{card, "nodeAttr0"}, {card, "nodeAttr1"}, {card, "nodeAttr2"}};

    Child<Button> button{this, "btn"};
    Child<Text> buttonCaption{button, "txt"};
    Child<Text> unlockText{this, "lbUnlock"};
    Child<Node> pieces{this, "imgBarBg"};
    Child<LoadingBar> pieceBar{pieces, "barChip"};
    Child<Text> pieceCount{pieces, "lbCount"};
    Child<Button> sourceButton{pieces, "btnAdd"};

    uint32_t tmplId = 0;
    uint64_t heroId = 0;
};
