#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A head and a stretched tail that span a strip in front of their caster. At the cue the whole strip is hit.
class AirBolt : public OneShotObject {
 public:
    static AirBolt* create(int skeletonId, qd::GameSpell*, Node* parent);
    AirBolt(int skeletonId, qd::GameSpell*, Node* parent);

    // The range is the strip's length and depth. Starts both animations.
    void initWithInfo(qd::GameOrientation, float headWidth, const std::string& headAnimation, float tailWidth,
                      const std::string& tailAnimation, Size range);
    void setGamePosition(const qd::GamePosition&) override;
    void setTimeScale(float);
    void onAttack() override;

 private:
    void placeTail();

    Ref<SpellObject> tail;
    float headWidth = 0;
    Size range;
};
