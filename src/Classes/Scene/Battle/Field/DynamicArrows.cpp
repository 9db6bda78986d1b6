#include "Classes/Scene/Battle/Field/DynamicArrows.h"

#include <cmath>
#include <numbers>

#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/listening.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"

using namespace engine;

namespace {

constexpr int markerSkeleton = 7007;
constexpr int arrowSkeleton = 110925;
constexpr int mostArrows = 20;
constexpr int fewestArrows = 3;
constexpr float arrowSpacing = 100;
constexpr int onTheGround = -10000;  // under everybody's feet

}  // namespace

void DynamicArrows::lead(const qd::GeneralGameObject& avatar, const Rect& ground) {
    if (marker) marker->removeFromParent();
    clearArrows();
    goal = ground;
    const Vec2 centre(ground.x + ground.width / 2, ground.y + ground.height / 2);
    goalOnScreen = ConvertFromGameSpaceToWorldSpace(centre);

    if ((marker = createSkeleton(markerSkeleton))) {
        marker->setPosition(goalOnScreen);
        marker->setAnimation(0, "stand", true);
        field.landscape().logicLayer()->addChild(marker, -static_cast<int>(centre.y));
    }
    static constexpr const char* phases[] = {"stand", "stand1", "stand2"};
    for (int i = 0; i < mostArrows; ++i) {
        SkeletonNode* arrow = createSkeleton(arrowSkeleton);
        if (!arrow) break;
        arrow->setAnimation(0, phases[i % 3], true);
        field.landscape().logicLayer()->addChild(arrow, onTheGround);
        arrows.emplace_back(arrow);
    }
    listen(listeners, qd::ev::UpdateGeneralGameObjectPosition, [this, id = avatar.getId()](qd::IdPosition& moved) {
        if (moved.id == id) layoutArrows({moved.x, moved.y, moved.z});
    });
    layoutArrows(avatar.getGamePosition());
}

void DynamicArrows::layoutArrows(const qd::GamePosition& avatar) {
    if (goal.contains({avatar.x, avatar.z})) {
        if (SkeletonNode* leaving = marker) {
            leaving->onComplete = [leaving](int, int) { leaving->removeFromParent(); };
            leaving->setAnimation(0, "death", false);
        }
        return clearArrows();
    }
    const Vec2 from = ConvertFromGameSpaceToWorldSpace(avatar);
    const Vec2 way = goalOnScreen - from;
    const int shown = std::max(fewestArrows, static_cast<int>(way.length() / arrowSpacing));
    for (int i = 0; SkeletonNode * arrow : arrows) {
        arrow->setVisible(i++ < shown);
        arrow->setPosition(from + way * (static_cast<float>(i) / shown));
        arrow->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    }
}

void DynamicArrows::clearArrows() {
    for (const auto& arrow : std::exchange(arrows, {})) arrow->removeFromParent();
    listeners.clear();
}
