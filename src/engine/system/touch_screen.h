#pragma once

namespace engine {

bool hasTouchScreen();  // known once there is a window

inline bool isByKeys = false;  // the player's last move was a key, not the mouse or a finger

}  // namespace engine
