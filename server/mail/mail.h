// How any feature writes to a player:
//
//     sendMail(turn.player(winnerId), {.from = "The tower's keeper", .title = "Your prize", .gift = prize});
#pragma once

#include "player/Player.h"

namespace server {

struct Letter {
    enum Type { system = 1, guild = 2 };  // the tab it stands under

    std::string from;
    std::string title;
    std::string text;
    Reward gift;  // money and items; experience can't be sent
    int type = system;
    int days = 30;         // until it is thrown away, with its gift
    bool isStory = false;  // can be read again after its gift was taken
    STORED(Letter, from, title, text, gift, type, days, isStory)
};

// The player need not be online; made-up ones get none. A full box makes room by dropping its oldest mail, one without
// a gift if it can.
void sendMail(Player& player, const Letter& letter);

}  // namespace server
