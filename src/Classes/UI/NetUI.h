#pragma once

#include "engine/engine.h"
#include "net/events.h"

// An invisible child of the login screen and the main scene. While it is on the stage it shows what the network and the
// loading of screens have to say; in a battle nothing disturbs.
class NetUI : public engine::Node {
 public:
    enum class Lost { timeOut = 1, noNetwork, socket, socketNotReached };

    // Screens of the shell, which it can't know itself. Whoever registers them sets these.
    static inline engine::Fn<Lost> showDisconnected;
    static inline engine::Fn<const qd::ev::LoginNotices&> showNotices;
    static inline engine::Fn<> returnMainScene;

    void onEnter() override;
    void onExit() override;

 private:
    engine::Listeners listeners;
};
