#include "Classes/Object/Spell/Control/ObjectControlManager.h"

#include "Classes/Scene/Battle/battle_events.h"

ObjectControlManager::ObjectControlManager(qd::GameSpell* spell)
    : SpellNode(spell), casterId(cast.casterId()), lifetime(cast.findReal("time")) {
    listen(listeners, ev::ObjectControlManagerStop, [this](qd::Id& id) {
        if (id == casterId) destroy();
    });
}

void ObjectControlManager::run() {
    qd::GeneralGameObject* caster = activeFighter(casterId);
    if (!caster || !caster->getScene() || !BattleField::running) return destroy();
    if (lifetime) endAfter(*lifetime);
    scheduleUpdate();
    initData(*caster);
}

void ObjectControlManager::advance(float dt) {
    const Ref<qd::GeneralGameObject> caster = activeFighter(casterId);
    caster && caster->getScene() && BattleField::running ? drive(*caster, dt) : destroy();
}

void ObjectControlManager::tidy() { setKeepCasting(false); }

void ObjectControlManager::setKeepCasting(bool on) {
    if (std::exchange(keepsCasting, on) || on) keepCasting(casterId, on);
}

void ObjectControlManager::attackTarget(const qd::GamePosition& around, float dt) {
    damageTimer += dt;
    if (damageTimer <= cast.number("damageInterval")) return;
    damageTimer = 0;
    cast.actOn(cast.enemiesIn(rectAround(around, cast.number("attackWidth"), cast.number("attackLength"))));
}
