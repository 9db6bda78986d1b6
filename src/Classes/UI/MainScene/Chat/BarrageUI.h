#pragma once

#include "Classes/Template/BarrageConfig.h"
#include "Classes/UI/Screen.h"

// Writes a comment on the stage that has just been won: the player's own words or one of four phrases, in one of four
// colours.
class BarrageUI : public Screen<BarrageUI> {
 public:
    Fn<> accepted;  // the server has taken the comment

    void reloadCells();  // four phrases that were not there before
    void callbackCells(int cell);
    void callbackColorCells(int cell);
    void sendMessage();
    static Color3 getColorFromInt(int rgb);
    static int getIntFromColor(Color3);

    void initFields() override;

 private:
    static constexpr int cells = 4;

    Child<Button> closeButton{this, "Button_1"};
    Child<Button> sendButton{this, "Button_2"};
    Child<Button> refreshButton{this, "Button_8"};
    Child<Button> phraseCells[cells]{
        {this, "Button_4_1"}, {this, "Button_4_2"}, {this, "Button_4_3"}, {this, "Button_4_4"}};
    Child<Text> phraseTexts[cells]{{phraseCells[0], "Text_4_1"},
                                   {phraseCells[1], "Text_4_2"},
                                   {phraseCells[2], "Text_4_3"},
                                   {phraseCells[3], "Text_4_4"}};
    Child<Button> colorCells[cells]{
        {this, "Button_9_1"}, {this, "Button_9_2"}, {this, "Button_9_3"}, {this, "Button_9_4"}};
    Child<Node> colorDots[cells]{
        {colorCells[0], "dot"}, {colorCells[1], "dot"}, {colorCells[2], "dot"}, {colorCells[3], "dot"}};
    Child<TextField> input{this, "Image_2/TextField_1"};

    std::vector<int> shown;  // phrases, by cell
};
