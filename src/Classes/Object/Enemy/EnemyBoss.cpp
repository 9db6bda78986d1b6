#include "Classes/Object/Enemy/EnemyBoss.h"

#include "Classes/Object/Enemy/enemy_groups.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "core/GameObjectManager.h"
#include "rules/fighting/monster_life.h"
#include "world/monster/GameBoss.h"

using Phase = qd::MonsterPhaseTemplate;

EnemyBoss* EnemyBoss::create(qd::Id monsterId, int skeletonId) {
    const auto monster = qd::findObject<qd::GameMonster>(monsterId);
    if (!monster) return nullptr;
    auto* boss = make<EnemyBoss>(*monster, skeletonId);
    boss->prepare(bossGroups());
    raise(ev::BossEmerge, *boss);
    return boss;
}

EnemyBoss::EnemyBoss(qd::GameMonster& monster, int skeletonId) : Enemy(monster, skeletonId) {
    isBreakable = templateBreakable = false;
    setPhoto("ui/photo/dakelvaraTX1.png");
}

std::string EnemyBoss::ofPhase(std::string Phase::* animation, const char* otherwise) const {
    const auto* boss = dynamic_cast<const qd::GameBoss*>(getGameMonster());
    const Phase* phase = boss ? boss->getCurrentPhase() : nullptr;
    return phase && !(phase->*animation).empty() ? phase->*animation : otherwise;
}

void EnemyBoss::standAnimation() { playAnimation(ofPhase(&Phase::standAnimation, "stand")); }

void EnemyBoss::walkAnimation() {
    const bool limps = getGameMonster() && getGameMonster()->isSevereWounded();
    if (limps && (playIfKnown(ofPhase(&Phase::walkWoundedAnimation, "")) || playIfKnown("walkWounded"))) return;
    playAnimation(ofPhase(&Phase::walkAnimation, "walk"));
}

void EnemyBoss::woundAnimation() {
    if (!isControlled()) playAnimation(ofPhase(&Phase::woundAnimation, "standWound"));
}

void EnemyBoss::stunAnimation() {
    playAnimation(ofPhase(&Phase::stunAnimation, "stun"));
    addStunEffect();
}

std::string EnemyBoss::deathName() const { return ofPhase(&Phase::deathAnimation, "deathFly"); }

void EnemyBoss::onSwitchPhase() {
    if (!qd::switchesPhaseAtOnce(*getGameMonster())) return;
    wearAura(formAura, "animation");
    runAction(call([this] {
        if (auto* monster = getGameMonster()) qd::endPhaseSwitch(*monster);
    }));
}

void EnemyBoss::wearAura(int skeletonId, const std::string& animation, int z) {
    SkeletonNode* aura = createSkeleton(skeletonId);
    if (!aura) return;
    if (Node* former = getChildByTag(auraTag)) former->removeFromParent();
    aura->setAnimation(0, animation, true);
    addChild(aura, z, auraTag);
}
