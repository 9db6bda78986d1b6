#pragma once

#include "world/battle_view.h"

// Puts on the running battle's field what a rule has asked its view for.
void throwSpellObject(const qd::SpellObjectShow&);
