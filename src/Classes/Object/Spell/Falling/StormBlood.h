#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A row of drops that chases the hero: each lands a step nearer to where the hero is now, as a circle on the ground and
// a splash that hurts.
class StormBlood : public SpellNode {
 public:
    static StormBlood* create(qd::GameSpell* spell, qd::Id /*owner*/) { return make<StormBlood>(spell); }
    using SpellNode::SpellNode;

    void setRadius(float value) { radius = value; }
    void setInterval(float seconds) { interval = seconds; }
    void setNumber(int drops) { number = drops; }
    void setSpeed(float alongX, float alongZ) { longestStep = {std::abs(alongX), std::abs(alongZ)}; }
    void setCircleInfo(Node* layer, int skeletonId, const std::string& animation) {
        circle = {layer, skeletonId, animation};
    }
    void setBloodInfo(Node* layer, int skeletonId, const std::string& animation) {
        blood = {layer, skeletonId, animation};
    }
    void run();

 private:
    struct Piece {
        Weak<Node> layer;
        int skeletonId = 0;
        std::string animation;
    };
    void drop();
    void show(const Piece&, SpellObject*);

    float radius = 300;
    float interval = 0.5f;
    int number = 1;
    Vec2 longestStep{200, 200};
    Piece circle;
    Piece blood;
    qd::GamePosition position;
};
