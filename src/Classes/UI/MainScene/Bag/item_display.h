// What the screens about items all do.
#pragma once

#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/looks.h"

namespace qd {
class GameGene;
}

// In the deep colour of its quality.
void showItemName(Text*, Str name, int quality);
// Lights a highlight up once, and leaves it hidden.
void flashOnce(Node*);

qd::GameGene* geneOf(const GeneSlot&);  // null without an owner
bool isAvatarsSlot(const GeneSlot&);
