#include "world/EngineGameWorld.h"

#include "Classes/Template/loaders.h"
#include "base/clock.h"
#include "base/scheduler.h"
#include "core/Platform.h"
#include "core/clock.h"

void EngineGameWorld::loadAllTemplates() {
    ::loadAllTemplates();
    templateReader = std::make_unique<TemplateReader>();
}

void InitializeGameWorld(unsigned serverId) {
    using namespace qd;
    if (GameWorld::getInstance()) return;
    auto scheduler = std::make_unique<MessageScheduler>(std::make_unique<GeneralGameMessageDeliverer>());
    auto* world = new EngineGameWorld(std::move(scheduler));
    world->setEventContainer(Platform::getInstance()->createEventContainer());
    world->serverId = uint16_t(serverId);
    base::Random::get().seed(uint32_t(GetCurrentTime() / 1000));
    base::Scheduler::get().schedule(world, "GameWorldHeartbeat",
                                    [](float seconds) { GameWorld::getInstance()->update(seconds); });
    world->loadAllTemplates();
    GameWorld::setInstance(world);
}
