// Using, composing and selling items.
#pragma once
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessageUseItem : Message<MessageUseItem, 209> {
    Id itemId = 0;
    uint32_t itemTmplId = 0;  // the account tells it: the last one has gone by then
    uint16_t count = 0;
    Id targetId = 0;            // the account, an avatar or a partner
    Ref<ServerMessage> nested;  // what the item created, handled like a reply of its own
    int power = 0;              // the target's
    RewardData reward;
    int collectPower = 0;

    void write(Body& body) const;
    void read(In in);

 private:
    void readResult(In in);
};

struct MessageItemCompose : Message<MessageItemCompose, 238> {
    uint32_t composeId = 0;  // the recipe
    ItemTmp item;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;

    void write(Body& body) const { body.FIELDS(composeId); }
    void read(In in) {
        for (const In made : in.items("items")) {
            item = getItemTmpFromJson(made);
            break;
        }
        in.REQUIRED(composeId);
        consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
    }
};

struct MessageSellItem : Message<MessageSellItem, 212> {
    std::vector<std::pair<Id, uint16_t>> items;  // with their counts

    void write(Body& body) const;
    void read(In in) {
        for (const In chip : in.items("equips")) items.emplace_back(chip.id(), 1);
        for (const In item : in.items("props"))
            items.emplace_back(item.at("gId").id(), item.at("count").num<uint16_t>());
    }
};

}  // namespace qd
