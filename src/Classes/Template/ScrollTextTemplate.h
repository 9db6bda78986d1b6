#pragma once
#include <string>

// The style of the texts that float up when an attribute changes.
struct ScrollTextTemplate {
    std::string fontName;
    int fontSize = 0;
    int addAttrR = 0;  // the colour of what goes up, then of its outline
    int addAttrG = 0;
    int addAttrB = 0;
    int addAttrStrokeR = 0;
    int addAttrStrokeG = 0;
    int addAttrStrokeB = 0;
    int subAttrR = 0;  // the colour of what goes down, then of its outline
    int subAttrG = 0;
    int subAttrB = 0;
    int subAttrStrokeR = 0;
    int subAttrStrokeG = 0;
    int subAttrStrokeB = 0;
    int showCount = 0;   // at once
    float showTime = 0;  // seconds
    float fadeTime = 0;  // seconds
    float moveY = 0;
    float showInterval = 0;  // seconds
    float scale1 = 0;
    float scale1Time = 0;
    float scale2 = 0;
    float scale2Time = 0;
    float showXpercent = 0;  // share of the screen
    float showYpercent = 0;  // share of the screen
};
extern ScrollTextTemplate scrollTextTmpl;

void LoadScrollTextTemplates();
