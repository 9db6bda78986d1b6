#include "Classes/Scene/SceneConfig.h"
#include "Classes/UI/MainScene/AccountPanel.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "app/workshop/samples/samples.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/instance/GameInstance.h"

namespace {

// Goes into the town, and acts there after a moment. A battle that somebody asked for meanwhile would lead out again.
void enterTown(Fn<MainScene&> then = [](MainScene&) {}) {
    if (auto* battle = qd::GameWorld::getInstance()->getRunningInstance()) qd::leaveStage(*battle);
    SceneConfig town;
    std::string music;
    town.readTown("scene/json/map_main_scene.json", music);
    Scene* scene = MainScene::createScene(town);
    auto* lobby = scene->getChild<MainScene>("mainScene");
    lobby->runAction(sequence(delay(0.5f), call([lobby, then] { then(*lobby); })));
    Director::get().replaceScene(scene);
}

}  // namespace

Samples lobbySamples() {
    return {
        {"AccountPanel", [] { place<AccountPanel>(); }},
        {"MainScene", [] { enterTown(); }, 3},
        {"MainScene.arriving", [] { enterTown(); }, 0.4f},
        {"MainScene.chips", [] { enterTown([](MainScene& lobby) { lobby.toggleChipMenu(); }); }, 3},
        {"MainScene.leftEnd",
         [] {
             enterTown([](MainScene& lobby) {
                 lobby.jumpToPercentBothDirection(0, 0);
                 lobby.onExpandClick();
             });
         },
         3},
        {"MainScene.rightEnd",
         [] {
             enterTown([](MainScene& lobby) {
                 lobby.jumpToPercentBothDirection(100, 0);
                 lobby.setEntranceVisible("RandomTraderEntrance", true);
             });
         },
         3},
    };
}
