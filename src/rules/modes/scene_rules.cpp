// Scenes have no special rules yet: both names accept everyone.
#include "rules/registration.h"
#include "world/strategies.h"

namespace qd {

namespace {

struct DefaultSceneLogic : SceneLogic {};
struct RacingSceneLogic : SceneLogic {};

}  // namespace

void registerSceneLogics() {
    auto& scenes = Strategies<SceneLogic>::getInstance();
    scenes.add<DefaultSceneLogic>("DefaultSceneLogic");
    scenes.add<RacingSceneLogic>("RacingSceneLogic");
}

}  // namespace qd
