// A copy of a fighter has a share of some of its original's attributes, as they were when it was made. It keeps
// them however often its own attributes are computed anew.
#pragma once

namespace qd {

class GeneralGameObject;

void takeAfter(GeneralGameObject& copy, const GeneralGameObject& original, const char* attribute, float share);
void restoreLikeness(GeneralGameObject& fighter);  // nothing for one that is no copy

}  // namespace qd
