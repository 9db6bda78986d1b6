#include "Classes/Object/Spell/Ground/PurpleGourdProtected.h"

#include "Classes/Object/Shot/Bomb.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "world/battle_view.h"

PurpleGourdProtected* PurpleGourdProtected::create(int skeletonId, float duration, qd::Id ownerId) {
    return make<PurpleGourdProtected>(skeletonId, duration, ownerId);
}

PurpleGourdProtected::PurpleGourdProtected(int skeletonId, float duration, qd::Id ownerId)
    : SpellObject(skeletonId), duration(duration), ownerId(ownerId) {
    listen(listeners, ev::floatSky, [this](qd::Id& id) {
        if (id == this->ownerId) runAction(sequence(backOut(moveBy(0.2f, {0, 100})), moveBy(0.2f, {0, -100})));
    });
}

void PurpleGourdProtected::initAnimation(const std::string& enter, const std::string& stand) {
    standAnimation = stand;
    if (!start(enter)) start(stand);
}

void PurpleGourdProtected::advance(float) {
    if (age >= duration) return destroy();
    const auto owner = qd::findObject<qd::GeneralGameObject>(ownerId);
    if (!owner) return;
    owner->setVelocity({0, 0});
    if (BattleField::running && BattleField::running->hands().isEnableControl())
        BattleField::running->hands().enableControl(false);
}

void PurpleGourdProtected::tidy() {
    if (field && BattleField::running == field) BattleField::running->hands().enableControl(true);
    if (qd::GeneralGameObject* owner = activeFighter(ownerId)) owner->stand();
    if (qd::FighterView* view = qd::BattleView::running() ? qd::BattleView::running()->view(ownerId) : nullptr)
        view->setVisible(true);
}
