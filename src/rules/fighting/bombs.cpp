#include "rules/fighting/bombs.h"

namespace qd {

void noteBomb(GameSpell& spell, int number, const GamePosition& landing) {
    if (spell.getVariable("bombs").isNull()) spell.setVariable("bombs", AnyDict());
    AnyArray place;
    for (const float coordinate : {landing.x, landing.y, landing.z}) place.pushBack(coordinate);
    AnyDict bombs(spell.getVariable("bombs"));
    bombs[std::to_string(number)] = place;
}

std::optional<GamePosition> findBomb(const GameSpell& spell, int number) {
    const AnyValue& place = spell.getVariable("bombs").at(std::to_string(number));
    if (place.isNull()) return {};
    return GamePosition{place[0].getFloatValue(), place[1].getFloatValue(), place[2].getFloatValue()};
}

void burstBomb(GameSpell& spell, int number, GameAction* step) {
    const Ref<GameSpell> keep(&spell);
    spell.setVariable("currId", number);
    step ? spell.actOn(nullptr, step) : spell.actOn(nullptr);
    spell.removeVariable("currId");
    AnyDict bombs(spell.getVariable("bombs"));
    bombs.erase(std::to_string(number));
    if (bombs.size() == 0) spell.removeVariable("bombs");
}

}  // namespace qd
