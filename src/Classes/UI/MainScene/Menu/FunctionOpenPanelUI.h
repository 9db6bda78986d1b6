#pragma once

#include <vector>

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// Announces a feature that has just opened, and what it is good for. Several at once share the card. A tap anywhere
// closes it, and the main scene goes on.
class FunctionOpenPanelUI : public Screen<FunctionOpenPanelUI> {
 public:
    // Tells the player what a feature that is still closed is waiting for. It takes a qd::FunctionName.
    static void showFuntionOpenTips(Str typeName);
    // While it is closed its button looks so, and says what it waits for. A tap may tell more.
    static void coverWhileClosed(Button*, Str typeName);
    static void coverBelow(int needed, int reached, Button*, Str textKey = "UI_CLOSED_UNTIL");

    void refreashData(uint32_t functionId);
    void setIcon(Str picture);
    void setFunctionName(Str text) { name->setString(text); }

    void initFields() override;

 private:
    void addOthers();
    void finish();

    Child<Widget> backdrop{this, "background"};
    Child<Node> rays{this, "rays"};
    Popup card{this, "bg", 0.5f};
    Child<ImageView> icon{this, "bg/icon"};
    Child<Text> name{this, "bg/name"};
    Child<Text> use{this, "bg/use"};
    std::vector<uint32_t> announced;
};
