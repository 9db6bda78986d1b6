/*
 * Decides whether a spell may be cast, announces the cast, and carries parameters and counters
 * from a spell to its effects. The Cast template in the header calls canCast from canCastTo and
 * tell from castTo; the other helpers are there for the actOn bodies of the rules. Apart from
 * Can::always, a spell without an owner can't be cast.
 */
#include "rules/spells/spell_rules.h"

#include <cmath>

#include "world/events.h"

namespace qd {

bool canCast(Can condition, const GeneralGameObject* target, const GameSpell& spell) {
    if (condition == Can::always) return true;
    const GeneralGameObject* owner = spell.getOwner();
    if (!target || !target->isActive() || !owner) return false;
    if (condition == Can::active) return true;
    if (condition == Can::enemy) return owner->checkTargetType(target, TARGET_ENEMY);
    if (condition == Can::nearBox && target->isControlled()) return false;

    // The margin widens the box at both ends and in depth. With the owner at x 500, facing -1 and
    // a reach of 200, inBox takes x from 300 to 500, and nearBox from 299 to 501.
    const float margin = condition == Can::nearBox ? 1 : 0;
    const GamePosition &from = owner->getGamePosition(), &to = target->getGamePosition();
    const float reach = spell.getCastRangeX(), left = owner->getOrientation() == -1 ? from.x - reach : from.x;
    return to.x >= left - margin && to.x <= left + reach + margin &&
           std::abs(to.z - from.z) <= spell.getCastRangeY() + margin;
}

void tell(Tell whom, const GeneralGameObject* target, GameSpell& spell) {
    GeneralGameObject* owner = spell.getOwner();
    if (!owner || whom == Tell::nobody || (whom == Tell::target && !target)) return;
    // Tell::targetOrSelf gets past the check above without a target, so the owner is named
    // instead.
    const GeneralGameObject* named = whom == Tell::self || !target ? owner : target;
    emit(*owner, ev::CastingSpell, {spell.getId(), named->getId()});
}

int countUp(GameSpell& spell, const char* name) {
    const int count = spell.getVariable(name).getIntValue() + 1;
    spell.setVariable(name, count);
    return count;
}

void copyParams(const GameSpell& spell, VariableContainer& to, Names names) {
    for (const char* name : names) to.setVariable(name, spell.getParam(name));
}

Ref<GameEffect> effectOf(const GameSpell& spell, const char* parameter, Names copies) {
    const auto effect = newEffect(whole(spell, parameter), spell.getOwner());
    if (effect) copyParams(spell, *effect, copies);
    return effect;
}

bool applyToCaster(GameEffect* effect, const GameSpell& spell) {
    return spell.getOwner() && apply(effect, *spell.getOwner());
}

}  // namespace qd
