// A first start: from nothing to the login picture, with the start pictures and the update on the manual clock.
#include <benchmark/benchmark.h>

#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/workshop/Tour.h"
#include "engine/drawing/canvas.h"

using namespace engine;

namespace {

// Once, for only the first start of a process is a cold one. The processor time is that of all threads, and includes
// opening the surface and drawing and saving the picture; the server is a process of its own.
void fromStartToLoginPicture(benchmark::State& state) {
    setLogSink([](const char*) {});
    const Surroundings surroundings({}, Surroundings::Guest::newcomer);
    ManualFrames frames;
    AppDelegate game;
    game.localPort = surroundings.getPort();
    Canvas::get().onlyForPictures = true;
    Director::get().setSurface(Surface::offscreen);
    takeErrors();  // of the figures before, which would end the tour
    for (auto _ : state) {
        const bool arrived = game.onLaunch() && Tour(frames, "").play("wait AccountUI") &&
                             Director::get().saveFrame(Files::get().getWritablePath() + "login.png");
        if (!arrived) state.SkipWithError("no login picture");
    }
    state.counters["limit_ms"] = 1000;
}
BENCHMARK(fromStartToLoginPicture)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace
