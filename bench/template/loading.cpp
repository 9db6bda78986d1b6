#include <benchmark/benchmark.h>
#include <rapidjson/document.h>

#include "Classes/Template/DataFile.h"
#include "Classes/Template/loaders.h"
#include "base/files.h"

namespace {

void load() {
    base::Files::get().setSearchPaths({SOURCE_DIR "/content"});
    loadAllTemplates();
    loadTexts();
}

void parseAllFiles(benchmark::State& state) {
    std::vector<qd::DataCheck::File> files;
    {
        qd::DataCheck check;
        load();
        files = check.files;
    }
    for (auto _ : state) {
        for (const auto& file : files) {
            const std::string text = base::Files::get().readText(file.path);
            rapidjson::Document document;
            document.Parse(text.c_str());
            benchmark::DoNotOptimize(document.GetType());
        }
    }
}
BENCHMARK(parseAllFiles)->Unit(benchmark::kMillisecond);

// Limit: twice parseAllFiles.
void loadAllTables(benchmark::State& state) {
    for (auto _ : state) load();
}
BENCHMARK(loadAllTables)->Unit(benchmark::kMillisecond);

}  // namespace
