#include "Classes/Template/DataFile.h"

#include <rapidjson/error/en.h>
#include <rapidjson/prettywriter.h>

#include "base/clock.h"
#include "base/files.h"

namespace qd {

// The parser works in place and without recursion: no depth of nesting can exhaust the stack.
constexpr unsigned parseFlags = rapidjson::kParseInsituFlag | rapidjson::kParseIterativeFlag;

// Writing does recurse, so it gives up at a depth that no sound record has.
struct ShallowWriter : rapidjson::PrettyWriter<rapidjson::StringBuffer> {
    using PrettyWriter::PrettyWriter;
    bool StartObject() { return hasRoom() && PrettyWriter::StartObject(); }
    bool StartArray() { return hasRoom() && PrettyWriter::StartArray(); }
    bool hasRoom() const { return level_stack_.GetSize() < 50 * sizeof(Level); }
};

static std::string pretty(const Json& value) {
    rapidjson::StringBuffer text;
    ShallowWriter writer(text);
    writer.SetIndent(' ', 2);
    if (!value.Accept(writer)) return text.GetString() + std::string(" ... nested too deeply");
    return text.GetString();
}

DataFile::DataFile(const std::string& path, Failure failure)
    : path(path), text(base::Files::get().readText(path)), started(base::Clock::get().steadyNs()) {
    document.ParseInsitu<parseFlags>(text.data());
    if (isParsed()) return;
    const bool exists = base::Files::get().exists(path);
    const char* why = exists ? rapidjson::GetParseError_En(document.GetParseError()) : "The file is missing.";
    if (failure.log) failure.log("load %s failed: %s", failure.name ? failure.name : path.c_str(), why);
    const std::string where = exists ? " (at byte " + std::to_string(document.GetErrorOffset()) + ")" : "";
    if (auto* check = DataCheck::current()) check->faults.push_back(path + ": " + why + where);
}

DataFile::~DataFile() {
    if (faults == 1) base::log("%s", firstFault.c_str());
    if (faults > 1) base::log("%s (and %d more in this file)", firstFault.c_str(), faults - 1);
    auto* check = DataCheck::current();
    if (!check) return;
    check->files.push_back({path, rows, (base::Clock::get().steadyNs() - started) / 1e6, isParsed()});
    noteUnread();
}

Json::ConstArray DataFile::records() {
    static const Json none(rapidjson::kArrayType);
    if (isParsed() && !document.IsArray()) fault("", "the file must hold a list");
    return (document.IsArray() ? root() : none).GetArray();
}

const Json& DataFile::object() {
    static const Json none(rapidjson::kObjectType);
    return isParsed() && enter(root()) ? root() : none;
}

bool DataFile::enter(const Json& element, const char* otherwise) {
    record = &element;
    faultsOfRecord.clear();
    ++place;
    if (auto* check = DataCheck::current(); check && path == check->wantedFile && recordName() == check->wantedRecord)
        check->found = pretty(element);
    if (element.IsObject()) return true;
    fault("", std::string("is not an object; ") + otherwise);
    return false;
}

std::string DataFile::recordName() const {
    if (record && record->IsObject()) {
        for (const char* key : {"tmplId", "id", "showId", "strId", "sectionId", "errorId"}) {
            const auto found = record->FindMember(key);
            if (found == record->MemberEnd()) continue;
            if (found->value.IsInt64()) return std::to_string(found->value.GetInt64());
            if (found->value.IsString()) return found->value.GetString();
        }
    }
    return "number " + std::to_string(place);
}

std::string DataFile::describe(std::string_view key, const std::string& what) const {
    std::string line = path + ": ";
    if (record) line += "record " + recordName() + ": ";
    if (!key.empty()) line.append("\"").append(key).append("\" ");
    return line + what;
}

void DataFile::fault(std::string_view key, const std::string& what) {
    std::string line = describe(key, what);
    if (!faultsOfRecord.insert(line).second) return;
    note(key, what);
    if (++faults == 1) firstFault = std::move(line);
}

void DataFile::note(std::string_view key, const std::string& what) {
    if (auto* check = DataCheck::current()) check->faults.push_back(describe(key, what));
}

void DataFile::noteRead(const Json& value, bool whole) {
    if (DataCheck::current()) read[&value] |= whole;
}

// Keys that nobody has asked for are misspelt or left over.
void DataFile::noteUnread() {
    if (!document.IsArray()) return noteUnreadIn(document, 0);
    place = 0;
    for (const Json& element : document.GetArray()) {
        record = &element;
        ++place;
        noteUnreadIn(element, 0);
    }
}

void DataFile::noteUnreadIn(const Json& value, int depth) {
    constexpr int deepest = 50;
    if (depth > deepest) return;
    if (value.IsArray())
        for (const Json& element : value.GetArray()) noteUnreadIn(element, depth + 1);
    if (!value.IsObject()) return;
    for (const auto& [key, content] : value.GetObject()) {
        const auto found = read.find(&content);
        if (found == read.end())
            note(key.GetString(), "is read by nobody");
        else if (!found->second)
            noteUnreadIn(content, depth + 1);
    }
}

void DataFile::repeated() { note("", "stands there twice; the first one counts"); }

DataCheck::DataCheck() { active = this; }
DataCheck::~DataCheck() { active = nullptr; }

void DataCheck::addReference(const DataFile& file, std::string_view key, int64_t id, std::string table,
                             bool (*exists)(unsigned)) {
    std::string from = file.path + ": record " + file.recordName() + ": \"" + std::string(key) + "\"";
    references.push_back({std::move(from), std::move(table), id, exists});
}

std::vector<std::string> DataCheck::danglingReferences() const {
    std::vector<std::string> lines;
    for (const auto& reference : references)
        if (!reference.exists(static_cast<unsigned>(reference.id)))
            lines.push_back(reference.from + " names " + reference.table + " " + std::to_string(reference.id) +
                            ", which does not exist");
    return lines;
}

}  // namespace qd
