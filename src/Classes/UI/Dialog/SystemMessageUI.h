#pragma once

#include "Classes/UI/Screen.h"

// A short message in the middle of the screen that rises and fades by itself.
class SystemMessageUI : public Screen<SystemMessageUI> {
 public:
    // One within a second or two; what comes sooner is dropped.
    static void showText(Str text);

    void setText(Str text);
    void autoHide();
    void moveEnd() { removeFromParent(); }

    void initFields() override;

 private:
    Child<ImageView> background{this, "imgBg"};
    Text* messageLabel = nullptr;
    static inline int64_t lastShowTime = 0;  // in seconds
};
