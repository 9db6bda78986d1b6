#pragma once

#include "Classes/UI/Screen.h"

// An advice after a lost battle. Its owner hears the tap, unless it is about the battle itself.
class StageRecommendUI : public Screen<StageRecommendUI> {
 public:
    void refreashData(unsigned guideId);  // nothing for an unknown advice
    void setGuideName(Str text);
    void setDescription(Str text) { description->setString(text); }
    void setImgIcon(Str picture);
    void initFields() override { highlight->setVisible(false); }

    Fn<Str /*custom event*/> callback;

    // --- Kept for other callers ---
    void setCustomEvent(Str name) { customEvent = name; }

 private:
    Child<Widget> sheet{this, "sheet"};
    Child<Text> description{this, "txtDescription"};
    Child<Text> name{this, "imgName"};
    Child<Text> nameShadow{this, "imgName_Shadow"};
    Child<ImageView> icon{this, "imgIcon"};
    Child<Node> highlight{this, "Image_17"};
    std::string customEvent;
};
