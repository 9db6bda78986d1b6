/*
 * Moves players from JSON files into the store, each file inside its own transact(). The user's
 * name is decoded from the file's name, a new account is numbered, the old object ids are replaced
 * throughout the data, and the records are read into the player's documents before the login row
 * is added. A file that throws is marked as damaged and the others go on. The changed ending keeps
 * a file from being picked up again.
 */
#include "player/old_files.h"

#include <filesystem>
#include <fstream>

#include "base/log.h"
#include "basics/fighters.h"
#include "basics/money.h"
#include "basics/profile.h"
#include "player/newcomer.h"

namespace server {
namespace {

// All but letters and digits was written as "_" and two hexadecimal digits.
std::string userOfFile(const std::string& stem) {
    std::string user;
    for (size_t i = 0; i < stem.size(); ++i) {
        const bool isCode = stem[i] == '_';
        // "a_2eb" gives "a.b", as hexadecimal 2e is the full stop. A "_" without such digits makes
        // stoi throw, and the file counts as damaged.
        user += isCode ? char(std::stoi(stem.substr(i + 1, 2), nullptr, 16)) : stem[i];
        if (isCode) i += 2;
    }
    return user;
}

// Each file counted its objects by itself.
void renumber(Json& value, Turn& turn, std::map<std::string, std::string>& ids) {
    // The map of ids is shared by the whole walk, so an id gets the same new one wherever it
    // stands, and a hero still points to the right weapon. Only values are replaced, not the keys
    // of objects.
    if (value.is_structured())
        for (Json& inner : value) renumber(inner, turn, ids);
    if (!value.is_string()) return;
    const std::string old = value;
    for (const char* kind : {"GameAvatar", "GamePartner", "GameWeapon", "GameItem"})
        if (old.starts_with(std::string(kind) + "-1-") && !ids.contains(old)) ids[old] = turn.newId(kind);
    // This also replaces ids that the caller put into the map beforehand, such as the account's.
    if (const std::string* id = seek(ids, old)) value = *id;
}

template <class Record>
void readRecords(const Json& list, std::map<std::string, Record>& records) {
    // The ids must be renumbered by now, because they become the keys of the map.
    for (const Json& record : list) records[record.at("gId")] = record.get<Record>();
}

void takeOverAccount(Player& player, const Json& data) {
    const Json& account = data.at("account");
    account.get_to(player.account);
    // Comes after the fields are read, since the old name may be taken in the store and then gets
    // a number.
    christen(player, account.at("name"));
    player.account.createTime = data.at("openServerTime");
    player.account.faceNow = data.value("faceNow", 1u);
    player.account.money["superMoney"] = account.at("superMoney");
    // The list names a currency by its template's id, while the account keeps it by name. An
    // unknown id is refused, which fails the whole file.
    for (const Json& entry : account.at("finance"))
        player.account.money[currencyName(entry.at("type"))] = entry.at("value");
}

void takeOverPlayer(Player& player, Json data, const Json& hidden) {
    // Starting with the account's id makes each mention of it, such as an owner, become the new
    // player's. The data is a copy because renumber() changes it in place.
    std::map<std::string, std::string> ids = {{data.at("account").at("gId"), player.id}};
    renumber(data, player.turn, ids);
    takeOverAccount(player, data);
    readRecords(data.at("avatars"), player.team().heroes);
    readRecords(data.at("partners"), player.team().partners);
    readRecords(data.at("weapons"), player.team().weapons);
    readRecords(data.at("items"), player.bag().items);

    // The counts are stamped with the file's own day and not with today, when they weren't made.
    const int64_t day = dayOf(hidden.at("day"));
    for (const Json& stage : data.at("stages"))
        player.stage(stage.at("stageId")) = {stage.at("star"),
                                             0,  // nobody noted what for
                                             stage.at("totalTimes"),
                                             {day, stage.at("todayTimes")},
                                             {day, stage.at("costCount")},
                                             stage.at("costCountDate")};
    for (const Json& cost : data.at("cost"))
        player.state<Purchases>().byCurrency[cost.at("costType")] = {{day, cost.at("costCount")}, cost.at("costDate")};
    for (const Json& formation : data.at("fightFormation"))
        player.state<Formations>().byNumber[formation.at("number")] = formation.get<Formation>();
    readStored(hidden, "giftCodes", player.state<GiftCodes>().used);
    readStored(hidden, "recovery", player.account.recovery);
    readStored(hidden, "goldSpent", player.state<Tallies>().deeds[Deed::goldSpent].ever);
}

void takeOverFile(Town& town, const std::filesystem::path& file) {
    const Json old = Json::parse(std::ifstream(file));
    const std::string user = userOfFile(file.stem());
    // operator[] on a const Json doesn't check that a key exists; the at() calls before it have
    // done so.
    const std::string salt = old.at("hidden").at("password").at("salt"), hash = old["hidden"]["password"].at("hash");
    town.transact([&](Store& store) {
        // A file that couldn't be renamed turns up again at the next call. Its login exists by
        // then, so nothing is taken over twice.
        if (!store.database().run("SELECT 1 FROM login WHERE name = ?", {user}).empty()) return;
        const std::string accountId = newAccountId(store);
        town.act(accountId, [&](Turn& turn) { takeOverPlayer(turn.me, old.at("data"), old.at("hidden")); });
        store.database().run("INSERT INTO login(name, account, salt, hash) VALUES(?, ?, ?, ?)",
                             {user, accountId, salt, hash});
    });
}

}  // namespace

bool takeOverOldFiles(Town& town, const std::string& folder) {
    std::error_code ignored;
    // The listing is finished before the first rename changes the folder. The set also sorts the
    // files, which settles who keeps a name that two of them claim.
    std::set<std::filesystem::path> files;
    // A folder that is missing or can't be opened counts as empty, and the answer is then true.
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored))
        if (entry.path().extension() == ".json") files.insert(entry.path());
    bool areAllRead = true;
    for (const auto& file : files) {
        const char* ending = ".taken-over";
        try {
            takeOverFile(town, file);
        } catch (const std::exception&) {
            base::logError("%s cannot be read: its player begins anew", file.c_str());
            ending = ".damaged";
            areAllRead = false;
        }
        // Failing to rename doesn't stop the other files.
        std::filesystem::rename(file, file.string() + ending, ignored);
    }
    return areAllRead;
}

}  // namespace server
