// What the skeletons of spells and effects do at their cues and ends.
#include "Classes/Object/Handler/HandlerTable.h"
#include "Classes/Object/Handler/register_handlers.h"
#include "Classes/Scene/Battle/BattleField.h"

namespace {

void shakeAsNamed(AnimationObject&, const SkeletonEvent& cue) {
    if (BattleField::running) BattleField::running->landscape().shakeScreen(cue.name);
}

}  // namespace

void registerEffectObjectHandlers() {
    HandlerTable<AnimationObject> any;
    any.event("AnimationObjectAnimationEvent_onShakeH", shakeAsNamed);
    any.event("AnimationObjectAnimationEvent_onShakeV", shakeAsNamed);
}
