#pragma once

#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/Screen.h"

struct GuideEvent;

namespace qd {
struct AvatarTemplate;
struct PartnerTemplate;
}  // namespace qd

// One sentry box of the book. A tap opens the panel of who serves, summons who can be summoned, and else tells where
// the pieces are found.
class PartnerCardPanel : public Screen<PartnerCardPanel> {
 public:
    void setData(uint64_t ownedId);  // a hero or partner of the guard
    void setData(const qd::AvatarTemplate&);
    void setData(const qd::PartnerTemplate&);
    void guideCardPanelClick(GuideEvent*);

    void initFields() override;

 private:
    void showStranger(const auto& row, ItemSource::Kind, unsigned mainAttribute);
    void showFigure(Str name, Str picture, unsigned mainAttribute, int quality, int starCount);
    void showPieces();
    void onTouch(TouchType);
    void act();

    Child<ImageView> background{this, "imgBg"};
    Child<ImageView> head{this, "imgHead"};
    Child<ImageView> typeIcon{this, "imgType"};
    Child<Text> nameText{this, "lbName"};
    Child<Node> stars[7]{{this, "star0"}, {this, "star1"}, {this, "star2"}, {this, "star3"},
                         {this, "star4"}, {this, "star5"}, {this, "star6"}};
    Child<Node> mark{this, "tixing"};
    Child<Node> light{this, "light"};
    Child<Node> glimmer{this, "glimmer"};
    Child<Node> dark{this, "dark"};

    Child<Node> unlockedNode{this, "Unlocked"};
    Child<Text> suffixText{unlockedNode, "lbNameSuffix"};
    Child<Text> levelText{unlockedNode, "lbLevel"};
    Child<Text> worthText{unlockedNode, "lbWorth"};
    Child<Node> collectSign{unlockedNode, "collection"};
    Child<Text> collectWorthText{unlockedNode, "Text_137"};

    Child<Node> lockedNode{this, "Locked"};
    Child<LoadingBar> lockedBar{lockedNode, "bukezhaohuan"};
    Child<Text> fragmentText{lockedBar, "lbVal"};
    Child<Node> readyBar{lockedNode, "kezhaohuan"};

    uint64_t ownedId = 0;
    ItemSource pieces;  // of one who doesn't serve yet
    bool canSummon = false;
    float pressX = 0;
};
