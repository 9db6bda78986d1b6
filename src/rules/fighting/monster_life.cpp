#include "rules/fighting/monster_life.h"

#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "base/text.h"
#include "rules/effects/effect_rules.h"
#include "world/combat/BattleAttack.h"
#include "world/monster/GameBoss.h"

namespace qd {

void readyMonster(GameMonster& monster) {
    if (monster.getMonsterState() == MONSTERSTATE_NONE) monster.initAI();
    monster.setCollisionState(true);
}

void commitAttack(GameMonster& monster) {
    const Ref<GameSpell> spell(monster.castingSpell);
    const Ref<GeneralGameObject> target(monster.getCurrentTarget());
    if (spell && target && spell->canCastTo(target)) spell->actOn(target);
}

void commitBiteAttack(GameMonster& monster) {
    const Ref<GameSpell> spell(monster.castingSpell);
    const Ref<GeneralGameObject> target(monster.getDefaultTarget());
    if (spell && target) spell->actOn(target);
}

// Momentum has a sign. One that runs into a shot may have more of it than the shot.
static bool pushes(const BattleAttack& attack) { return attack.getMomentum() * attack.getOrientation() > 0; }

float knockBackOf(const BattleAttack& attack, const GameMonster& monster) {
    constexpr float seconds = 0.05f;
    if (!pushes(attack)) return 0;
    return float(base::ratio(attack.getMomentum(), monster.mass)) * seconds;
}

float deathThrowOf(const BattleAttack& attack) {
    constexpr float distance = 500;
    return attack.isCritical() && attack.isKilled() && pushes(attack) ? attack.getOrientation() * distance : 0;
}

void killMonster(GameMonster& monster, int deathType) {
    if (deathType > 0 && monster.getDeathType() >= 0) monster.setDeathType(deathType);
    monster.setMonsterState(MONSTERSTATE_DEATH);
}

void dieOfHit(GameMonster& monster, const BattleAttack& attack) {
    const bool isInTheAir = monster.isBeExternalControl() && monster.getGamePosition().y >= 0.001f;
    if (!attack.isKilled() || isInTheAir) return;
    killMonster(monster, monster.constDeathType ? monster.getDeathType() : attack.getDamageType());
}

bool switchesPhaseAtOnce(const GameMonster& monster) {
    const auto* boss = dynamic_cast<const GameBoss*>(&monster);
    const MonsterPhaseTemplate* phase = boss ? boss->getCurrentPhase() : nullptr;
    return !phase || !boss->findGameSpell(phase->trigger_spell_tmpl_id);
}

void endPhaseSwitch(GameMonster& boss) {
    if (boss.getMonsterState() != MONSTERSTATE_SWITCHPHASE) return;
    boss.setCollisionState(true);
    boss.stand();
}

bool followLink(GameSpell& spell, bool isDone) {
    const auto link = named<GameSpell>(spell, "linkSpell");
    auto* monster = dynamic_cast<GameMonster*>(spell.getOwner());
    spell.removeVariable("linkSpell");
    if (!link || !monster) return false;
    if (!isDone || monster->getMonsterState() != MONSTERSTATE_ATTACK || link->getVariable("count").getIntValue() <= 0) {
        link->removeVariable("playing");
        return false;
    }
    monster->castingSpell = link.get();
    link->castTo(monster->getCurrentTarget());
    return true;
}

void hideBehindCopies(GeneralGameObject& boss) {
    const auto watchesCopies = [](const auto& effect) { return effect->getVariable("monsterList").size() > 0; };
    if (!boss.isActive() || std::ranges::none_of(boss.getGameEffectList(), watchesCopies)) return;
    leaveBattle(boss);
    boss.setVariable("backstabShow", true);
}

GameMonster* endBackstab(GameMonster& copy) {
    const auto boss = named<GameMonster>(copy, "bossId");
    const bool comesBack = boss && boss->isActive() && boss->getVariable("backstabShow").getBoolValue();
    if (comesBack) {
        returnToBattle(*boss);
        for (const auto& enemy : enemiesOf(*boss))
            if (const auto stun = named<GameEffect>(*enemy, "stunId")) end(*stun);
    }
    killMonster(copy, 0);
    return comesBack ? boss.get() : nullptr;
}

}  // namespace qd
