// Which spell a fighter uses next: it looks at its groups of spells in order, the one for its
// own need first, and takes the first that is ready.
#pragma once

namespace qd {

class GameSpell;
class GeneralGameObject;
struct SpellGroup;

class SelectSpellLogic {
 public:
    static GameSpell* selectFactor(GeneralGameObject* fighter);  // null when nothing fits

    // The group of that number, null when it lists no spell; the number moves on.
    static const SpellGroup* getUsefulSpellLogic(GeneralGameObject* fighter, int& index);
    static GameSpell* getCoolDownSpell(GeneralGameObject* fighter, const SpellGroup* group);
    static GameSpell* selectForMyLifeDown(GeneralGameObject* fighter, const SpellGroup* group);
    static GameSpell* selectForFrendlyLifeDown(GeneralGameObject* fighter, const SpellGroup* group);
    static GameSpell* selectForBuff(GeneralGameObject* fighter, const SpellGroup* group);
    static GameSpell* selectForSkill(GeneralGameObject* fighter, const SpellGroup* group);
    static GameSpell* selectForGeneralAttack(GeneralGameObject* fighter, const SpellGroup* group);
};

}  // namespace qd
