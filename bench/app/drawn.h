#pragma once

#include <benchmark/benchmark.h>

#include "../rounds.h"
#include "app/workshop/ManualFrames.h"
#include "engine/drawing/canvas.h"

// What a frame costs all processors together, with its picture: a driver that draws in software counts, too.
inline void drawFrames(benchmark::State& state, ManualFrames& frames) {
    Canvas::get().onlyForPictures = false;
    for (int warming = 0; warming < rounds(30); ++warming) frames.frame();
    for (auto _ : state) frames.frame();
    Canvas::get().onlyForPictures = true;
    state.counters["limit_ms"] = 16;
}
