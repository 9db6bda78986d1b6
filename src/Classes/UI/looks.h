// How screens draw what they have in common.
#pragma once

#include "Classes/UI/KLWidget.h"
#include "Classes/Utils/KLCreateGLProgram.h"

void showPicture(ImageView*, Str picture);     // as soon as its sheet is there
void showReady(Widget* button, bool isReady);  // dim when a tap would only tell why not
// Puts a node that is anchored at its left so far behind the end of a text or picture.
void placeBehind(Node* node, const Node* before, float gap);
// Lets a number or picture that has just changed jump for a moment.
void pulse(Node*);

// Keeps a page's beam at the upper edge of a window of any height.
void hangFromTop(Node* beam);
// Lays a scroll bar over a row of cards. Gives the knobs at its ends, which only long rows show.
Node* addRailAbove(ScrollView* row);
void scrollRowTo(ScrollView* row, float x);  // but not beyond its ends
