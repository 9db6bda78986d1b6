/*
 * Makes a spell step with a one-time copy of the owner's attributes, which ActionAttack later
 * reads through getStrength().
 */
#include "world/combat/GameAction.h"

#include "core/Platform.h"
#include "world/combat/GameSpell.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

Ref<GameAction> GameAction::create(Id id, GameSpell* spell) {
    if (!spell) return nullptr;
    auto action = Ref<GameAction>::adopt(new GameAction(id, spell));
    action->setEventContainer(Platform::getInstance()->createEventContainer());
    return action;
}

GameAction::GameAction(Id id, GameSpell* spell) : GameObject(id), spell(spell) {
    if (const GeneralGameObject* owner = spell->getOwner()) copyActionAttributes(*owner, *data);
}

GameAction::~GameAction() = default;

BaseValue* GameAction::get(const char* name) const { return data.get(name); }

// getSpell() is null from here on, so an ActionAttack must be built earlier.
void GameAction::onClean() { spell = nullptr; }

// Hits raise the bonus linearly: damage 100, 0.1 per hit, 3 hits and a spell factor of 2 give 100
// * 1.3 * 2 = 260.
float GameAction::getDamagePower(float hits) const {
    const AttackData& data = *this->data;
    return data.damage->value() * (1 + data.damageAddPercent->value() * hits) * data.spellAddPercent->value();
}

}  // namespace qd
