#pragma once

#include "frame/Documents.h"
#include "player/Player.h"

namespace server {

// One request's hold on the town: all that is done through it happens, or nothing.
class Turn : public Documents {
    std::map<std::string, Player> players;

 public:
    Turn(Store& store, const std::string& accountId);

    Player& me;
    int64_t requestNumber = 0;  // a resend keeps it; 0: unknown

    Player& player(const std::string& accountId);  // online or not; refused when there is none
    Player* playerNamed(const std::string& name);
    const std::vector<std::string>& townsfolk();  // the accounts of the made-up players, from the lowest level up
    int64_t foundingTime();                       // the town's first day

    void did(Deed deed, int64_t amount = 1, uint32_t subject = 0) { me.did(deed, amount, subject); }
    std::string newId(const char* kind);  // "GameMail" gives "GameMail-1-1000207", which nothing else has

    Player& open(const std::string& accountId);  // also one that is yet to be made
};

// What is known of the town as a whole.
struct Founding {
    static constexpr const char* kind = "founding";
    int64_t time = 0;     // when the store was made
    int64_t earlier = 0;  // the first login while the clock is before that; 0: it isn't
    std::vector<std::string> townsfolk;
    std::vector<std::string> features;  // that have had their `found`
    STORED(Founding, time, earlier, townsfolk, features)
};

template <class T>
T& Player::state() {
    return turn.doc<T>(id);
}

}  // namespace server
