#include <benchmark/benchmark.h>

#include "engine/engine.h"

using namespace engine;

namespace {

// 300 nodes: a screen with 33 rows of a picture, a button and texts.
std::string largeScreen() {
    std::string text =
        "screen panel 0,0 960x540\n  title text 480,500 \"A large screen\" font=22\n  close button 930,510\n";
    for (int row = 0; row < 33; ++row) {
        text += "  row" + std::to_string(row) + " panel 20," + std::to_string(row * 106) + " 437x98\n";
        text += "    icon image 50,50 72x72 pic=\"\"\n    name text 160,70 \"Sender\" font=14 align=left\n";
        text += "    date,state text 160,40 \"yesterday\" font=12 step=100,0\n    stars image 300,20 pic=\"\"\n";
        text +=
            "    open button 380,50 90x44 pic=\"\" \"Open\" font=16 click=onOpen\n      mark sprite 80,40 pic=\"\"\n";
        text += "    bar bar 200,10 100x8 pct=40 pic=\"\"\n";
    }
    return text;
}

Node* build(const LayoutNode& record) {
    auto* reader = static_cast<NodeReader*>(ObjectFactory::get().createObject(record.cls + "Reader"));
    Node* node = reader->createNodeFromOptions(record);
    for (const LayoutNode& child : record.children) node->addChild(build(child));
    return node;
}

int countNodes(const LayoutNode& record) {
    int count = 1;
    for (const LayoutNode& child : record.children) count += countNodes(child);
    return count;
}

// Limit: 5 ms.
void ReadAndBuildLayout(benchmark::State& state) {
    registerStockReaders();
    const std::string text = largeScreen();
    state.counters["nodes"] = countNodes(parseLayout(text, "bench.lay")->root);
    for (auto _ : state) {
        benchmark::DoNotOptimize(build(parseLayout(text, "bench.lay")->root));
        drainReleases();
    }
}
BENCHMARK(ReadAndBuildLayout)->Unit(benchmark::kMillisecond);

void ReadLayout(benchmark::State& state) {
    const std::string text = largeScreen();
    for (auto _ : state) benchmark::DoNotOptimize(parseLayout(text, "bench.lay"));
}
BENCHMARK(ReadLayout)->Unit(benchmark::kMillisecond);

}  // namespace
