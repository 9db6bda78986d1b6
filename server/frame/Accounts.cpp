#include "frame/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <algorithm>
#include <memory>
#include <semaphore>

#include "base/names.h"
#include "base/text.h"
#include "frame/Ask.h"
#include "frame/days.h"

namespace server {
namespace {

constexpr int longestUser = 64;
constexpr int platformSessionsKept = 8;  // for each player

const unsigned char* bytesOf(const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string hashSession(const std::string& sid) {
    unsigned char hash[SHA256_DIGEST_LENGTH];
    SHA256(bytesOf(sid), sid.size(), hash);
    return base::inHex(hash);
}

// A slow hash, so that a stolen file doesn't tell the password. It takes much memory, too.
std::string hashPassword(const std::string& password, const std::string& salt) {
    static std::counting_semaphore<> places(4);
    places.acquire();
    const std::shared_ptr<void> place(nullptr, [](void*) { places.release(); });
    unsigned char hash[32];
    require(EVP_PBE_scrypt(password.data(), password.size(), bytesOf(salt), salt.size(), 1 << 14, 8, 1, 1 << 26, hash,
                           sizeof hash),
            Refused::unknown);
    return base::inHex(hash);
}

bool isSameSecret(const std::string& a, const std::string& b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

// A name that nobody has must be one that others can read.
std::string knownSpelling(Store& store, const std::string& user) {
    const std::string folded = base::foldName(user);
    for (const Database::Row& login : store.database().run("SELECT name FROM login"))
        if (base::foldName(login[0]) == folded) return login[0];
    return checkedName(user, longestUser);
}

}  // namespace

std::string randomSecret() {
    unsigned char bytes[16];
    require(RAND_bytes(bytes, sizeof bytes) == 1, Refused::unknown);
    return base::inHex(bytes);
}

// Counts as wrong until it has turned out right, so that many at once are no way round the pause.
void Accounts::takeTurn(const std::string& user, bool isAtHome) {
    constexpr int free = 5, longestPause = 60;
    const std::lock_guard lock(guessing);
    Guesses& made = guesses[{user, isAtHome}];
    const int64_t left = made.pauseEnd - now();
    require(left <= 0 || left > longestPause, Refused::guessedTooOften);  // longer: the clock was set back
    if (++made.count >= free) made.pauseEnd = now() + std::min(1 << std::min(made.count - free, 6), longestPause);
}

// The town goes on while a password is checked.
std::string Accounts::logIn(const std::string& typed, const std::string& password, bool isAtHome) {
    require(!password.empty(), Refused::wrongPassword);
    std::string user;
    std::vector<Database::Row> known;
    const auto readLogin = [&](Store& store) {
        user = knownSpelling(store, typed);
        known = store.database().run("SELECT salt, hash FROM login WHERE name = ?", {user});
    };
    town.transact(readLogin);
    constexpr int mostNewStrangers = 20;
    const bool isNew = known.empty();
    if (!isNew) takeTurn(user, isAtHome);
    if (isNew && !isAtHome) require(++newStrangers <= mostNewStrangers, Refused::enoughStrangers);
    const std::string salt = isNew ? randomSecret() : known[0][0], hash = hashPassword(password, salt);
    require(isNew || isSameSecret(known[0][1], hash), Refused::wrongPassword);
    {
        const std::lock_guard lock(guessing);
        guesses.erase({user, isAtHome});
    }

    const std::string sid = "platform-" + randomSecret();
    town.transact([&](Store& store) {
        Database& database = store.database();
        town.found();
        if (isNew) {
            readLogin(store);
            require(known.empty(), Refused::loginAgain);  // somebody was faster
            database.run("INSERT INTO login(name, account, salt, hash) VALUES(?, ?, ?, ?)",
                         {user, town.addPlayer(user), salt, hash});
        }
        database.run("INSERT INTO pass VALUES(?, ?)", {hashSession(sid), user});
        database.run(
            "DELETE FROM pass WHERE rowid IN"
            " (SELECT rowid FROM pass WHERE name = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
            {user, platformSessionsKept});
    });
    if (isNew) town.keepCopy();  // whoever is in it can be brought back
    return sid;
}

Database::Row Accounts::holderOf(const std::string& platformSid) {
    std::vector<Database::Row> rows;
    town.transact([&](Store& store) {
        rows = store.database().run("SELECT name, account FROM pass JOIN login USING(name) WHERE pass.hash = ?",
                                    {hashSession(platformSid)});
    });
    require(!rows.empty(), Refused::loginAgain);
    return rows[0];
}

std::string Accounts::enter(const std::string& user, const std::string& platformSid) {
    const std::string sid = "game-" + randomSecret();
    town.transact([&](Store& store) {
        const std::string account = accountOfPlatformSession(platformSid);
        const auto entered =
            store.database().run("UPDATE login SET session = ? WHERE name = ? AND account = ? RETURNING 1",
                                 {hashSession(sid), user, account});
        require(!entered.empty(), Refused::loginAgain);
        store.database().run("DELETE FROM reply WHERE account = ?", {account});  // requests are numbered anew
    });
    return sid;
}

std::string Accounts::accountOf(const std::string& user, const std::string& gameSid) {
    std::vector<Database::Row> rows;
    town.transact([&](Store& store) {
        rows = store.database().run("SELECT account, session FROM login WHERE name = ?", {user});
    });
    require(!rows.empty() && !rows[0][1].empty(), Refused::loginAgain);
    require(isSameSecret(rows[0][1], hashSession(gameSid)), Refused::loggedInElsewhere);
    return rows[0][0];
}

bool Accounts::isInGame(const std::string& account, const std::string& gameSid) {
    std::vector<Database::Row> rows;
    town.transact(
        [&](Store& store) { rows = store.database().run("SELECT session FROM login WHERE account = ?", {account}); });
    return !rows.empty() && isSameSecret(rows[0][0], hashSession(gameSid));
}

}  // namespace server
