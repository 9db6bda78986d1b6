#pragma once

#include "Classes/UI/Screen.h"
#include "account/StageEndMsg.h"

namespace qd {
class GameAvatar;
}

// The hero's new level after a battle, with what it adds. A tap anywhere goes on to the win screen.
class StageLvlupUI : public Screen<StageLvlupUI> {
 public:
    void refreashData(const qd::StageEndMsg&);

    void initFields() override;

 private:
    struct Growth {
        void show(float now, float gain);

        Child<Node> row;
        Child<Text> before{row, "curr"};
        Child<Text> after{row, "next"};
    };

    void showGrowth(qd::GameAvatar&);
    void fillBar(const qd::GameAvatar&);
    void finish();

    Child<Widget> background{this, "background"};
    Child<Node> light{this, "lightSpineNode"};
    Child<Node> title{this, "levelSpineNode"};
    Child<ImageView> body{this, "imgAvatar"};
    Child<Text> levelText{this, "Text_26"};
    Child<LoadingBar> bar{this, "Image_85/LoadingBar_2"};
    Child<Node> barEdge{this, "Image_85/Image_94"};
    Growth strength{{this, "vigourLimit"}};
    Growth agility{{this, "chipBag"}};
    Growth brains{{this, "enegry"}};
    Growth health{{this, "enegryLimit"}};

    qd::StageEndMsg end;
};
