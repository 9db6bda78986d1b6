#pragma once

#include "Classes/UI/Rows.h"

struct GuideEvent;
struct TeamMember;

namespace qd {
class GameSpell;
struct SpellTemplate;
}  // namespace qd

// What a skill does, shown while its row or icon is held.
class SpellDesc : public Screen<SpellDesc> {
 public:
    void setData(const qd::GameSpell*);
    void setData(const qd::SpellTemplate*);
    Size getBgSize() const { return background->getContentSize(); }

 private:
    Child<Node> background{this, "imgBg"};
    Child<Text> descriptionText{this, "lbDesc"};
};

// A skill with its level, price and button; or, in grey, one that a higher quality will teach.
class SpellItem : public Screen<SpellItem> {
 public:
    void setData(uint64_t ownerId, uint32_t spellTmplId);
    const qd::SpellTemplate* getSpellTemplate() const;
    SpellDesc* desc = nullptr;  // the panel's

    // --- The tutorial ---
    Button* getUpButton() const { return upButton; }
    void guideUpButton(GuideEvent*) { upgrade(); }  // the reply completes the step

    void initFields() override;
    void refresh() override;

 private:
    qd::GameSpell* learntSpell() const;  // null for a locked row
    void showLearnt(const qd::GameSpell&);
    void showLimit(const qd::GameSpell&);
    void showGift(const qd::GameSpell*);
    void showLocked(const TeamMember&);
    void showTips(bool on);
    void upgrade();
    void onSpellUpLevel(const qd::GameSpell&);
    void showUp();

    Child<ImageView> background{this, "imgBg"};
    Child<ImageView> picture{this, "imgSpell"};
    Child<Node> arrow{picture, "imgUp"};
    Child<Text> nameText{this, "lbName"};
    Child<Text> levelText{this, "lbLevel"};
    Child<Text> lockText{this, "lbLock"};
    Child<Text> giftText{this, "lbGift"};
    Child<Text> gainText{this, "lbGain"};
    Child<Node> goldIcon{this, "imgMoney"};
    Child<Text> goldText{this, "lbMoney"};
    Child<Text> limitText{this, "lbLimit"};
    Child<Button> upButton{this, "btnUp"};
    Child<Node> dot{upButton, "imgNotice"};

    uint64_t ownerId = 0;
    uint32_t spellTmplId = 0;
    float arrowBaseY = 0;
};

// The skills' page of the wardrobe: first those that are learnt.
class SpellPanel : public Screen<SpellPanel> {
 public:
    void setData(uint64_t ownerId);                          // a hero or a partner
    SpellItem* getSpellItemByTmplId(int spellTmplId) const;  // null unless its row is in sight

    void initFields() override;

 private:
    Rows<SpellItem, uint32_t> spells{this, "imgBg", {529, 103}};
    SpellDesc* desc = nullptr;
    uint64_t ownerId = 0;
};
