#pragma once

#include "engine/engine.h"
#include "world/types.h"

class Enemy;

// An air bubble with a green tail that flies to an enemy. Made with a plain `new`: it runs by itself, and lets go of
// itself when it arrives or the enemy is gone.
class FollowAction : public engine::Object {
 public:
    FollowAction(Enemy* enemy, const qd::GamePosition& start);
    ~FollowAction() override;

    void update(float dt);

 private:
    static constexpr float speed = 4000;
    static constexpr float near = 5;

    engine::Ref<engine::Sprite> bubble;
    engine::Ref<engine::Streak> tail;
    qd::GamePosition position;
    qd::Id enemyId;
};
