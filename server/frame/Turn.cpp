#include "frame/Turn.h"

#include "frame/days.h"

namespace server {

Turn::Turn(Store& store, const std::string& accountId) : Documents(store), me(open(accountId)) {}

Player& Turn::open(const std::string& accountId) {
    return players.try_emplace(accountId, *this, accountId).first->second;
}

Player& Turn::player(const std::string& accountId) {
    require(!doc<Account>(accountId).gId.empty(), Refused::noSuchThing);
    return open(accountId);
}

Player* Turn::playerNamed(const std::string& name) {
    const std::string owner = store.ownerOfName(Account::kind, name);
    return owner.empty() ? nullptr : &player(owner);
}

const std::vector<std::string>& Turn::townsfolk() { return doc<Founding>().townsfolk; }

int64_t Turn::foundingTime() {
    const Founding& founding = doc<Founding>();
    return founding.earlier != 0 && now() < founding.time ? founding.earlier : founding.time;
}

std::string Turn::newId(const char* kind) {
    constexpr int64_t first = 1'000'000;  // the game numbers objects of its own from 1
    return std::string(kind) + "-1-" + std::to_string(first + store.next("object"));
}

}  // namespace server
