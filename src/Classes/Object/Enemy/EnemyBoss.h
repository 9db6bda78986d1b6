// A boss on the screen: nothing breaks its moves, and each of its phases may have animations of its own.
#pragma once

#include "Classes/Object/Enemy/Enemy.h"

namespace qd {
struct MonsterPhaseTemplate;
}

class EnemyBoss : public Enemy {
 public:
    static EnemyBoss* create(qd::Id monsterId, int skeletonId);  // announces "BossEmerge"; null without the monster
    EnemyBoss(qd::GameMonster&, int skeletonId);

    void standAnimation() override;
    void walkAnimation() override;
    void woundAnimation() override;
    void stunAnimation() override;

    void wearAura(int skeletonId, const std::string& animation, int z = 0);  // the mark of a new form, until it dies
    static constexpr int formAura = 3005;

    int jumpCount = 0;

 private:
    void onSwitchPhase() override;
    std::string deathName() const override;
    std::string ofPhase(std::string qd::MonsterPhaseTemplate::* animation, const char* otherwise) const;
};
