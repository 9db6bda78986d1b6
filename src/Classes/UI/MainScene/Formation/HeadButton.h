#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
class GameAvatar;
class GamePartner;
}  // namespace qd

// The head of a hero or partner, or a set of chips, in the frame of its quality: 96 × 96, placed by its middle. Whoever
// owns it fills it, and enables getButton() to hear its taps. Layouts place it with
// "head layout 0,0 file=csd/editorcommon/HeadButton.csb".
class HeadButton : public Screen<HeadButton> {
 public:
    // --- Who it shows; null leaves an empty frame ---
    void setDataWithAvatar(const qd::GameAvatar*);
    void setDataWithPartner(const qd::GamePartner*);
    void setData(Str framePicture, Str iconPicture, int level);  // "" and 0 hide their part
    void resetButton();
    uint32_t getTmplId() const { return tmplId; }
    uint64_t getFighterId() const { return fighterId; }

    // --- Its marks; but for the level they are hidden at first ---
    void setHp(int hp, int maxHp);  // grey and crossed out at 0; 0 of 0 shows no bar
    void setGray(bool);
    void setStar(int count);
    void setSelected(bool on) { selection->setVisible(on); }
    bool isSelected() const { return selection->isVisible(); }
    void setLevelVisible(bool);
    void setHpVisible(bool on) { hpTrack->setVisible(on); }
    void setStarVisible(bool on) { starRow->setVisible(on); }
    void setDeathVisible(bool on) { deathMark->setVisible(on); }

    Button* getButton() const { return button; }
    void initContentSize() { setContentSize(button->getContentSize()); }

    void initFields() override;

 private:
    void showFighter(const auto& fighter, Str iconPicture);

    Child<Button> button{this, "button"};
    Child<ImageView> icon{this, "icon"};
    Child<Node> levelPlate{this, "imgLvBg"};
    Child<Text> levelText{this, "level"};
    Child<Node> hpTrack{this, "imgHpBg"};
    Child<LoadingBar> hpBar{hpTrack, "barHp"};
    Child<Node> deathMark{this, "imgDeath"};
    Child<Node> selection{this, "imgSelect"};
    Child<Node> starRow{this, "starNode"};
    Child<Node> stars[7]{{starRow, "star1bk/star1"}, {starRow, "star2bk/star2"}, {starRow, "star3bk/star3"},
                         {starRow, "star4bk/star4"}, {starRow, "star5bk/star5"}, {starRow, "star6bk/star6"},
                         {starRow, "star7bk/star7"}};

    uint32_t tmplId = 0;
    uint64_t fighterId = 0;
};
