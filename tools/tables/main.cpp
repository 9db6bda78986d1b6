// Checks the data files:
//     tables              loads all of them and prints rows, times and everything that is wrong
//     tables item 15202   prints one record
// That includes moves that a fighter's figure cannot play, what the guide names in vain, what cannot be raised, goods
// without a source or a use, prizes that nobody can win, and stars whose words aren't their rule.
// Ends with 1 when anything is wrong or the record is missing. --content FOLDER reads another folder than the game's.
#include <algorithm>
#include <cstdio>
#include <set>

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
#include "base/program.h"
#include "figures.h"
#include "goods.h"
#include "growth.h"
#include "guide.h"
#include "names.h"
#include "prizes.h"
#include "rules/modes/stage_check.h"
#include "rules/registration.h"
#include "stars.h"

static void loadInstance(int id) {
    if (id <= 0 || qd::getTemplate<qd::InstanceTemplate>(id)) return;
    LoadInstanceTemplates(id);
    const auto* instance = qd::getTemplate<qd::InstanceTemplate>(id);
    if (!instance) return;  // the file names another id
    for (unsigned scene : instance->scenes)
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

// Maps, instances and scenes have a file for each record, but are one table.
static std::string tableOf(const std::string& path) {
    for (const char* folder : {"scene/", "template/tpl_instance/", "template/tpl_scenes/"})
        if (path.starts_with(folder)) return folder;
    return path;
}

using Table = qd::DataCheck::File;

static void add(Table& table, const Table& part) {
    table.rows += part.rows;
    table.milliseconds += part.milliseconds;
    table.isParsed &= part.isParsed;
}

static std::vector<std::string> whatStagesLack() {
    qd::registerAllRules();
    std::set<std::string> flaws;
    for (const auto& [id, stage] : *qd::TemplateManager<qd::StageTemplate>::getInstance())
        for (const int run : {stage->plotInstanceTmplId, stage->generalInstanceTmplId})
            if (const auto* instance = qd::getTemplate<qd::InstanceTemplate>(run))
                for (auto& flaw : qd::flawsOf(*stage, *instance)) flaws.insert(std::move(flaw));
    return {flaws.begin(), flaws.end()};
}

static std::vector<Table> tablesOf(const qd::DataCheck& check) {
    std::vector<Table> tables;
    for (const auto& file : check.files) {
        const std::string name = tableOf(file.path);
        auto table = std::ranges::find(tables, name, &Table::path);
        if (table == tables.end()) table = tables.insert(table, {.path = name, .isParsed = true});
        add(*table, file);
    }
    return tables;
}

static void print(const Table& table, const char* remark) {
    std::printf("%-48s %6d rows %8.2f ms%s\n", table.path.c_str(), table.rows, table.milliseconds, remark);
}

static int report(const qd::DataCheck& check) {
    Table all{.path = "all", .isParsed = true};
    for (const Table& table : tablesOf(check)) {
        print(table, table.isParsed ? "" : "  does not parse");
        add(all, table);
    }
    print(all, "");
    const std::string built = base::findFolderAboveProgram("content/spine/mara.json") + "content/";
    const std::pair<const char*, std::vector<std::string>> findings[] = {
        {"Faults", check.faults},
        {"Ids that lead nowhere", check.danglingReferences()},
        {"Moves that cannot be played", whatFiguresLack(built)},
        {"Things that cannot be raised or bought", whatCannotBeRaised()},
        {"Things that nobody gets or needs", whatNobodyGetsOrNeeds()},
        {"Things that stages lack", whatStagesLack()},  // registers the rules
        {"Names that nobody knows", whatNobodyKnows(built)},
        {"Things that prizes promise in vain", whatPrizesPromise()},
        {"Stars that ask for something else than they say", whatStarsSayWrongly()},
        {"Lamps that ask for more than winning", lampsWithStars()},
        {"Things that the guide misses", whatGuideMisses(base::findFolderAboveProgram("content/net.json"))},
    };
    bool isSound = all.isParsed;
    for (const auto& [title, lines] : findings) {
        print(title, lines);
        isSound &= lines.empty();
    }
    return isSound ? 0 : 1;
}

// "item" stands for template/tpl_item.json; instances and scenes have a file each.
static std::string fileOf(const std::string& table, const std::string& record) {
    if (table == "instance" || table == "scene")
        return "template/tpl_" + table + (table == "scene" ? "s/" : "/") + record + ".json";
    return table.ends_with(".json") ? table : "template/tpl_" + table + ".json";
}

int main(int count, char** values) {
    std::vector<std::string> arguments(values + 1, values + count);
    std::string content = base::findFolderAboveProgram("content/net.json") + "content";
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
