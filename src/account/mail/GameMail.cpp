/*
 * Creates mails and works out which attached items would exceed what the player may own.
 */
#include "account/mail/GameMail.h"

#include "Classes/Template/ItemTemplate.h"
#include "account/GameItem.h"
#include "core/Platform.h"

namespace qd {

Ref<GameMail> GameMail::create(Id id) {
    auto mail = Ref<GameMail>::adopt(new GameMail(id));
    mail->setEventContainer(Platform::getInstance()->createEventContainer());
    return mail;
}

// Summed first: two entries of one item may each fit, and not together.
std::map<uint32_t, int64_t> GameMail::surplusFor(const GameItemContainer& bag) const {
    std::map<uint32_t, int64_t> attached;
    for (const MailItemInfo& item : items) attached[item.itemId] += item.count;

    std::map<uint32_t, int64_t> surplus;
    for (const auto& [itemId, count] : attached) {
        const auto* kind = getTemplate<ItemTemplate>(itemId);
        // An item without a record or with a cap of 0 or less has no limit.
        if (!kind || kind->ownCap <= 0 || count == 0) continue;
        // With a cap of 10, 6 owned and entries of 3 and 4, the surplus is 6 + 7 - 10 = 3.
        if (const int64_t over = bag.getItemStack(itemId) + count - kind->ownCap; over > 0) surplus[itemId] = over;
    }
    return surplus;
}

}  // namespace qd
