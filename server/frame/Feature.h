// What a feature of the game adds to the server. docs/server.md tells how one is written.
#pragma once

#include <vector>

#include "frame/Ask.h"
#include "frame/Turn.h"

namespace server {

// A reply goes to the "dest" of its request. One that the game world handles says {"dest", toTheWorld}.
inline constexpr const char* toTheWorld = "";

struct Operation {
    int op = 0;
    Json (*answer)(Turn& turn, Ask ask) = nullptr;  // the keys of the reply, beside "err", "op" and "dest"
    bool isAnsweredAnew = false;                    // a repeat is; else it gets the reply that was kept
    bool onlyTells = false;                         // on a full disk, too
};

template <class Message>
Operation answer(Json (*function)(Turn&, Ask)) {
    return {Message::op, function};
}

// For a poll that changes nothing which a repeat needs. A repeat is answered anew, and on a full disk too.
template <class Message>
Operation tell(Json (*function)(Turn&, Ask)) {
    return {Message::op, function, true, true};
}

// For what does no harm a second time: a repeat is answered anew.
template <class Message>
Operation doOnce(Json (*function)(Turn&, Ask)) {
    return {Message::op, function, true};
}

// All but the name may be left out.
struct Feature {
    const char* name = "";
    std::vector<Operation> operations;
    void (*snapshot)(Player& player, Json& data) = nullptr;        // adds its share of the login snapshot
    void (*onDeed)(Player& player, const Done& done) = nullptr;    // hears what any player has done
    void (*onNewItem)(Player& player, Item& item) = nullptr;       // may give a chip its values
    void (*welcome)(Player& player, const Json& gifts) = nullptr;  // a new player, with newcomer.json or the like
    void (*found)(Turn& turn) = nullptr;  // once in a store's life, when the townsfolk are there; `me` is one of them
};

const std::vector<Feature>& features();  // features.cpp
const Operation* findOperation(int op);  // null when nobody answers it

}  // namespace server
