#pragma once
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessagePartnerUpStar : Message<MessagePartnerUpStar, 215, GamePartner>, Growth {
    uint8_t star = 0;
    Balance gold;

    void read(In in) {
        in.REQUIRED(star);
        in.optionalBalance("gold", gold);
        readGrowth(in);
    }
};

// A partner's equipment or weapon grows; the partner handles the reply.
template <class M, int Op>
struct PartnerUpgradeMessage : Message<M, Op, GamePartner>, Growth {
    static constexpr const char* receiverKey = "partnerId";
    Id partnerId = 0;
    uint32_t tmplId = 0;  // of the piece or weapon

    void write(Body& body) const {
        body.id("partnerId", partnerId);
        body.FIELDS(tmplId);
    }
    void read(In in) {
        in.OPTIONAL(tmplId);
        readGrowth(in);
    }
};

struct MessagePartnerUpgradeEquip : PartnerUpgradeMessage<MessagePartnerUpgradeEquip, 217> {};

struct MessagePartnerUprankEquip : PartnerUpgradeMessage<MessagePartnerUprankEquip, 218> {};

struct MessagePartnerUpgradeWeapon : PartnerUpgradeMessage<MessagePartnerUpgradeWeapon, 219> {};

struct MessagePartnerUprankWeapon : PartnerUpgradeMessage<MessagePartnerUprankWeapon, 220> {};

struct MessagePartnerUpStarWeapon : PartnerUpgradeMessage<MessagePartnerUpStarWeapon, 334> {};

struct MessagePartnerEquipUnlock : Message<MessagePartnerEquipUnlock, 236>, Growth {
    Id partnerId = 0;
    uint8_t position = 0;
    uint32_t tmplId = 0;

    void write(Body& body) const {
        body.id("partnerId", partnerId);
        body.put("position", uint32_t(position));
    }
    void read(In in) {
        in.idOrZero("partnerId", partnerId);
        in.REQUIRED(position, tmplId);
        readGrowth(in);
    }
};

// A new partner; it only comes inside other replies.
struct MessageCreatePartner : Message<MessageCreatePartner, 1001> {
    static constexpr const char* receiverKey = "owner";
    static constexpr bool isOnlyNested = true;
    RewardPartnerTmp partner;
    int collectPower = 0;

    void read(In in) {
        partner = readRewardPartner(in);
        in.OPTIONAL(collectPower);
    }
};

}  // namespace qd
