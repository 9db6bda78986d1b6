#pragma once

#include "Classes/UI/Screen.h"

// The speech box of the tutorial and of cut scenes: a portrait, a name and the words. Its owner scales, adds and
// removes it; it takes no touch.
class TalkConversation : public Screen<TalkConversation> {
 public:
    static constexpr int ownSide = -1;  // as in the layout; any other side mirrors the box

    // An empty name or picture leaves that of the line before.
    void setData(Str name, Str words, Str picture, int side);
    void hangBelow(float barHeight);  // under the upper black bar, where it hides nobody who stands on the ground

    void initFields() override;

 private:
    void turnTo(int side);

    Child<Text> speaker{this, "Panel/lbName"};
    Child<Text> speech{this, "Panel/lbWorld"};
    Child<ImageView> box{this, "Panel/bg"};
    Child<ImageView> portrait{this, "Panel/icon"};
    Child<ImageView> secondPortrait{this, "Panel/icon2"};
    Child<Node> secondPanel{this, "Panel2"};
    Child<Node> more{this, "Panel/more"};

    int side = ownSide;
    float nameLeftX = 0;
    float nameRightX = 0;
    float iconLeftX = 0;
    float iconRightX = 0;
};
