// Who goes into battle.
#pragma once
#include "proto/message.h"

namespace qd {

struct MessageSetBattleFormation : Message<MessageSetBattleFormation, 223, Nobody> {
    std::string avatarId;
    std::vector<std::string> partnerIds;  // one a slot, empty for a free one
    int chipGroupId = -1;

    void write(Body& body) const {
        if (!avatarId.empty()) body.put("avatarId", avatarId);
        body.arr("partners", [&] {
            // Free slots are skipped, so each partner takes its slot number along, counted from 1:
            // partners in the first and third slot are sent with positions 1 and 3.
            for (size_t slot = 0; slot < partnerIds.size(); ++slot) {
                if (partnerIds[slot].empty()) continue;
                body.item([&] {
                    body.put("partnerId", partnerIds[slot]);
                    body.put("position", int(slot + 1));
                });
            }
        });
        body.FIELDS(chipGroupId);
    }
};

// A numbered formation, kept by the server.
struct MessageBattleFormation : Message<MessageBattleFormation, 266> {
    uint32_t number = 0;
    std::string avatarId;
    std::vector<std::string> partnerIds;
    int chipGroupId = -1;

    void write(Body& body) const {
        body.FIELDS(avatarId);
        // Goes out as it stands, without positions, unlike in MessageSetBattleFormation; the order
        // of the list is all that tells the slots apart.
        body.list("partnerId", partnerIds);
        body.FIELDS(number, chipGroupId);
    }
    void read(In in) {
        const In formation = in.at("fightFormation");
        // A reply without the formation object is marked as lacking its answer; a formation
        // without a number is not.
        lacksAnswer = !formation.isObject();
        formation.OPTIONAL(avatarId);
        for (const In partner : formation.items("partnerId")) partnerIds.push_back(partner.text());
        formation.OPTIONAL(number, chipGroupId);
    }
};

}  // namespace qd
