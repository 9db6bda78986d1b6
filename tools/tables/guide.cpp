/*
 * Reads the guide's table and reports what it names but can't be found: events, widgets, functions
 * and template ids. The names to compare with come from searching the text of sources and layouts
 * once, while a Check is built. Ids and functions are looked up in the loaded templates, so these
 * must be loaded first. The walk through the JSON carries its place along, and so a finding can
 * tell its lesson.
 */
#include "guide.h"

#include <rapidjson/document.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "base/files.h"

namespace {

using Json = rapidjson::Value;
using Names = std::set<std::string>;

// The first group of the pattern, everywhere in the files of a folder that end so.
Names collect(const std::string& folder, const std::string& ending, const std::regex& pattern) {
    // A folder that doesn't exist makes the iterator throw, so the sources have to lie beside the
    // content.
    Names found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.path().string().ends_with(ending)) continue;
        std::stringstream text;
        // The whole file becomes one string, so a pattern may match across line ends. The hits
        // point into that string, which therefore needs a name and must outlive the loop.
        text << std::ifstream(entry.path()).rdbuf();
        const std::string all = text.str();
        for (std::sregex_iterator hit(all.begin(), all.end(), pattern), end; hit != end; ++hit)
            found.insert((*hit)[1].str());
    }
    return found;
}

// "skill{1..4}" stands for four names, "a,b" for two.
Names spelledOut(const Names& names) {
    Names all;
    for (const std::string& several : names) {
        std::stringstream list(several);
        for (std::string name; std::getline(list, name, ',');) {
            std::smatch range;
            // Takes one digit at each end and one range in a name: "skill{2..3}_on" gives
            // "skill2_on" and "skill3_on". A range that runs downwards gives nothing.
            if (!std::regex_match(name, range, std::regex(R"((.*)\{(\d)\.\.(\d)\}(.*))"))) {
                all.insert(name);
                continue;
            }
            for (char digit = range[2].str()[0]; digit <= range[3].str()[0]; ++digit)
                all.insert(range[1].str() + digit + range[4].str());
        }
    }
    return all;
}

// Gives the template types one signature, so that the map below can hold them as plain function
// pointers.
template <class Template>
bool exists(int id) {
    return qd::getTemplate<Template>(static_cast<unsigned>(id)) != nullptr;
}

// By the parameter's name without its number.
const std::map<std::string, bool (*)(int)> idKinds = {
    {"stageId", exists<qd::StageTemplate>},
    {"stageTmplId", exists<qd::StageTemplate>},
    {"stageTmpId", exists<qd::StageTemplate>},
    {"instanceTmpId", exists<qd::InstanceTemplate>},
    {"instanceTmplId", exists<qd::InstanceTemplate>},
    {"monsterTmpId", exists<qd::MonsterTemplate>},
    {"skillTmplId", exists<qd::SpellTemplate>},
    {"spellTmpId", exists<qd::SpellTemplate>},
    {"weaponTmplId", exists<qd::WeaponTemplate>},
    {"itemTmpId", exists<qd::ItemTemplate>},
    {"taskId", exists<qd::TaskTemplate>},
};

class Check {
 public:
    // The root must end with a slash, as folder names are put straight behind it. A widget's name
    // is the first word of a layout line, if a space follows; lines that begin with # don't match.
    explicit Check(const std::string& root)
        : events(collect(root + "src", ".h", std::regex(R"RE(Ev<[^;{]*>\s*\w+\{"([^"]+)"\})RE"))),
          widgets(spelledOut(collect(root + "content/csd", ".lay", std::regex(R"((?:^|\n) *([^ #\n]+) )")))),
          classes(collect(root + "src", ".cpp", std::regex(R"RE(registerScreen<\w+>\("(\w+)")RE"))),
          made(collect(root + "src/Classes/UI/MainScene", ".cpp",
                       std::regex(R"RE((?:menuButton|setName)\("([^"]+)")RE"))),
          numbered(collect(root + "src/Classes/UI/MainScene", ".cpp", std::regex(R"RE("(\w+)%d")RE"))),
          content(root + "content/") {}

    // An array hands its place on unchanged. Strings and numbers that stand directly in an array
    // have no key and are passed over.
    void look(const Json& value, const std::string& where) {
        if (value.IsArray())
            for (const Json& element : value.GetArray()) look(element, where);
        if (!value.IsObject()) return;
        // An object with "_index" extends the place, and one with "tmplId" and "contents" starts
        // it anew: row 3 within lesson 12 is "12/3".
        const std::string here = value.HasMember("_index") ? where + "/" + std::to_string(value["_index"].GetInt())
                                 : value.HasMember("tmplId") && value.HasMember("contents")
                                     ? std::to_string(value["tmplId"].GetInt())
                                     : where;
        for (const auto& [key, member] : value.GetObject()) {
            member.IsObject() || member.IsArray() ? look(member, here) : lookAt(key.GetString(), member, here);
        }
    }

    std::vector<std::string> missing;

 private:
    // Digits at the end of the key are dropped first, so "stageId2" is checked like "stageId".
    void lookAt(std::string key, const Json& value, const std::string& where) {
        while (!key.empty() && std::isdigit(static_cast<unsigned char>(key.back()))) key.pop_back();
        // Values of other types, and numbers under keys that idKinds lacks, pass. Whatever fails
        // is thus a string or an int, which the message below relies on.
        const bool isThere = value.IsString()                         ? knows(key, value.GetString())
                             : value.IsInt() && idKinds.contains(key) ? idKinds.at(key)(value.GetInt())
                                                                      : true;
        if (isThere) return;
        const std::string name = value.IsString() ? value.GetString() : std::to_string(value.GetInt());
        missing.push_back("lesson " + where + ": " + key + " " + name);
    }

    // For "avatar12" the digits go and "avatar" is sought in numbered. A name of digits alone
    // leaves "", as npos + 1 is 0, and the pattern never collects that.
    bool knows(const std::string& key, const std::string& name) const {
        if (key == "eventName") return events.contains(name);
        if (key == "widgetName" || key == "childName")
            return widgets.contains(name) || classes.contains(name) || made.contains(name) || events.contains(name) ||
                   numbered.contains(name.substr(0, name.find_last_not_of("0123456789") + 1));
        if (key == "functionName") return qd::getFunctionTmplByTypeName(name) != nullptr;
        return true;
    }

    const Names events;
    const Names widgets;
    const Names classes;
    const Names made;      // in code
    const Names numbered;  // likewise, such as "avatar%d"
    const std::string content;
};

}  // namespace

// The table is read through the search path, but names are collected below root, so the two may
// belong to different folders.
std::vector<std::string> whatGuideMisses(const std::string& root) {
    rapidjson::Document guide;
    guide.Parse<rapidjson::kParseIterativeFlag>(base::Files::get().readText("template/tpl_guide.json").c_str());
    // Returned as a finding, so that the report counts it as a failure.
    if (guide.HasParseError()) return {"template/tpl_guide.json does not parse"};
    Check check(root);
    check.look(guide, "");
    return check.missing;
}
