#pragma once
#include <functional>
#include <memory>

#include "core/event.h"

namespace qd {

// What the core needs of its host.
class Platform {
 public:
    virtual ~Platform() = default;
    virtual std::unique_ptr<GameEventContainer> createEventContainer() = 0;
    virtual void log(const char* text) = 0;        // one finished line
    virtual void logToFile(const char* text) = 0;  // likewise

    static Platform* getInstance() { return instance; }  // null until start-up

 protected:
    static inline Platform* instance = nullptr;
};

class EnginePlatform : public Platform {
 public:
    // Starts the core, once: logging, the platform and through it the game world. Later calls do nothing.
    static void initializeInstance(unsigned argument, const std::function<void(unsigned)>& initializeGameWorld);

    std::unique_ptr<GameEventContainer> createEventContainer() override;
    void log(const char* text) override;
    void logToFile(const char* text) override {}  // no log file is kept
};

}  // namespace qd
