// What the animation of a cast does to its spell. Most only let it act on the target; many first tell it where
// the blow falls, and tidy up at their end. Whatever would fly lands at once.
#pragma once

namespace qd {

class GameSpell;
class GeneralGameObject;

enum class Caster { isDone, goesOn };

// Both need the spell's owner.
void playBlow(GameSpell& spell, GeneralGameObject& target);
Caster playEnd(GameSpell& spell);

}  // namespace qd
