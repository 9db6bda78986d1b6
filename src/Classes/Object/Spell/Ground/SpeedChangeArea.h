#pragma once

#include <map>

#include "Classes/Object/Spell/SpellObject.h"

// A circle whose effect lies on each enemy for just as long as it stands inside. Each of its animations may be left
// out.
class SpeedChangeArea : public SpellObject {
 public:
    static SpeedChangeArea* create(qd::GameSpell* spell, int skeletonId);
    using SpellObject::SpellObject;

    using SpellObject::init;
    void init(float radius, float duration, float ratio);
    void setStartAnimation(const std::string& name) { startAnimation = name; }
    void setLoopAnimation(const std::string& name) { loopAnimation = name; }
    void setEndAnimation(const std::string& name) { endAnimation = name; }
    void setEffectId(unsigned tmplId) { effectId = tmplId; }
    void run();
    void destroy() override;  // after its end animation

 private:
    void advance(float) override;
    void onFinished(const std::string& animation, int) override;
    void tidy() override;

    float radius = 300;
    float duration = 5;
    float effectRatio = 0.5f;
    std::string startAnimation;
    std::string loopAnimation;
    std::string endAnimation;
    unsigned effectId = 0;
    bool ending = false;
    std::map<qd::Id, qd::Id> managedEffects;  // by fighter
};
