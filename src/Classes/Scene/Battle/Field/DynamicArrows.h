#pragma once

#include <vector>

#include "Classes/Scene/Battle/BattleField.h"

namespace qd {
class GeneralGameObject;
}

// A trail of arrows from the avatar to a marked place, until it stands there.
class DynamicArrows {
 public:
    explicit DynamicArrows(BattleField& field) : field(field) {}

    void lead(const qd::GeneralGameObject& avatar, const engine::Rect& ground);  // in place of the trail before
    void clearArrows();

 private:
    void layoutArrows(const qd::GamePosition& avatar);

    BattleField& field;
    engine::Rect goal;
    engine::Vec2 goalOnScreen;
    engine::Weak<engine::SkeletonNode> marker;
    std::vector<engine::Ref<engine::SkeletonNode>> arrows;
    engine::Listeners listeners;
};
