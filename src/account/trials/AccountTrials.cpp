#include "account/trials/AccountTrials.h"

#include "account/GameAccount.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

GameElementInstance& AccountTrials::getElementInstance() {
    if (!trials)
        trials = GameElementInstance::create(GameWorld::getInstance()->newId(ObjectKind::ElementInstance), &account);
    return *trials;
}

void AccountTrials::addReplies(Replies& replies) {
    replies.on(&AccountTrials::handle_getElementInstance);
    replies.on(&AccountTrials::handle_startElementInstance);
    replies.on(&AccountTrials::handle_endElementInstance);
    replies.on(&AccountTrials::handle_sweepElementInstance);
}

}  // namespace qd
