#include "Classes/UI/MainScene/Bag/PotionUses.h"

#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "proto/item_messages.h"

PotionUses::PotionUses(KLWidget* screen) {
    screen->atEnter([this] { unanswered.clear(); });
    screen->on(qd::ev::MessageError, [this] { unanswered.clear(); });
    screen->on(qd::ev::updateItemUsePageUI, [this](qd::MessageUseItem& reply) {
        if (int& count = unanswered[reply.itemId]; count > 0) --count;
    });
}

PotionUses::Outcome PotionUses::use(uint64_t itemId, uint64_t fighterId) {
    const qd::GameItem* potions = account().getGameItem(itemId);
    if (!potions) return noneLeft;
    if (unanswered[itemId] >= potions->getStack()) return awaitsReplies;
    if (!potions->canUse(fighterId, 1)) return cannotLearn;
    ++unanswered[itemId];
    net().useItem(fighterId, itemId, 1);
    return sent;
}
