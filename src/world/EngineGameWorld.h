// Brings up the one game world: scheduler, events, data tables and the frame's beat.
#pragma once

#include "Classes/Template/TemplateReader.h"
#include "world/GameWorld.h"

class EngineGameWorld : public qd::GameWorld {
 public:
    using GameWorld::GameWorld;
    void loadAllTemplates();

 private:
    std::unique_ptr<TemplateReader> templateReader;
};

// Does nothing when there is a world already.
void InitializeGameWorld(unsigned serverId);
