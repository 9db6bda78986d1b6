// The bombs of a spell that are under way. Whoever throws one notes where it will land; its blast happens there.
// The spell's variable "bombs" owns the table.
#pragma once

#include <optional>

#include "world/combat/GameSpell.h"
#include "world/types.h"

namespace qd {

void noteBomb(GameSpell& spell, int number, const GamePosition& landing);
std::optional<GamePosition> findBomb(const GameSpell& spell, int number);
// The spell acts for that bomb, with the step it was thrown with if there is one, and forgets it.
void burstBomb(GameSpell& spell, int number, GameAction* step = nullptr);

}  // namespace qd
