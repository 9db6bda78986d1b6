#pragma once

#include "frame/Turn.h"

namespace server {

// The player has won something, and may leave one comment on it. The game asks for comments by such keys: an id, times
// 100, plus the kind of its page (qd::GameBarrageManager::Page).
void letComment(Player& player, int key);

}  // namespace server
