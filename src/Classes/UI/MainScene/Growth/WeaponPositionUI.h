#pragma once

#include "Classes/UI/Screen.h"
#include "Classes/Utils/UITools.h"
#include "engine/widgets/key_mark.h"

// What a slot does when tapped: call back, or else raise an event.
class TappedSlot : public KLWidget {
 public:
    void setClickEvent(Widget::ClickHandler clicked) { clickCallback = std::move(clicked); }
    virtual void onTouchBtn(Widget* sender, TouchType);
    Widget::TouchHandler onLocateTouchCallback(Str name) override;

    // --- Kept for other callers ---
    void setDispatchEvent(Str name, void* data);

 private:
    Widget::ClickHandler clickCallback;
    std::string dispatchEventName;
    void* dispatchEventData = nullptr;
};

// A place for a garment, a weapon or a chip: 72 × 72, anchored at its lower left corner. Its owner fills it. Layouts
// place it with "slot layout 0,0 file=csd/editorcommon/EquipmentPosition.csb".
class WeaponPositionUI : public Screen<WeaponPositionUI, TappedSlot> {
 public:
    // --- What it shows ---
    void setWeaponIcon(Str picture);
    void setWeaponFrame(Str picture);
    void setLevel(uint16_t level);
    void setIsShowLevel(bool show) { levelText->setVisible(show); }
    void setIsShowBackground(bool show) { background->setVisible(show); }
    void setIsShowAmountBg(bool show) { amountPlate->setVisible(show); }
    void showHighlite() { highlight->setVisible(true); }
    void hideHighlite() { highlight->setVisible(false); }
    void setOpen(bool on);  // what the page is about: as from an open tab the keys lead on from it
    void showNewsMark() { newsMark->setVisible(true); }
    void hideNewsMark() { newsMark->setVisible(false); }
    void setNextStep(bool on) { KeyMark::putEnter(*panel, on); }  // for the keys
    void showLockIcon() { lock->setVisible(true); }
    void hideLockIcon() { lock->setVisible(false); }
    void addAni(int skeletonId, Str animation);  // plays once over it

    // --- Kept for the owner ---
    void setEquipPosition(uint8_t position) { equipPosition = position; }
    uint8_t getEquipPosition() const { return equipPosition; }
    uint64_t objectId = 0;

    // --- Under a finger ---
    void setTouchEvent(Widget::TouchHandler touched) { touchCallback = std::move(touched); }  // hears every phase
    void setSwallowTouches(bool);  // at first they go through to a list around it
    void beMerePicture() { panel->setTouchListener(nullptr); }
    void onTouchBtn(Widget* sender, TouchType) override;

    void initContentSize() { setContentSize(panel->getContentSize()); }
    void initFields() override;

    // --- Kept for other callers ---
    void setIsShowIcon(bool show) { icon->setVisible(show); }

 private:
    Child<Widget> panel{this, "panel"};
    Child<ImageView> icon{this, "imgElement"};
    Child<ImageView> frame{this, "imgColorBackground"};
    Child<Node> highlight{this, "imgSelectBackground", false};
    Child<Node> background{this, "bg", false};
    Child<Text> levelText{this, "level", false};
    Child<Node> newsMark{this, "noticeIcon"};
    Child<Node> lock{this, "imgLocked"};
    Child<Node> amountPlate{this, "Image_37"};

    Widget::TouchHandler touchCallback;
    uint8_t equipPosition = 1;
};

// The weapon on the workbench, labelled as somebody's own or as anybody's.
class SpecialWeaponPositionUI : public Screen<SpecialWeaponPositionUI> {
 public:
    void setWeaponType(bool special);
    void setWeaponIcon(Str picture);
    void setWeaponFrame(Str picture);
    void setWeaponLevelVisible(bool show) { levelText->setVisible(show); }
    void setNotifyIconVisible(bool show) { dot->setVisible(show); }

    void initContentSize() { setContentSize(frame->getContentSize()); }
    void initFields() override {}

    // --- Kept for other callers ---
    void setWeaponLevel(uint32_t level) { levelText->setString(writtenLevel(int(level))); }

 private:
    Child<ImageView> frame{this, "imgBackground"};
    Child<ImageView> icon{this, "imgElement"};
    Child<Node> generalLabel{this, "txtGeneral"};
    Child<Node> specialLabel{this, "txtSpecial"};
    Child<Text> levelText{this, "txtLevel"};
    Child<Node> dot{this, "imgNotify"};
};

// A weapon in its frame, with the badge of its rank. An empty name hides that part.
class WeaponIconUI : public Screen<WeaponIconUI> {
 public:
    void setFrame(Str picture);
    void setIcon(Str picture);
    void setrank(Str picture);

    void initFields() override {}

 private:
    Child<ImageView> frame{this, "frame"};
    Child<ImageView> icon{this, "icon"};
    Child<ImageView> rank{this, "rank"};
};

// The round icon of a weapon's effect. Its owner works on its parts.
class SpellButton : public Screen<SpellButton> {
 public:
    Child<Button> button{this, "bgButton"};
    Child<ImageView> icon{this, "icon"};
    Child<ImageView> lockImage{this, "imgLock"};

    void initFields() override { lockImage->setVisible(false); }
};
