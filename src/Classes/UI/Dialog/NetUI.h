#pragma once

#include "engine/engine.h"

// An invisible child of the login screen and the main scene. While it is on the stage it shows what the network and the
// loading of screens have to say; in a battle nothing disturbs.
class NetUI : public engine::Node {
 public:
    // The way to the town leads through scenes, which this room can't know: the launch sets it.
    static inline engine::Fn<> returnMainScene;

    void onEnter() override;
    void onExit() override;

 private:
    engine::Listeners listeners;
};
