#pragma once

namespace server {

class Player;

bool hasBeenInTown(Player& player);  // else a newcomer is about to enter

}  // namespace server
