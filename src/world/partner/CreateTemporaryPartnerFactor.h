// Makes the partners that a stage lends to the player, and remembers whom it made.
#pragma once

#include <vector>

#include "world/types.h"

namespace qd {

class GamePartner;

class CreateTemporaryPartnerFactor {
 public:
    static CreateTemporaryPartnerFactor* getInstance();

    // Registered with the world, which keeps it; null when a record is missing.
    GamePartner* createGamePartner(uint32_t tempTmplId);

    std::vector<Id> createdPartnerIds;  // emptied by the mode that takes them back
};

}  // namespace qd
