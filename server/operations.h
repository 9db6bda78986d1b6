// What the game server can be asked, by op. An answer is one small function: it reads the request, changes the player
// and tells the keys of the reply; the common ones come by themselves. To refuse, throw Refused: then nothing changes.
//
//     Json readMail(Player& player, const Json& ask) {
//         player.find("mails", "gId", ask["mailId"])["status"] = 2;
//         return {{"mailId", ask["mailId"]}};
//     }
//
// Then add its line to the list of its file.
#pragma once

#include <vector>

#include "Player.h"

struct Operation {
    int op;
    Json (*answer)(Player& player, const Json& ask);
};
using Operations = std::vector<Operation>;

Operations stageOperations();
Operations moneyOperations();
Operations lobbyOperations();
Operations fighterOperations();
Operations profileOperations();

// A file of the game's folder server/; an empty object when there is none.
Json readServerFile(const std::string& name);

// Null when nobody answers the op.
const Operation* findOperation(int op);
