// How the screens of heroes, partners and weapons draw what they have in common.
#pragma once

#include <functional>

#include "Classes/UI/KLWidget.h"
#include "Classes/Utils/KLCreateGLProgram.h"

namespace qd {
struct AttributeTemplate;
struct PartnerQualityTemplate;
}  // namespace qd

void showPicture(ImageView*, Str picture);  // as soon as its sheet is there

// A plain white one for a quality that the table lacks.
const qd::PartnerQualityTemplate& qualityRow(unsigned quality);
const qd::PartnerQualityTemplate& qualityOfRank(unsigned rank);
void showInQuality(Text*, Str text, const qd::PartnerQualityTemplate&);  // in its colour and outline

// Puts a node that is anchored at its left so far behind the end of a text or picture.
void placeBehind(Node* node, const Node* before, float gap);
// Lets a number or picture that has just changed jump for a moment.
void pulse(Node*);
void colourPrice(Text*, uint64_t gold);        // red when it can't be paid
void showReady(Widget* button, bool isReady);  // dim when a tap would only tell why not
// The chosen tab stands out and takes no touch.
void chooseTab(Widget* tab, bool chosen);
// The same for a tab whose second caption covers the first while it is chosen.
void chooseTab(Widget* tab, Node* caption, Node* chosenCaption, bool chosen);

// Keeps a page's beam at the upper edge of a window of any height.
void hangFromTop(Node* beam);
// Lays a scroll bar over a row of cards. Gives the knobs at its ends, which only long rows show.
Node* addRailAbove(ScrollView* row);
void scrollRowTo(ScrollView* row, float x);  // but not beyond its ends

const qd::AttributeTemplate& attributeRow(unsigned id);  // an empty one for an unknown id
unsigned attributeIdOf(Str typeName);                    // 0 when there is none

// Why a grade can't rise: at which level its bearer lets it, or the words for the very top. `limitAt` gives the highest
// grade at a bearer's level.
std::string noteOnLimit(Str nextKey, Str topKey, Str bearer, int grade, const std::function<int(int)>& limitAt);
// What a fighter whose experience is full waits for.
std::string noteOnFullExperience(int level, int levelLimit);
