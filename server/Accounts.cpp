#include "Accounts.h"

#include <openssl/evp.h>

#include <filesystem>
#include <random>

#include "base/files.h"
#include "newcomer.h"

namespace {

constexpr size_t longestName = 64;

std::string randomText() {
    std::random_device random;
    char text[40];
    std::snprintf(text, sizeof text, "%08x%08x%08x%08x", random(), random(), random(), random());
    return text;
}

// A slow hash, so that a stolen file doesn't tell the password.
std::string hashPassword(const std::string& password, const std::string& salt) {
    unsigned char hash[32];
    const auto* salted = reinterpret_cast<const unsigned char*>(salt.data());
    if (!EVP_PBE_scrypt(password.data(), password.size(), salted, salt.size(), 1 << 14, 8, 1, 1 << 26, hash,
                        sizeof hash))
        throw Refused{};
    std::string text;
    for (const unsigned char byte : hash) {
        char code[3];
        std::snprintf(code, sizeof code, "%02x", byte);
        text += code;
    }
    return text;
}

bool isSame(const std::string& a, const std::string& b) {
    unsigned char difference = a.size() != b.size();
    for (size_t i = 0; i < a.size() && i < b.size(); ++i) difference |= a[i] ^ b[i];
    return difference == 0;
}

}  // namespace

Accounts::Accounts(std::string folder, std::string giftsFile)
    : folder_(std::move(folder)), giftsFile_(std::move(giftsFile)) {
    base::Files::get().createDirectory(folder_);
    std::error_code ignored;
    std::filesystem::permissions(folder_, std::filesystem::perms::owner_all, ignored);
}

// Names hold any bytes; a file's name only letters and digits.
std::string Accounts::fileOf(const std::string& user) const {
    std::string name;
    for (const unsigned char c : user) {
        char code[4];
        std::snprintf(code, sizeof code, std::isalnum(c) ? "%c" : "_%02x", c);
        name += code;
    }
    return folder_ + "/" + name + ".json";
}

Accounts::Session& Accounts::session(const std::string& user) {
    const auto found = sessions_.find(user);
    if (found == sessions_.end()) throw Refused{Refused::loginAgain};
    return found->second;
}

std::string Accounts::login(const std::string& user, const std::string& password) {
    if (user.empty() || user.size() > longestName || password.empty()) throw Refused{Refused::wrongPassword};
    const std::string file = fileOf(user);
    if (!base::Files::get().exists(file)) {
        size_t players = 0;
        for ([[maybe_unused]] const auto& entry : std::filesystem::directory_iterator(folder_)) ++players;
        Json stored = makeNewcomer(user, int(players) + 1, giftsFile_);
        const std::string salt = randomText();
        stored["hidden"]["password"] = {{"salt", salt}, {"hash", hashPassword(password, salt)}};
        if (!base::Files::get().write(file, stored.dump(1))) throw Refused{Refused::cannotSave};
    }
    const Json& known = load(user).hidden.at("password");
    if (!isSame(known["hash"], hashPassword(password, known["salt"]))) throw Refused{Refused::wrongPassword};
    return sessions_[user].platformSid = "platform-" + randomText();
}

const std::string& Accounts::userOf(const std::string& platformSid) const {
    for (const auto& [user, session] : sessions_)
        if (!platformSid.empty() && isSame(session.platformSid, platformSid)) return user;
    throw Refused{Refused::loginAgain};
}

std::string Accounts::enter(const std::string& user) {
    if (session(user).platformSid.empty()) throw Refused{Refused::loginAgain};
    return session(user).gameSid = "game-" + randomText();
}

Player& Accounts::check(const std::string& user, const std::string& gameSid) {
    const std::string& present = session(user).gameSid;
    if (present.empty()) throw Refused{Refused::loginAgain};
    if (!isSame(present, gameSid)) throw Refused{Refused::loggedInElsewhere};
    return load(user);
}

Player& Accounts::load(const std::string& user) {
    auto& player = sessions_[user].player;
    if (!player) player = std::make_unique<Player>(Json::parse(base::Files::get().readText(fileOf(user))));
    return *player;
}

void Accounts::save(const std::string& user) {
    if (!base::Files::get().write(fileOf(user), load(user).toJson().dump(1))) throw Refused{Refused::cannotSave};
}

void Accounts::forget(const std::string& user) { sessions_[user].player.reset(); }
