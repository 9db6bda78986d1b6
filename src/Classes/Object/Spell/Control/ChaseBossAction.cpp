#include "Classes/Object/Spell/Control/ChaseBossAction.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

ChaseBossAction::ChaseBossAction(int skeletonId) : SpellObject(skeletonId) {
    setAnimationCollection(
        {{"stand", {mainTrack, {"stand"}}}, {"chaseAttack", {mainTrack, {"chaseLand", "chaseAttack", "stand"}}}});
    installGroupHandler("chaseAttack", "ChaseAnimationGroup_chaseAttack");
    installGroupHandler("stand", "ChaseAnimationGroup_stand");
    installStartHandler("chaseAttack", "ChaseAnimationStart_chaseAttack");
    installEventHandler("onAttack", "ChaseAnimationEvent_onAttack");
}

void ChaseBossAction::pullTarget() {
    constexpr float seconds = 0.75f;
    const auto hero = qd::findObject<qd::GameAvatar>(targetId);
    if (!hero) return;
    hero->setAvatarState(qd::AVATARSTATE_STUN);
    const qd::GamePosition here = getGamePosition3D();
    const float way = std::hypot(here.x - hero->getGamePosition().x, here.y - hero->getGamePosition().y);
    forceMove(*hero, "MoveToTargetBySpeedLogic",
              {{"posX", here.x},
               {"posY", here.y},
               {"posZ", here.z},
               {"boxX", hero->getBoxSize().x / 2},
               {"controlSpeed", static_cast<int>(way / seconds)}},
              targetId);
}

float ChaseBossAction::landingX(const qd::GeneralGameObject& target) const {
    constexpr float way = 500;
    const float x = target.getGamePosition().x;
    const float halfBlock = target.getBlockSize().x / 2;
    if (target.getOrientation() == 1) {
        const float left = target.getScene()->getMovableLeftDownPoint(x).x;
        return std::max(x - way, left == 0 ? halfBlock : left);
    }
    BattleField& field = *BattleField::running;
    const float right = target.getScene()->getMovableRightUpPoint(x).x;
    const float shown =
        field.sceneNode()->getContentSize().width * std::abs(field.landscape().battleField()->getScaleX());
    return std::min(x + way, shown <= right ? right - halfBlock : right);
}

void ChaseBossAction::throwTarget() {
    const auto hero = qd::findObject<qd::GameAvatar>(targetId);
    if (!hero || !hero->getScene() || !BattleField::running) return;
    if (AnimationObject* view = viewOfFighter(targetId)) {
        view->play("emNormal");
        view->removeStunEffect();
    }
    hero->setOrientation(getGamePosition3D().x > hero->getGamePosition().x ? 1 : -1);
    emit(*hero, qd::ev::MonsterControlEffectEnd, qd::Id(targetId));
    const qd::GamePosition from = hero->getGamePosition();
    auto* flight = ParabolicUpdatePos3DAction::create({landingX(*hero) - from.x, 2000 - from.y, 0}, from, false);
    flight->setGameObject(hero);
    BattleField::running->hands().enableControl(false);
    const auto land = [id = targetId] {
        const auto fallen = qd::findObject<qd::GameAvatar>(id);
        if (!fallen) return;
        fallen->setHp(0, true);
        fallen->setAvatarState(qd::AVATARSTATE_DEATH);
        fallen->clearNonStaticGameEffects();
        if (BattleField::running) BattleField::running->hands().enableControl(true);
    };
    emit(*hero, ev::toSkyEvent, {targetId, sequence(flight, call(land))});
}

void ChaseBossAction::standAndReport() {
    play("stand");
    const auto hero = qd::findObject<qd::GameAvatar>(targetId);
    if (qd::GameInstance* instance = hero ? qd::instanceOf(*hero) : nullptr) emit(*instance, qd::ev::chaseHandleFinish);
}
