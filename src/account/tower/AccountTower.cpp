#include "account/tower/AccountTower.h"

namespace qd {

void addTowerReplies(Replies&) {}

}  // namespace qd
