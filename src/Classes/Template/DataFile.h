#pragma once
#include <rapidjson/document.h>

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

    // The record that the following faults are about. False for anything but an object: the rest of the file is not
    // read then.
    bool enter(const Json& element);
    std::string recordName() const;
    void fault(std::string_view key, const std::string& what);
    void repeated();  // the record's id was taken: worth a note for the check, not for the log

    const std::string path;
    int rows = 0;

 private:
    std::string text;  // the document points into it
    rapidjson::Document document;
    const Json* record = nullptr;
    int place = 0;
    int faults = 0;
    std::string firstFault;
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
    std::string wantedFile, wantedRecord, found;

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
