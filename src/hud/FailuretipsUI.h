#pragma once

#include <vector>

#include "Classes/UI/Screen.h"

namespace qd {
class GameInstanceFail;
}

// Says why the battle is lost, over the field. Once that has been read, a tap anywhere goes on to the loss screen. It
// is placed by its middle.
class FailuretipsUI : public Screen<FailuretipsUI> {
 public:
    void setFailStr(const std::vector<qd::GameInstanceFail*>&);  // the first four of those that have come true

    void initFields() override;

 private:
    struct Reason {
        Child<Node> plate;
        Child<Text> text{plate, "Text_1"};
    };

    Child<Widget> catcher{this, "catcher"};
    Child<Node> headline{this, "Image_104"};
    Child<Node> goOn{this, "goOn"};
    Reason reasons[4]{{{this, "Image_1"}}, {{this, "Image_2"}}, {{this, "Image_3"}}, {{this, "Image_4"}}};
};
