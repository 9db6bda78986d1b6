#include "frame/tables.h"

#include <filesystem>
#include <vector>

#include "base/log.h"
#include "frame/Refused.h"

namespace server {
namespace {

// The version of these tables. Whoever changes them raises it, and has prepareTables() bring older stores along.
constexpr int64_t newest = 2;

struct Table {
    std::string name, columns, definition;
    std::string fromCopy{};  // what takes the place of a damaged row; empty: nothing

    std::string ifWhole() const { return " WHERE sum IS checksum(" + columns + ")"; }
    std::string ifDamaged() const { return " NOT INDEXED WHERE sum IS NOT checksum(" + columns + ")"; }
};

// Those of a counter that have been given since the copy was made are never given again.
const std::vector<Table> tables = {
    {"login", "name, account, salt, hash, session",
     "name TEXT PRIMARY KEY, account TEXT, salt TEXT, hash TEXT, session TEXT DEFAULT ''",
     "name, account, salt, hash, session"},
    {"pass", "hash, name", "hash TEXT PRIMARY KEY, name TEXT"},
    {"reply", "account, number, json", "account TEXT, number INTEGER, json TEXT, PRIMARY KEY(account, number)"},
    {"doc", "kind, id, json", "kind TEXT, id TEXT, json TEXT, PRIMARY KEY(kind, id)"},
    {"line", "channel, seq, time, json",
     "channel TEXT, seq INTEGER, time INTEGER, json TEXT, PRIMARY KEY(channel, seq)", "channel, seq, time, json"},
    {"score", "board, who, value, seq", "board TEXT, who TEXT, value INTEGER, seq INTEGER, PRIMARY KEY(board, who)",
     "board, who, value, seq"},
    {"name", "kind, text, owner",
     "kind TEXT, text TEXT COLLATE NOCASE, owner TEXT, PRIMARY KEY(kind, text), UNIQUE(kind, owner)",
     "kind, text, owner"},
    {"counter", "name, value", "name TEXT PRIMARY KEY, value INTEGER", "name, value + 1000000"},
};

std::string createTables() {
    std::string script;
    for (const Table& table : tables)
        script += "CREATE TABLE " + table.name + "(sum INTEGER AS (checksum(" + table.columns + ")) STORED, " +
                  table.definition + ");";
    return script +
           "CREATE INDEX ranking ON score(board, value DESC, seq); PRAGMA user_version = " + std::to_string(newest) +
           ";";
}

// The rows that are whole in new tables, with new indexes.
std::string renewTables() {
    std::string before = "DROP INDEX ranking;", after;
    for (const Table& table : tables) {
        const std::string old = "old_" + table.name;
        before += "ALTER TABLE " + table.name + " RENAME TO " + old + ";";
        after += "INSERT OR IGNORE INTO " + table.name + "(rowid, " + table.columns + ") SELECT rowid, " +
                 table.columns + " FROM " + old + " NOT INDEXED" + table.ifWhole() + ";";
        after += "DROP TABLE " + old + ";";
    }
    return before + createTables() + after;
}

// Stores of version 1 had no sums. With these each of their rows counts as whole.
std::string addSums() {
    std::string script;
    for (const Table& table : tables)
        script += "ALTER TABLE " + table.name + " ADD COLUMN sum AS (checksum(" + table.columns + "));";
    return script;
}

int64_t versionOf(Database& database) { return database.run("PRAGMA user_version").at(0).number(0); }

void change(Database& database, const std::string& script) {
    try {
        database.runScript(("BEGIN;" + script + "COMMIT").c_str());
    } catch (const Refused&) {
        database.rollBack();
        throw;
    }
}

// What a damaged document says of itself may be wrong, too: its place in the copy tells whose it was.
constexpr const char* noteOwners = R"(
    CREATE TEMP TABLE owner AS SELECT coalesce(kept.kind, doc.kind) AS kind, coalesce(kept.id, doc.id) AS id
        FROM main.doc NOT INDEXED
        LEFT JOIN (SELECT rowid AS place, kind, id FROM good.doc WHERE sum IS checksum(kind, id, json)) AS kept
            ON kept.place = doc.rowid
        WHERE doc.sum IS NOT checksum(doc.kind, doc.id, doc.json);
)";

constexpr const char* fetchDocuments = R"(
    DELETE FROM main.doc WHERE id IN (SELECT id FROM owner WHERE id <> '');
    INSERT OR IGNORE INTO main.doc(kind, id, json) SELECT kind, id, json FROM good.doc
        WHERE sum IS checksum(kind, id, json)
            AND (id IN (SELECT id FROM owner WHERE id <> '') OR (kind, id) IN (SELECT kind, id FROM owner));
    DELETE FROM main.login WHERE account NOT IN (SELECT id FROM main.doc WHERE kind = 'account');
    DELETE FROM main.name WHERE owner NOT IN (SELECT id FROM main.doc);
    INSERT OR IGNORE INTO main.counter(name, value) SELECT 'line ' || channel, max(seq) FROM main.line GROUP BY channel;
    DROP TABLE damaged;
    DROP TABLE owner;
)";

const std::string& countDamaged() {
    static const std::string query = [] {
        std::string sum = "SELECT 0";
        for (const Table& table : tables) sum += " + (SELECT count(*) FROM " + table.name + table.ifDamaged() + ")";
        return sum;
    }();
    return query;
}

// A copy that is damaged itself is no help: then the store's own good rows are all there is.
void readyCopy(Database& database, const std::string& file) {
    bool isUsable = false;
    if (std::filesystem::exists(file)) try {
            Database copy(file);
            isUsable = versionOf(copy) > 0 && prepareTables(copy);
        } catch (const Refused& refused) {
            if (refused.error != Refused::cannotRead) throw;
        }
    if (!isUsable) require(database.copyTo(file), Refused::cannotSave);
}

}  // namespace

bool prepareTables(Database& database) {
    const int64_t version = versionOf(database);
    if (version > newest) {
        base::logError("the store is of a newer game");
        throw Refused{Refused::newerStore};
    }
    if (version == 0) change(database, createTables());
    if (database.run("PRAGMA quick_check").at(0).at(0) != "ok") return false;
    if (version == 1) change(database, addSums() + renewTables());
    return true;
}

bool areWhole(Database& database) {
    return database.run("PRAGMA integrity_check").at(0).at(0) == "ok" &&
           database.run(countDamaged().c_str()).at(0).number(0) == 0;
}

void mendTables(Database& database, const std::string& goodCopy) {
    readyCopy(database, goodCopy);
    std::string note = "CREATE TEMP TABLE damaged(part, place);", fetch;
    for (const Table& table : tables) {
        note +=
            "INSERT INTO damaged SELECT '" + table.name + "', rowid FROM main." + table.name + table.ifDamaged() + ";";
        if (table.fromCopy.empty()) continue;
        fetch += "INSERT OR IGNORE INTO main." + table.name + "(" + table.columns + ") SELECT " + table.fromCopy +
                 " FROM good." + table.name + table.ifWhole() +
                 " AND rowid IN (SELECT place FROM damaged WHERE part = '" + table.name + "');";
    }
    database.run("ATTACH ? AS good", {goodCopy});
    change(database, note + noteOwners + renewTables() + fetch + fetchDocuments);
    database.run("DETACH good");
}

}  // namespace server
