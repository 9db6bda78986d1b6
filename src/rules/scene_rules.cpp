// Scenes have no special rules yet: both names accept everyone.
#include "rules/registration.h"
#include "world/strategies.h"

namespace qd {

void registerSceneLogics() {
    auto& scenes = Strategies<SceneLogic>::getInstance();
    scenes.add<SceneLogic>("DefaultSceneLogic");
    scenes.add<SceneLogic>("RacingSceneLogic");
}

}  // namespace qd
