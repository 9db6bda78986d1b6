#pragma once

#include "engine/engine.h"

// Answers events that matter whatever is on the screen.
class EventHandleManager {
 public:
    static EventHandleManager* getInstance();

    void startEventHandle();  // once, at the launch
    void addCustomEventListener(const std::string& name, engine::Fn<engine::Event&> callback);

 private:
    engine::Listeners listeners;
};
