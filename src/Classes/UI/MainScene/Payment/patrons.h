// What players hear about that only patrons, or higher ones, may do.
#pragma once

#include "base/value.h"

namespace qd {
struct VipTemplate;
}

// Offers to show what patrons get from that level on.
void offerPatronsPage(base::Str text, int level);
bool isPatronOrHearsOfIt(int level);

// The lowest level whose patrons have more of something than the player has; 0 when none have.
using Privilege = int (*)(const qd::VipTemplate&);
int levelWithMore(Privilege);

// It is used up for today. Where others have more, they are worth a look; else the text with "_TOP" behind its key says
// all there is to say.
void tellUsedUp(base::Str textKey, const base::ValueList& arguments, Privilege);
void tellSoldOut(base::Str currencyKey, int bought);  // every further level may buy more of it
