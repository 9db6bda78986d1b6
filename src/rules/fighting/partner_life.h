// What a partner's view decides in a fight. The real views and their stand-in without a screen both call these.
#pragma once

#include "world/partner/GamePartner.h"

namespace qd {

void beginCast(GamePartner&, const GameSpell&);  // each cast adds to the anger that its skill needs
// The blow of an animation: the current spell acts on the current target, if that is still in reach.
void commitAttack(GamePartner&);

// The change of groups.
bool isOutForGood(const GamePartner&);  // knocked down as often as the stage allows
void stepIn(GamePartner&);              // beside the hero
void stepOut(GamePartner&);

}  // namespace qd
