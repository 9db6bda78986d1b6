#pragma once

namespace qd {
class GameAccount;
class GameAvatar;
}  // namespace qd

// Gives a hero made to order, and the partners, what a sensible player has put into them by their level: clothes and
// gear, talismans with their charms, and what the collection gives for them.
void outfitTeam(qd::GameAvatar& hero);

// The same team goes on with these chips.
void wearChips(qd::GameAccount& account, int group);
