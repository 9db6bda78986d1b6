#pragma once
#include <string>

// The style of the texts that float up when an attribute changes.
struct ScrollTextTemplate {
    std::string fontName;
    int fontSize = 0;
    int addAttrR = 0, addAttrG = 0, addAttrB = 0;  // what goes up, and its outline
    int addAttrStrokeR = 0, addAttrStrokeG = 0, addAttrStrokeB = 0;
    int subAttrR = 0, subAttrG = 0, subAttrB = 0;  // what goes down, and its outline
    int subAttrStrokeR = 0, subAttrStrokeG = 0, subAttrStrokeB = 0;
    int showCount = 0;                                              // at once
    float showTime = 0, fadeTime = 0, moveY = 0, showInterval = 0;  // seconds
    float scale1 = 0, scale1Time = 0, scale2 = 0, scale2Time = 0;
    float showXpercent = 0, showYpercent = 0;  // share of the screen
};
extern ScrollTextTemplate scrollTextTmpl;

void LoadScrollTextTemplates();
