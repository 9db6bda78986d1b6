#include "account/adventure/AccountAdventure.h"

namespace qd {

void addAdventureReplies(Replies&) {}

}  // namespace qd
