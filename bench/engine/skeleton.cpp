#include "engine/skeletons/skeleton.h"

#include <benchmark/benchmark.h>

#include <memory>

#include "engine/skeletons/skeleton_files.h"

using namespace engine;

namespace {

// Four limbs of ten bones; each bone turns by a curve, and a constraint holds each limb's end.
std::string figure() {
    std::string bones = R"({"name":"root"},{"name":"goal","x":60,"y":60})";
    std::string keys;
    for (int i = 2; i < 40; ++i) {
        const std::string name = "b" + std::to_string(i);
        const std::string parent = i % 10 == 2 ? "root" : "b" + std::to_string(i - 1);
        bones += R"(,{"name":")" + name + R"(","parent":")" + parent + R"(","x":10,"length":10})";
        keys +=
            (keys.empty() ? "\"" : ",\"") + name +
            R"(":{"rotate":[{"time":0,"angle":10,"curve":[0.25,0,0.75,1]},{"time":0.5,"angle":40,"curve":[0.25,0,0.75,1]},{"time":1,"angle":10}]})";
    }
    return R"({"bones":[)" + bones +
           R"(],"ik":[{"name":"i","bones":["b38","b39"],"target":"goal"}],"animations":{"run":{"bones":{)" + keys +
           "}}}}";
}

struct Figure {
    Skeleton skeleton;
    AnimationState state;

    explicit Figure(const SkeletonDef& def) : skeleton(def), state(def) { state.setAnimation(0, "run", true); }
};

// One frame of a battle: the limit is 1 ms.
void poseHundredFigures(benchmark::State& run) {
    const SkeletonAtlas atlas;
    const auto def = SkeletonBinary(atlas).readSkeletonData(packSkeleton(figure(), "figure"), "figure");
    std::vector<std::unique_ptr<Figure>> figures;
    for (int i = 0; i < 100; ++i) figures.push_back(std::make_unique<Figure>(*def));
    for (auto _ : run) {
        for (const auto& figure : figures) {
            figure->state.advance(1 / 60.f);
            figure->state.apply(figure->skeleton);
            figure->skeleton.updateWorldTransform();
        }
        benchmark::DoNotOptimize(figures.back()->skeleton.bones.back().worldX);
    }
    run.counters["bones"] = static_cast<double>(def->bones.size());
}
BENCHMARK(poseHundredFigures)->Unit(benchmark::kMillisecond);

}  // namespace
