#pragma once

#include "Classes/UI/Screen.h"

// Two black bars that slide in from above and below while the player only watches.
class CutSceneBlackFrame : public Screen<CutSceneBlackFrame> {
 public:
    void lift() override {}
    void initFields() override;
    void onShow();
    void onHide();  // once; without a callback it then removes itself
    void setShowCallBack(Fn<> act) { showCallback = std::move(act); }
    void setHideCallBack(Fn<> act) { hideCallback = std::move(act); }
    float getBarHeight() const { return top->getContentSize().height; }

 private:
    void slide(float outside, Fn<> then);

    Child<Node> top{this, "topFrame"};
    Child<Node> bottom{this, "bottomFrame"};
    Fn<> showCallback;
    Fn<> hideCallback;
    bool leaving = false;
};
