#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Spikes that break out of the ground "count" times, under a warning, and lift whom they hit a little.
class LiWa : public SpellObject {
 public:
    static LiWa* create(int skeletonId, qd::GameAction* step) { return make<LiWa>(skeletonId, step); }
    LiWa(int skeletonId, qd::GameAction*);

    void initData(qd::GameSpell*);
    void setWarningNode(SkeletonNode* node) { warningNode = takeAlong(node); }  // hidden until the first spikes
    void run() { play("earthAttack"); }

    void showWarning();
    void destroyWarningNode();
    float getOrignalRatio() const { return baseRatio; }
    float getLoopRatio() const { return loopRatio; }
    int getCount() const { return count; }
    void setCount(int left) { count = left; }
    void onAttack() override;

 private:
    Weak<SkeletonNode> warningNode;
    std::string warningAnimation;
    int count = 1;
    float loopRatio = 1;  // how fast the spikes play
    float baseRatio = 1;
    float radius = 0;
};

void tossUp(const Cast&, const qd::Fighters&);  // strikes them, and lifts whom that hits a little
