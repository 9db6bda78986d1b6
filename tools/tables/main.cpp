// Checks the data files:
//     tables              loads all of them and prints rows, times and everything that is wrong
//     tables item 15202   prints one record
// Ends with 1 when a file does not parse or the record is missing. --content FOLDER reads another folder than the
// game's.
#include <cstdio>
#include <filesystem>
#include <numeric>

#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/DataFile.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/IpTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/UpgradeTemplate.h"
#include "Classes/Template/loaders.h"
#include "base/files.h"

static void loadInstance(int id) {
    if (id <= 0 || qd::getTemplate<qd::InstanceTemplate>(id)) return;
    LoadInstanceTemplates(id);
    for (unsigned scene : qd::getTemplate<qd::InstanceTemplate>(id)->scenes)
        if (!qd::getTemplate<qd::SceneTemplate>(scene)) LoadSceneTemplates(scene);
}

static void loadEverything() {
    LoadAllIpTemplates();
    LoadAllUpgradeTemplates();
    loadAllTemplates();
    loadTexts();
    LoadAllCoderTemplate();
    LoadAllPayGoodsTemplate();
    for (const auto& [id, stage] : *qd::TemplateManager<qd::StageTemplate>::getInstance()) {
        loadInstance(stage->plotInstanceTmplId);
        loadInstance(stage->generalInstanceTmplId);
    }
}

static void print(const char* title, const std::vector<std::string>& lines) {
    if (lines.empty()) return;
    std::printf("\n%s: %zu\n", title, lines.size());
    for (const auto& line : lines) std::printf("  %s\n", line.c_str());
}

static int report(const qd::DataCheck& check) {
    int rows = 0, broken = 0;
    double milliseconds = 0;
    for (const auto& file : check.files) {
        std::printf("%-48s %6d rows %8.2f ms%s\n", file.path.c_str(), file.rows, file.milliseconds,
                    file.isParsed ? "" : "  does not parse");
        rows += file.rows;
        milliseconds += file.milliseconds;
        broken += !file.isParsed;
    }
    std::printf("%-48s %6d rows %8.2f ms\n", "all", rows, milliseconds);
    print("Faults", check.faults);
    print("Ids that lead nowhere", check.danglingReferences());
    return broken ? 1 : 0;
}

// "item" stands for template/tpl_item.json; instances and scenes have a file each.
static std::string fileOf(const std::string& table, const std::string& record) {
    if (table == "instance" || table == "scene")
        return "template/tpl_" + table + (table == "scene" ? "s/" : "/") + record + ".json";
    return table.ends_with(".json") ? table : "template/tpl_" + table + ".json";
}

int main(int count, char** values) {
    std::vector<std::string> arguments(values + 1, values + count);
    std::string content = std::filesystem::canonical("/proc/self/exe").parent_path() / "../../content";
    if (arguments.size() >= 2 && arguments[0] == "--content") {
        content = arguments[1];
        arguments.erase(arguments.begin(), arguments.begin() + 2);
    }
    if (arguments.size() != 0 && arguments.size() != 2) {
        std::fprintf(stderr, "usage: tables [--content FOLDER] [TABLE RECORD]\n");
        return 2;
    }

    base::Files::get().setSearchPaths({content});
    base::setLogSink([](const char*) {});  // all that is logged comes in the report
    qd::DataCheck check;
    if (arguments.size() == 2) {
        check.wantedFile = fileOf(arguments[0], arguments[1]);
        check.wantedRecord = arguments[1];
    }
    loadEverything();
    if (arguments.empty()) return report(check);

    if (check.found.empty()) {
        std::fprintf(stderr, "%s has no record %s\n", check.wantedFile.c_str(), arguments[1].c_str());
        return 1;
    }
    std::printf("%s\n", check.found.c_str());
    return 0;
}
