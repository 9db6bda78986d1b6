#pragma once

#include "Classes/UI/Screen.h"

// An advice after a lost battle. A tap has the town open the screen that helps, and tells the owner.
class StageRecommendUI : public Screen<StageRecommendUI> {
 public:
    void refreashData(unsigned guideId);  // nothing for an unknown advice
    void setGuideName(Str text);
    void setDescription(Str text) { description->setString(text); }
    void setImgIcon(Str picture);
    void initFields() override { highlight->setVisible(false); }

    Fn<Str /*custom event*/> callback;
    uint64_t learnerId = 0;  // the hero or partner whose page helps; 0: the story's hero, or the book of all partners

    // --- Kept for other callers ---
    void setCustomEvent(Str name) { customEvent = name; }

 private:
    void follow(Str feature);

    Child<Widget> sheet{this, "sheet"};
    Child<Text> description{this, "txtDescription"};
    Child<Text> name{this, "imgName"};
    Child<Text> nameShadow{this, "imgName_Shadow"};
    Child<ImageView> icon{this, "imgIcon"};
    Child<Node> highlight{this, "Image_17"};
    std::string customEvent;
};
