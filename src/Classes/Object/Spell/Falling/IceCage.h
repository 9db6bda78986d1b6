#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A ring of cone monsters rises round a fighter, then a great cone falls into it and freezes whom it hits. The boss
// keeps casting until then.
class IceCage : public SpellNode {
 public:
    static IceCage* create(qd::GameSpell*, qd::Id targetId, AnimationObject* boss);
    IceCage(qd::GameSpell*, qd::Id targetId);

    void run();
    void onConeOver(bool hit, const qd::Fighters&);

 private:
    void raiseConeMonster(float degrees);
    void dropCone();
    void tidy() override;

    qd::Id bossId;
    qd::Id targetId;
    qd::GamePosition centre;
    std::vector<qd::Id> coneMonsters;
};

// The cone: it forms in the air, falls, and tells its cage whom it has hit.
class ConeObject : public SpellObject {
 public:
    static ConeObject* create(int skeletonId, Node* layer, qd::GameSpell*);
    using SpellObject::SpellObject;

    void run();

    Weak<IceCage> cage;
    std::string startAni;
    std::string loopAni;
    std::string endAni;
    float downSpeed = 200;
    float radius = 300;
    float toHeight = 100;
    float formHeight = 0;

 private:
    enum Phase { forming, falling, landed };
    void advance(float dt) override;
    void onFinished(const std::string&, int) override;
    void hangAt(float height);
    void fall();

    Weak<Node> layer;
    Phase phase = forming;
};
