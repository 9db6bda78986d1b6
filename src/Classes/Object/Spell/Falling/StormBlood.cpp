#include "Classes/Object/Spell/Falling/StormBlood.h"

#include <algorithm>

#include "Classes/Object/Spell/SimpleAnimationObject.h"
#include "world/avatar/GameAvatar.h"

void StormBlood::run() {
    constexpr int mostDrops = 100;
    if (!heroOnField()) return destroy();
    position = {heroOnField()->getGamePosition().x, 0, heroOnField()->getGamePosition().z};
    number = std::min(number, mostDrops);
    for (int i = 0; i < number; ++i) after(i * interval, [this] { drop(); });
    endAfter((number - 1) * interval);
}

void StormBlood::drop() {
    if (const qd::GameAvatar* hero = heroOnField()) {
        position.x += std::clamp(hero->getGamePosition().x - position.x, -longestStep.x, longestStep.x);
        position.z += std::clamp(hero->getGamePosition().z - position.z, -longestStep.y, longestStep.y);
    }
    show(circle, BlewAnimationObject::create(circle.skeletonId, cast.getSpell()));
    SimpleAnimationObject* splash = SimpleAnimationObject::create(blood.skeletonId, cast.getSpell());
    splash->setRadius(radius);
    show(blood, splash);
}

void StormBlood::show(const Piece& piece, SpellObject* view) {
    if (!piece.layer) return;
    view->setGamePosition(position);
    view->setReach(radius);
    piece.layer->addChild(view);
    view->startOrEnd(piece.animation);
}
