#include "Classes/Object/Handler/spotlight.h"

#include <algorithm>

#include "Classes/Object/Handler/Caster.h"
#include "Classes/Template/SpellTemplate.h"

void takeSpotlight(const Caster& caster) {
    constexpr int longest = 5000;  // ms
    const float seconds = static_cast<float>(std::clamp(caster.spell.getTemplate()->kingTime, 0, longest)) / 1000;
    caster.field.standstill().handlerKing(&caster.view, false);
    caster.field.sceneNode()->runAction(sequence(delay(seconds), call([view = Ref<AnimationObject>(&caster.view)] {
                                                     if (BattleField::running)
                                                         BattleField::running->standstill().handlerKing(view, true);
                                                 })));
}
