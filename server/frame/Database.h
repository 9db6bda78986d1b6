#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// One SQLite file that nobody else may open meanwhile. A commit is on the disk when it returns. Whatever goes wrong is
// a line in the log and a Refused.
class Database {
 public:
    using Value = std::variant<int64_t, std::string_view>;
    struct Row : std::vector<std::string> {
        int64_t number(size_t column) const { return std::strtoll(at(column).c_str(), nullptr, 10); }
    };

    explicit Database(const std::string& file);
    ~Database();
    Database(const Database&) = delete;

    // The statement must be a literal, or stay as long as one; the values take the places of its question marks.
    std::vector<Row> run(const char* statement, std::initializer_list<Value> values = {});
    void runScript(const char* statements);
    void rollBack();

    void emptyLog();                       // into the file, unless the disk is full
    int64_t rowsWritten() const;           // since it was opened
    bool copyTo(const std::string& file);  // false: it cannot be written, and is as it was

 private:
    [[noreturn]] void fail() const;

    sqlite3* handle = nullptr;
    std::map<const char*, sqlite3_stmt*> prepared;
};

}  // namespace server
