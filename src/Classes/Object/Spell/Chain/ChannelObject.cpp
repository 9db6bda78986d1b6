#include "Classes/Object/Spell/Chain/ChannelObject.h"

#include "Classes/Scene/Battle/battle_events.h"

void ChannelObject::run(qd::GeneralGameObject* target) {
    if (!target || !cast.caster()) return destroy();
    targetId = target->getId();
    listen(listeners, ev::ChannelObjectEnd, [this](qd::GeneralGameObject& fighter) {
        if (fighter.getId() == cast.casterId()) destroy();
    });
    endAfter(cast.seconds("time"));
    scheduleUpdate();
    build(cast.whole("resId"), cast.text("aniName"), cast.number("resWidth"), 8, cast.number("resHeight", 100));
    autoDrawAnimation(0);
    if (isOver()) return;
    const Cast::Variables ofSpell{{"spellId", cast.getSpell()->getId()}, {"ratio", cast.param("ratio")}};
    casterEffect = cast.putEffect(cast.findWhole("effectId").value_or(0), *cast.caster(), ofSpell);
    targetEffect = cast.putEffect(cast.findWhole("targetEffectId").value_or(0), *target, ofSpell);
}

void ChannelObject::autoDrawAnimation(float dt) {
    const qd::GeneralGameObject* caster = activeFighter(cast.casterId());
    qd::GeneralGameObject* target = activeFighter(targetId);
    if (!caster || !target) return destroy();
    stretch(pointOn(*caster, 0.25f), pointOn(*target, 0.25f));
    sinceStrike += dt;
    if (sinceStrike <= cast.seconds("interval")) return;
    sinceStrike = 0;
    cast.strike({target});
}

void ChannelObject::tidy() {
    cancelEffect(casterEffect);
    cancelEffect(targetEffect);
    if (qd::GeneralGameObject* target = activeFighter(targetId))
        cast.putBuff(cast.findWhole("effectInfoId").value_or(0), *target);
}
