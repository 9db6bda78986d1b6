// What players hear about that only patrons, or higher ones, may do.
#pragma once

#include "base/value.h"

// Offers to show what patrons get from that level on.
void offerPatronsPage(Str text, int level);

// Something is used up for today, and higher patrons have more of it: they are worth a look. Whoever nobody is above
// only reads the text with "_TOP" behind its key.
void tellUsedUp(Str textKey, const base::ValueList& arguments);
bool isToldAtTheTop(Str textKey, const base::ValueList& arguments);  // that part alone; false for all others
