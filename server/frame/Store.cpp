#include "frame/Store.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "base/clock.h"
#include "base/log.h"
#include "base/names.h"
#include "frame/Refused.h"
#include "frame/days.h"
#include "frame/tables.h"
#include "frame/write_ahead_log.h"

namespace server {

namespace fs = std::filesystem;

// Opening.

Store::Store(const std::string& folder)
    : file(folder + "/town.db"), goodCopy(folder + "/town.good.db"), lastMishap(folder + "/town.mishap") {
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    fs::permissions(folder, fs::perms::owner_all, ignored);
    const bool isLogCut = hasDamagedLog(file);
    if (!open()) recover();
    if (isLogCut && mishapKey.empty()) {
        base::logError("%s-wal is damaged: the last requests are lost", file.c_str());
        mishapKey = "cut";
    }
    if (mishapKey.empty())
        mishapKey = recentMishap();
    else
        spreadWord();
    copy();
    copiedAt = base::Clock::get().steadyNs();
}

Store::~Store() {
    try {
        keepCopy();
    } catch (const Refused&) {  // the older copy stays
    }
}

void Store::keepCopy() {
    if (!areWhole(*connection)) {
        if (!mend()) return;
        spreadWord();
    }
    copy();
}

void Store::keepCopyInTime() {
    constexpr int64_t interval = 3 * 60 * 1'000'000'000LL;
    const int64_t time = base::Clock::get().steadyNs();
    if (time - copiedAt < interval) return;
    copiedAt = time;
    try {
        keepCopy();
    } catch (const Refused&) {  // the next may find room
    }
}

// First the store takes over its log, so that no damage there can cost more than the copy's age.
void Store::copy() {
    connection->emptyLog();
    connection->copyTo(goodCopy);
}

// A game that is still open would go on from what is lost: it has to log in again, which shows the notice. Whoever
// comes on another day is told, too.
void Store::spreadWord() {
    connection->run("UPDATE login SET session = ''");
    std::ofstream(lastMishap) << mishapKey << ' ' << now();
}

std::string Store::recentMishap() const {
    constexpr int64_t toldFor = 7 * secondsADay;
    std::string key;
    int64_t time = 0;
    std::ifstream(lastMishap) >> key >> time;
    return now() - time < toldFor ? key : "";
}

// False when the file is damaged, or empty although it once wasn't.
bool Store::open() try {
    connection = std::make_unique<Database>(file);
    connection->runScript("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
    const bool isEmpty = connection->run("PRAGMA user_version").at(0).number(0) == 0;
    if ((isEmpty && fs::exists(goodCopy)) || !prepareTables(*connection)) return false;
    return areWhole(*connection) || mend();
} catch (const Refused& refused) {
    if (refused.error != Refused::cannotRead) throw;
    return false;
}

bool Store::mend() {
    base::logError("%s is damaged in parts, which give way to those of its copy", file.c_str());
    mendTables(*connection, goodCopy);
    if (mishapKey != "restored") mishapKey = "mended";
    return areWhole(*connection);
}

void Store::recover() {
    const std::string aside = file + ".damaged-" + std::to_string(now()), draft = file + ".new";
    std::error_code problem;
    const bool hasCopy = fs::exists(goodCopy);
    if (hasCopy && !fs::copy_file(goodCopy, draft, fs::copy_options::overwrite_existing, problem)) {
        base::logError("%s is damaged, and its copy can't be read out: %s", file.c_str(), problem.message().c_str());
        fs::remove(draft, problem);
        throw Refused{Refused::cannotSave};
    }
    connection.reset();
    for (const char* part : {"", "-wal"}) fs::rename(file + part, aside + part, problem);
    base::logError("%s is damaged, and kept as %s", file.c_str(), aside.c_str());
    mishapKey = "restored";
    if (hasCopy) {
        fs::rename(draft, file, problem);
        if (open()) return;
    }
    connection.reset();
    fs::rename(goodCopy, aside + "-copy", problem);
    fs::remove(file, problem);
    mishapKey = "lost";
    require(open(), Refused::cannotRead);
}

// Lines.

int64_t Store::addLine(const std::string& channel, const Json& content, int keep) {
    const int64_t number = next("line " + channel);
    connection->run("INSERT INTO line VALUES(?, ?, ?, ?)", {channel, number, now(), content.dump()});
    connection->run("DELETE FROM line WHERE channel = ? AND seq <= ?", {channel, number - keep});
    return number;
}

std::vector<Store::Line> Store::linesAfter(const std::string& channel, int64_t number, int most) {
    std::vector<Line> lines;
    for (const auto& row :
         connection->run("SELECT seq, time, json FROM line WHERE channel = ? AND seq > ? ORDER BY seq DESC LIMIT ?",
                         {channel, number, most}))
        lines.push_back({row.number(0), row.number(1), Json::parse(row[2])});
    std::ranges::reverse(lines);
    return lines;
}

void Store::eraseLines(const std::string& channel) { connection->run("DELETE FROM line WHERE channel = ?", {channel}); }

// Boards.

void Store::setScore(const std::string& board, const std::string& who, int64_t score) {
    if (!connection->run("SELECT 1 FROM score WHERE board = ? AND who = ? AND value = ?", {board, who, score}).empty())
        return;
    connection->run("REPLACE INTO score VALUES(?, ?, ?, ?)", {board, who, score, next("score")});
}

std::vector<Store::Place> Store::places(const std::string& board, int firstRank, int count) {
    std::vector<Place> found;
    for (const auto& row :
         connection->run("SELECT who, value FROM score WHERE board = ? ORDER BY value DESC, seq LIMIT ? OFFSET ?",
                         {board, count, firstRank - 1}))
        found.push_back({firstRank++, row[0], row.number(1)});
    return found;
}

std::optional<Store::Place> Store::placeOf(const std::string& board, const std::string& who) {
    const auto own = connection->run("SELECT value, seq FROM score WHERE board = ? AND who = ?", {board, who});
    if (own.empty()) return std::nullopt;
    const auto ahead = connection->run(
        "SELECT (SELECT count(*) FROM score WHERE board = ?1 AND value > ?2)"
        " + (SELECT count(*) FROM score WHERE board = ?1 AND value = ?2 AND seq < ?3)",
        {board, own[0].number(0), own[0].number(1)});
    return Place{int(ahead[0].number(0)) + 1, who, own[0].number(0)};
}

int64_t Store::sumOfScores(const std::string& board) {
    return connection->run("SELECT coalesce(sum(value), 0) FROM score WHERE board = ?", {board}).at(0).number(0);
}

void Store::eraseBoard(const std::string& board) { connection->run("DELETE FROM score WHERE board = ?", {board}); }

// Names and numbers.

bool Store::takeName(const std::string& kind, const std::string& name, const std::string& owner) {
    if (const std::string holder = ownerOfName(kind, name); !holder.empty() && holder != owner) return false;
    connection->run("REPLACE INTO name VALUES(?, ?, ?)", {kind, name, owner});
    return true;
}

// Names that look the same are one.
std::string Store::ownerOfName(const std::string& kind, const std::string& name) {
    const std::string folded = base::foldName(name);
    for (const Database::Row& row : connection->run("SELECT text, owner FROM name WHERE kind = ?", {kind}))
        if (base::foldName(row[0]) == folded) return row[1];
    return "";
}

void Store::freeName(const std::string& kind, const std::string& owner) {
    connection->run("DELETE FROM name WHERE kind = ? AND owner = ?", {kind, owner});
}

int64_t Store::next(const std::string& counter) {
    return connection
        ->run("INSERT INTO counter VALUES(?, 1) ON CONFLICT DO UPDATE SET value = value + 1 RETURNING value", {counter})
        .at(0)
        .number(0);
}

// Documents.

std::string Store::read(const std::string& kind, const std::string& id) {
    auto rows = connection->run("SELECT json FROM doc WHERE kind = ? AND id = ?", {kind, id});
    return rows.empty() ? "" : std::move(rows[0][0]);
}

void Store::write(const std::string& kind, const std::string& id, const std::string& json) {
    connection->run("INSERT INTO doc VALUES(?, ?, ?) ON CONFLICT DO UPDATE SET json = excluded.json", {kind, id, json});
}

void Store::erase(const std::string& kind, const std::string& id) {
    connection->run("DELETE FROM doc WHERE kind = ? AND id = ?", {kind, id});
}

std::vector<std::string> Store::idsOf(const std::string& kind) {
    std::vector<std::string> ids;
    for (const auto& row : connection->run("SELECT id FROM doc WHERE kind = ? ORDER BY id", {kind}))
        ids.push_back(row[0]);
    return ids;
}

std::string Store::dump() {
    std::string text;
    for (const char* table : {"SELECT * FROM doc", "SELECT * FROM line", "SELECT * FROM score", "SELECT * FROM name",
                              "SELECT * FROM counter"})
        for (const auto& row : connection->run(table)) {
            for (const std::string& cell : row) text.append(cell).append(" ");
            text += '\n';
        }
    return text;
}

}  // namespace server
