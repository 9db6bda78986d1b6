/*
 * Shows a panel with the scene's name on a plain background and calls goBack once the panel has
 * left its parent, which update checks every frame.
 */
#include "Classes/Scene/ComingLaterScene.h"

#include "Classes/UI/Dialog/ComingLaterUI.h"

namespace {

constexpr Color3 dusk{81, 103, 158};

}  // namespace

Scene* ComingLaterScene::create(Str sceneName, Fn<> goBack) {
    auto* scene = make<ComingLaterScene>();
    scene->goBack = std::move(goBack);
    scene->addChild(ColorLayer::create(dusk));
    scene->panel = ComingLaterUI::of(sceneName);
    scene->panel->setAnchorPoint({0, 0});
    scene->panel->setScale(2);
    scene->addChild(scene->panel);
    scene->scheduleUpdate();
    return scene;
}

void ComingLaterScene::update(float) {
    if (panel->getParent()) return;
    // Stopped first, so goBack is called once.
    unscheduleUpdate();
    goBack();
}
