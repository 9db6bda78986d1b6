#include "proto/item_messages.h"

#include <map>

#include "Classes/Template/ItemTemplate.h"
#include "account/GameAccount.h"
#include "core/GameObjectManager.h"
#include "proto/avatar_messages.h"
#include "proto/counter_messages.h"
#include "proto/partner_messages.h"
#include "proto/weapon_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {

// Fighters are named in the context of their account.
void MessageUseItem::write(Body& body) const {
    const auto target = [&](const GameAccount* owner, const char* key) {
        body.id("targetId", owner ? owner->getId() : 0);
        body.obj("context", [&] { body.id(key, targetId); });
    };
    if (const auto avatar = findObject<GameAvatar>(targetId))
        target(avatar->getOwner(), "avatarId");
    else if (const auto partner = findObject<GamePartner>(targetId))
        target(partner->getOwner(), "partnerId");
    else
        body.id("targetId", targetId);
    body.put("count", uint32_t(count));
    body.id("item_gId", itemId);
}

void MessageUseItem::read(In in) {
    in.idOrZero("targetId", targetId);
    in.REQUIRED(count);
    in.idOrZero("item_gId", itemId);
    readResult(in);
    if (in.at("type").text() != "ExpSupplyLogic" || !in.at("context")) return;
    std::string fighter;
    if (in.at("context").at("avatarId").to(fighter) || in.at("context").at("partnerId").to(fighter))
        targetId = GameObject::getObjectId(fighter);
    const In data = in.at("result").at("data");
    data.OPTIONAL(power, collectPower);
}

void MessageUseItem::readResult(In in) {
    const std::string type = in.at("type").text();
    const In result = in.at("result"), data = result.at("data");
    if (type == "OpenItemBox") readRewardList(result, reward);
    if (type == "AddFinanceNormal") readFinanceList(result, reward);
    if (!data) return;
    if (type == "WeaponCompose") nested = MessageCreateWeapon::decode(data);
    if (type == "PartnerCompose") nested = MessageCreatePartner::decode(data);
    if (type == "AvatarCompose") nested = MessageCreateAvatar::decode(data);
    if (type == "AddVipPoints") nested = MessageVipPoints::decode(data);
}

void MessageSellItem::write(Body& body) const {
    std::vector<Id> chips;
    std::map<Id, uint16_t> others;
    for (const auto& [id, count] : items) {
        const auto item = findObject<GameItem>(id);
        if (!item) continue;
        if (item->getItemType() == ITEM_CHIP)
            chips.push_back(id);
        else
            others.try_emplace(id, count);
    }
    body.ids("equips", chips);
    body.arr("props", [&] {
        for (const auto& [id, count] : others)
            body.item([&] {
                body.id("gId", id);
                body.put("count", uint32_t(count));
            });
    });
}

}  // namespace qd
