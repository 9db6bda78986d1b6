#pragma once

#include "Classes/UI/MainScene/Growth/attribute_rows.h"
#include "Classes/UI/MainScene/Partner/PartnerStarUpUI.h"
#include "core/attribute_map.h"

// Celebrates a new quality: with a skill that it teaches, or else with the attributes that rose. What else was learnt
// is named below.
class PartnerQualityUpUI : public Screen<PartnerQualityUpUI, FighterResultUI> {
 public:
    void setData(uint64_t id, const qd::AttributeChanges&);  // a hero or partner who has the new quality already

    void initFields() override;

 private:
    Child<Widget> backdrop{this, "panelBg"};
    Child<ImageView> spellIcon{root, "imgSpell"};
    Child<Text> spellName{root, "txtSpellName"};
    Child<Text> spellDescription{root, "txtSpellDes"};
    Child<Text> otherSkills{root, "otherSkills"};
    Child<Node> spellTrimmings[3]{{root, "newspelltxt"}, {root, "imgLine"}, {root, "imgLine_Copy"}};
    Child<PropertyUpRank> rows[4]{{this, "nodeAttr0"}, {this, "nodeAttr1"}, {this, "nodeAttr2"}, {this, "nodeAttr3"}};
};
