#pragma once

#include "engine/skeletons/skeleton.h"
#include "world/types.h"

namespace qd {
class GameTrigger;
}

// Marks a trigger on the ground for as long as it is enabled. Most triggers have no skeleton and show nothing.
class Trigger : public engine::Object {
 public:
    static Trigger* create(qd::Id id, engine::Node* layer) { return engine::make<Trigger>(id, layer); }
    Trigger(qd::Id, engine::Node* layer);
    ~Trigger() override;

    qd::GameTrigger* getGameTrigger() const;
    void onEnable();
    void onDisable();
    void pause();
    void resume();
    bool isPaused() const { return paused; }
    void reset();  // as its trigger is now

 private:
    const qd::Id id;
    bool paused = false;
    engine::Ref<engine::SkeletonNode> mark;
};
