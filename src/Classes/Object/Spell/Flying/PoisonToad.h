#pragma once

#include "Classes/Object/Spell/SimpleAnimationObject.h"

// Hops after an enemy drawn by lot, and bursts when it is there or its time is up.
class PoisonToad : public SpellObject {
 public:
    static PoisonToad* create(qd::GameAction* step, int skeletonId) { return make<PoisonToad>(skeletonId, step); }
    using SpellObject::SpellObject;

    void initWithInfo(const std::string& toadAnimation, float lifeTime, float speed);
    void setExplodeInfo(int skeletonId, const std::string& group, float radius);
    void start();
    void searchTarget();
    void explosion();

 private:
    void advance(float dt) override;

    std::string toadAnimation;
    float lifeTime = 0;
    float speed = 0;
    int explodeSkeletonId = 0;
    std::string explodeAnimation;
    float explodeRadius = 0;
    qd::Id targetId = 0;
};

// The toad's burst. Its only group is "explosion".
class PoisionToadExplode : public SpellObject {
 public:
    static PoisionToadExplode* create(qd::GameAction* step, int skeletonId);
    PoisionToadExplode(qd::GameAction*, int skeletonId);

    void setExplodeInfo(const std::string& group, float radius);
    void explosion();
    void onExplosion() { cast.strike(cast.enemiesAround(getGamePosition3D(), radius)); }

 private:
    std::string group;
    float radius = 0;
};

// Hits and poisons all enemies in it at each cue. Its creator starts its animation.
class PoisonCircle : public SimpleAnimationObject {
 public:
    static PoisonCircle* create(qd::GameAction* step, int skeletonId) { return make<PoisonCircle>(skeletonId, step); }
    using SimpleAnimationObject::SimpleAnimationObject;

    void initWithInfo(float radius, int effectInfoId);
    void onAttack() override;

 private:
    int effectInfoId = 0;
};
