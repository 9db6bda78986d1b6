#pragma once
#include <rapidjson/document.h>

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/log.h"

namespace qd {

using Json = rapidjson::Value;

// What a loader writes when its file does not parse: "load <name> failed: <why>".
struct Failure {
    void (*log)(const char* format, ...) = base::logError;  // null: the caller reports
    const char* name = nullptr;                             // null: the path
};

// One JSON file, parsed, and what was wrong with it. The first fault becomes one log line that names file, record and
// key; all of them go to the DataCheck, if there is one.
class DataFile {
 public:
    explicit DataFile(const std::string& path, Failure failure = {});
    ~DataFile();
    DataFile(const DataFile&) = delete;
    DataFile& operator=(const DataFile&) = delete;

    bool isParsed() const { return !document.HasParseError(); }
    const Json& root() const { return document; }
    Json::ConstArray records();  // of a file that is a list; an empty list for any other
    const Json& object();        // of a file that is one record; an empty one for any other

    // The record that the following faults are about. False, and a fault, for anything but an object.
    bool enter(const Json& element, const char* otherwise = "the rest is not read");
    std::string recordName() const;
    void fault(std::string_view key, const std::string& what);
    void note(std::string_view key, const std::string& what);  // for the check alone, not for the log
    void repeated();                                           // the record's id was taken
    void noteRead(const Json& value, bool whole = false);      // of a key; whole: with all that is in it

    const std::string path;
    int rows = 0;

 private:
    std::string describe(std::string_view key, const std::string& what) const;
    void noteUnread();
    void noteUnreadIn(const Json& value, int depth);

    std::string text;  // the document points into it
    rapidjson::Document document;
    const Json* record = nullptr;
    int place = 0;
    int faults = 0;
    std::string firstFault;
    std::set<std::string> faultsOfRecord;  // some keys are read twice
    std::map<const Json*, bool> read;      // whole or not; for the check alone
    int64_t started;
};

// Keeps, while it lives, all that the loaders find: for the command that checks the data.
class DataCheck {
 public:
    struct File {
        std::string path;
        int rows = 0;
        double milliseconds = 0;
        bool isParsed = false;
    };

    DataCheck();
    ~DataCheck();
    DataCheck(const DataCheck&) = delete;
    DataCheck& operator=(const DataCheck&) = delete;
    static DataCheck* current() { return active; }

    void addReference(const DataFile& file, std::string_view key, int64_t id, std::string table,
                      bool (*exists)(unsigned));
    std::vector<std::string> danglingReferences() const;  // to be asked when everything is loaded

    // When set, that record of that file is kept as text in `found`.
    std::string wantedFile;
    std::string wantedRecord;
    std::string found;

    std::vector<File> files;
    std::vector<std::string> faults;

 private:
    struct Reference {
        std::string from;
        std::string table;
        int64_t id;
        bool (*exists)(unsigned);
    };
    std::vector<Reference> references;
    static inline DataCheck* active = nullptr;
};

}  // namespace qd
