#include "frame/Database.h"

#include <sqlite3.h>
#include <zlib.h>

#include <filesystem>

#include "base/log.h"
#include "frame/Refused.h"

namespace server {
namespace {

// In SQL, checksum(…) of any values. What it tells is stored, so it stays the same for good.
void tellChecksum(sqlite3_context* call, int count, sqlite3_value** values) {
    uLong sum = crc32(0, nullptr, 0);
    for (int i = 0; i < count; ++i) {
        const auto type = Bytef(sqlite3_value_type(values[i]));
        sum = crc32(sum, &type, 1);
        const unsigned char* text = sqlite3_value_text(values[i]);
        if (text) sum = crc32(sum, text, uInt(sqlite3_value_bytes(values[i])));
    }
    sqlite3_result_int64(call, int64_t(sum));
}

void emptyLog(sqlite3* handle) {
    sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
}

// After each commit. What stands in a short log is soon safe from any damage there; and it is emptied as a whole, for
// an older page that is read again from a damaged one wouldn't fit the file.
int keepLogShort(void*, sqlite3* handle, const char*, int pages) {
    constexpr int longest = 100;
    if (pages >= longest) emptyLog(handle);
    return SQLITE_OK;
}

}  // namespace

Database::Database(const std::string& file) {
    sqlite3_open(file.c_str(), &handle);
    constexpr int traits = SQLITE_UTF8 | SQLITE_DETERMINISTIC | SQLITE_INNOCUOUS;
    sqlite3_create_function(handle, "checksum", -1, traits, nullptr, tellChecksum, nullptr, nullptr);
    sqlite3_wal_hook(handle, keepLogShort, nullptr);
}

Database::~Database() {
    for (const auto& [text, statement] : prepared) sqlite3_finalize(statement);
    sqlite3_close(handle);
}

void Database::fail() const {
    const int code = sqlite3_errcode(handle);
    const int cause = sqlite3_system_errno(handle);
    base::logError("the store: %s", sqlite3_errmsg(handle));
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw Refused{Refused::cannotRead};
    const bool isForbidden = code == SQLITE_READONLY || cause == EACCES || cause == EPERM || cause == EROFS;
    throw Refused{isForbidden ? Refused::mayNotWrite : Refused::cannotSave};
}

std::vector<Database::Row> Database::run(const char* text, std::initializer_list<Value> values) {
    sqlite3_stmt*& statement = prepared[text];
    if (!statement && sqlite3_prepare_v2(handle, text, -1, &statement, nullptr) != SQLITE_OK) fail();
    for (int place = 1; const Value& value : values) {
        if (const auto* words = std::get_if<std::string_view>(&value))
            sqlite3_bind_text(statement, place++, words->empty() ? "" : words->data(), int(words->size()), nullptr);
        else
            sqlite3_bind_int64(statement, place++, std::get<int64_t>(value));
    }
    std::vector<Row> rows;
    while (sqlite3_step(statement) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            const auto* cell = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(cell ? cell : "", sqlite3_column_bytes(statement, column));
        }
    }
    if (sqlite3_reset(statement) != SQLITE_OK) fail();
    return rows;
}

void Database::runScript(const char* statements) {
    if (sqlite3_exec(handle, statements, nullptr, nullptr, nullptr) != SQLITE_OK) fail();
}

void Database::rollBack() { sqlite3_exec(handle, "ROLLBACK", nullptr, nullptr, nullptr); }

void Database::emptyLog() { server::emptyLog(handle); }

int64_t Database::rowsWritten() const { return sqlite3_total_changes64(handle); }

bool Database::copyTo(const std::string& file) {
    const std::string draft = file + ".new";
    std::error_code problem;
    std::filesystem::remove(draft, problem);
    {
        const Database copy(draft);
        sqlite3_backup* backup = sqlite3_backup_init(copy.handle, "main", handle, "main");
        const bool isWhole = backup && sqlite3_backup_step(backup, -1) == SQLITE_DONE;
        if (sqlite3_backup_finish(backup) != SQLITE_OK || !isWhole) problem = std::make_error_code(std::errc::io_error);
    }
    if (!problem) std::filesystem::rename(draft, file, problem);
    if (!problem) return true;
    std::filesystem::remove(draft, problem);
    return false;
}

}  // namespace server
