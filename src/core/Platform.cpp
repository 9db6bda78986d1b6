/*
 * Starts the core on its engine host and passes log lines on to the base log.
 */
#include "core/Platform.h"

#include "base/log.h"
#include "core/clock.h"
#include "core/log.h"

namespace qd {

void EnginePlatform::initializeInstance(unsigned argument, const std::function<void(unsigned)>& initializeGameWorld) {
    if (instance) return;
    RefreshCurrentTime();
    SetLoggingLevel(2);
    // Set before the callback, so the game world can already reach Platform::getInstance() while
    // it starts.
    instance = new EnginePlatform;  // lives as long as the program
    initializeGameWorld(argument);
}

std::unique_ptr<GameEventContainer> EnginePlatform::createEventContainer() {
    return std::make_unique<GameEventContainer>();
}

// The fixed format keeps a percent sign in the text literal.
void EnginePlatform::log(const char* text) { base::log("%s", text); }

}  // namespace qd
