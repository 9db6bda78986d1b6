#include "app/workshop/ManualFrames.h"

#include <SDL.h>

#include <algorithm>
#include <thread>

#include "engine/engine.h"
#include "net/AssetUpdater.h"
#include "net/NetHandler.h"
#include "net/SocketManager.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

constexpr int64_t second = 1'000'000'000;

}  // namespace

ManualFrames::ManualFrames(const std::string& clockFile) : clock(Clock::get().wallMs()) {
    if (!clockFile.empty()) {
        clock.ns = shown.emplace(clockFile).getMoved();
        clock.startMs = shown->beginningMs();
    }
    Clock::set(&clock);
    Input::get().letAllGo();  // the last tap was made on another clock
    // Else Ctrl+C would only be an event, which few of these programs read.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
}
ManualFrames::~ManualFrames() { Clock::set(nullptr); }

void ManualFrames::setLate(float seconds) {
    if (!late) late.emplace(seconds);
    late->seconds = seconds;
}

void ManualFrames::loseAnswers(int count) {
    if (!late) setLate(frameSeconds);
    late->toLose = count;
}

void ManualFrames::settle() {
    while (late && (late->isHolding() || HttpClient::get().getOutstanding() > 0)) frame();
}

// Looking often would keep the server itself from a busy processor.
void ManualFrames::waitForAnswers() {
    const bool atServersPace = late && late->seconds <= 0;
    if (atServersPace && HttpClient::get().getOutstanding() > 0)
        std::this_thread::sleep_for(std::chrono::duration<float>(frameSeconds));
    for (auto nap = 100us; (!atServersPace && HttpClient::get().getOutstanding() > 0) || AssetUpdater::isBusy() ||
                           SocketManager::getInstance()->isAnswerDue();
         nap = std::min(nap * 2, 3200us)) {
        std::this_thread::sleep_for(nap);
        runMainThreadQueue();
    }
    Textures::get().waitForDecoding();
}

// The pier tells by itself what time brings, so it is asked for a sign of life once a second.
void ManualFrames::move(int64_t ns) {
    const int64_t before = clock.ns;
    clock.ns += ns;
    if (!shown) return;
    shown->setMoved(clock.ns);
    if (before / second < clock.ns / second && SocketManager::getInstance()->isConnected())
        NetHandler::getInstance()->survivalHeartbeat(0);
}

void ManualFrames::alignClock() { move(second - clock.ns % second); }

void ManualFrames::frame() {
    waitForAnswers();
    move(int64_t(frameSeconds * 1e9));
    Director::get().step(frameSeconds);
}

void ManualFrames::pass(float seconds) {
    for (float passed = 0; passed < seconds; passed += frameSeconds) frame();
}

bool ManualFrames::passUntil(const std::function<bool()>& done, float seconds) {
    for (float passed = 0; passed < seconds; passed += frameSeconds) {
        if (done()) return true;
        frame();
        std::this_thread::sleep_for(passed < seconds - 4 ? 100us
                                                         : 4ms);  // for threads that say nothing until they are done
    }
    return done();
}
