#include "Classes/Object/Ambient/FollowAction.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Utils/UITools.h"
#include "world/monster/GameMonster.h"

using namespace engine;

FollowAction::FollowAction(Enemy* enemy, const qd::GamePosition& start)
    : bubble(createSequenceFrameAnimation("effect/kongqipao", 0, 9, 2, 1)),
      tail(Streak::create(2, 2, 100, {0, 255, 0}, "kongqipao_tail.png")),
      position(start),
      enemyId(enemy->getGameMonster() ? enemy->getGameMonster()->getId() : 0) {
    if (position.y < near) position.y = 200;
    bubble->setPosition(ConvertFromGameSpaceToWorldSpace(position));
    tail->setPosition(bubble->getPosition() + Vec2(0, 50));
    if (Node* layer = enemy->getParent()) {
        layer->addChild(bubble);
        layer->addChild(tail);
    }
    Scheduler::get().schedule(this, "follow", [this](float dt) { update(dt); });
    if (bubble->getX() < enemy->getGamePosition3D().x) bubble->setScaleX(-bubble->getScaleX());
    bubble->runAction(dynamic_cast<IntervalAction*>(bubble->userObject.get()));
}

FollowAction::~FollowAction() {
    Scheduler::get().unscheduleAll(this);
    bubble->removeFromParent();
    tail->removeFromParent();
}

void FollowAction::update(float dt) {
    Enemy* enemy = BattleField::running ? BattleField::running->views().getEnemy(enemyId) : nullptr;
    if (!enemy) return release();
    const qd::GamePosition goal = enemy->getGamePosition3D();
    const Vec2 way(goal.x - position.x, goal.z - position.z);
    if (std::abs(way.x) < near && std::abs(way.y) < near) return release();

    Vec2 step(near, dt * speed);
    if (std::abs(way.x) < near) {
        bubble->setRotation(way.y >= 0 ? -90 : 90);
    } else {
        const float angle = std::atan(way.y / way.x);
        step = Vec2(std::cos(angle), std::abs(std::sin(angle))) * (dt * speed);
        bubble->setRotation(-qd::radiansToDegrees(angle));
    }
    position.x += std::clamp(way.x, -step.x, step.x);
    position.z += std::clamp(way.y, -step.y, step.y);
    bubble->setPosition(ConvertFromGameSpaceToWorldSpace(position));
    bubble->setLocalZOrder(static_cast<int>(-position.z));
    tail->setPosition(bubble->getPosition() + Vec2(0, 50));
}
