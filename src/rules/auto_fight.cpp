#include "rules/auto_fight.h"

namespace qd {

void giveAutomaticFighting(GameAvatar&) {}

}  // namespace qd
