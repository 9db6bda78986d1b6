// What the world and the player's fighters do with the server's replies.
#pragma once

#include "proto/ReplyTable.h"

namespace qd {

class GameAvatar;
class GamePartner;
class GameWeapon;
class GameWorld;

void addWorldReplies(ReplyTable<GameWorld>& replies);
void addAvatarReplies(ReplyTable<GameAvatar>& replies);
void addPartnerReplies(ReplyTable<GamePartner>& replies);
void addWeaponReplies(ReplyTable<GameWeapon>& replies);

}  // namespace qd
