#pragma once

namespace qd {

class GameWorld;
struct MessageGameInit;

// Builds the player's account, and all that belongs to it, from the login snapshot.
void handle_gameInit(GameWorld& world, MessageGameInit& snapshot);

}  // namespace qd
