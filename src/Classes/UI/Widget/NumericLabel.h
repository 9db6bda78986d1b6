#pragma once

#include "Classes/UI/Widget/DigitFont.h"
#include "engine/engine.h"

// A number drawn with pictures, one a letter. Made with make<NumericLabel>(…).
class NumericLabel : public engine::Node {
 public:
    NumericLabel(engine::Align, const DigitFont*, const std::string& text = "", float margin = 0, bool useFile = false);

    void setString(const std::string& text);
    const std::string& getString() const { return text; }
    void setFont(const DigitFont*);
    void setMargin(float);  // between two letters; may be negative
    void setAlign(engine::Align);
    void setOpacity(uint8_t) override;
    void setNumericColor(engine::Color3);  // of the letters that stand there now

 private:
    engine::Sprite* pictureOf(char letter) const;  // null: the font has none

    engine::Align alignment;
    const DigitFont* font;
    std::string text;
    float margin;
    bool useFile;  // single files, not pictures of a sheet
    uint8_t opacity = 255;
};

// An empty one as a child of the node that marks its place.
NumericLabel* addNumber(engine::Node* holder, const DigitFont&, engine::Vec2 anchor = {0.5f, 0.5f}, float margin = 0);
