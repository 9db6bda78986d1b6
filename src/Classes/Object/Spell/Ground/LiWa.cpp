#include "Classes/Object/Spell/Ground/LiWa.h"

LiWa::LiWa(int skeletonId, qd::GameAction* step) : SpellObject(skeletonId, step) {
    addAnimationGroup("earthAttack", {mainTrack, {"specialEnter", "earthSpike", "leave"}});
    installGroupHandler("earthAttack", "LiWaAnimationGroup_earthAttack");
    installAnimationHandler("earthSpike", "LiWaAnimation_earthAttackLoop");
    installStartHandler("earthSpike", "LiWaAnimationStart_earthAttackLoop");
    installEventHandler("onAttack", "LiWaAnimationEvent_onAttack");
}

void LiWa::initData(qd::GameSpell* spell) {
    const Cast source(spell);
    count = source.count("count");
    loopRatio = source.number("loopRatio", 1);
    if (loopRatio <= 0) loopRatio = 1;
    radius = source.number("radius");
    warningAnimation = source.text("warningAnimation");
    baseRatio = getState()->timeScale;
    setReach(radius);
}

void LiWa::showWarning() {
    if (!warningNode || warningNode->isVisible()) return;
    warningNode->setVisible(true);
    warningNode->setAnimation(0, warningAnimation, true);
}

void LiWa::destroyWarningNode() {
    if (warningNode) warningNode->removeFromParent();
}

void tossUp(const Cast& cast, const qd::Fighters& enemies) {
    const auto lift = [cast](qd::BattleAttack& done) {
        if (done.isDodge() || !done.getTarget()->canBeExternalControl()) return;
        Cast::Variables variables;
        for (const char* name : {"upSpeed", "upTime", "downSpeed"}) variables.emplace_back(name, cast.param(name));
        forceMove(*done.getTarget(), "SlightFloatControlLogic", variables);
    };
    cast.strike(enemies, [&](qd::BattleAttack& attack) { attack.registerCompleteHandler(lift); });
}

void LiWa::onAttack() { tossUp(cast, cast.enemiesAround(getGamePosition3D(), radius)); }
