// Automatic fighting: the avatar decides and acts on its own while its switch is on.
#pragma once

namespace qd {

class GameAvatar;

void giveAutomaticFighting(GameAvatar& avatar);

}  // namespace qd
