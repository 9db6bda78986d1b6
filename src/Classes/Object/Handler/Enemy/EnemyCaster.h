// A caster that is a creature or a boss.
#pragma once

#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Handler/Caster.h"
#include "Classes/Object/Spell/SpellObject.h"

struct EnemyCaster : Caster {
    static std::optional<EnemyCaster> of(Enemy& view, qd::GameSpell*);

    Enemy& enemy;
    qd::GameMonster& monster;

    // A ring where something will land and hurt within a radius, until it is taken away by its tag or name.
    SpellObject* markLanding(int skeletonId, const qd::GamePosition&, float scale, float radius) const;
    // The ring of something that will burst there in so many seconds.
    void markBurst(const qd::GamePosition&, float radius, float seconds) const;
    // The same for a blow along the caster's lane, between two points of it and so deep to each side.
    void markLane(float fromX, float toX, float halfDepth, float seconds) const;
    // And for one that strikes the whole depth of the ground.
    void markBand(float fromX, float toX, float seconds) const;
    // One more monster in the caster's section. Null when there is no such section or record.
    qd::GameMonster* summon(const char* key, const std::string& emergeMode, const qd::GamePosition&) const;
    Sprite* castShadow(Node& parent, Vec2 at = {}) const;

 private:
    void markStretch(float fromX, float toX, float z, float depth, float seconds) const;
};

// Ends an animation that is played again for as long as the view is waiting for something.
template <class Owner>
auto loopWhile(bool Owner::* flag) {
    return [flag](Enemy& enemy) { return enemy.*flag ? ANIMATION_AGAIN : ANIMATION_NEXT; };
}

// The families of the creatures' moves.
void registerEnemyStates(HandlerTable<Enemy>&);
void registerEnemyCharges(HandlerTable<Enemy>&);
void registerEnemyThrows(HandlerTable<Enemy>&);
void registerEnemyAreas(HandlerTable<Enemy>&);
