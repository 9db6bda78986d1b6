#pragma once
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessagePartnerUpStar : Message<MessagePartnerUpStar, 215, GamePartner>, Growth {
    using Message::Message;

    uint8_t star = 0;
    Balance gold;

    void read(In in) {
        in.required("star", star);
        in.optionalBalance("gold", gold);
        readGrowth(in);
    }
};

// A partner's equipment or weapon grows; the partner handles the reply.
template <class M, int Op>
struct PartnerUpgradeMessage : Message<M, Op, GamePartner>, Growth {
    static constexpr const char* receiverKey = "partnerId";
    using Message<M, Op, GamePartner>::Message;

    Id partnerId = 0;
    uint32_t tmplId = 0;  // of the piece or weapon

    void write(Body& body) const {
        body.id("partnerId", partnerId);
        body.put("tmplId", tmplId);
    }
    void read(In in) {
        in.optional("tmplId", tmplId);
        readGrowth(in);
    }
};

struct MessagePartnerUpgradeEquip : PartnerUpgradeMessage<MessagePartnerUpgradeEquip, 217> {
    using PartnerUpgradeMessage::PartnerUpgradeMessage;
};

struct MessagePartnerUprankEquip : PartnerUpgradeMessage<MessagePartnerUprankEquip, 218> {
    using PartnerUpgradeMessage::PartnerUpgradeMessage;
};

struct MessagePartnerUpgradeWeapon : PartnerUpgradeMessage<MessagePartnerUpgradeWeapon, 219> {
    using PartnerUpgradeMessage::PartnerUpgradeMessage;
};

struct MessagePartnerUprankWeapon : PartnerUpgradeMessage<MessagePartnerUprankWeapon, 220> {
    using PartnerUpgradeMessage::PartnerUpgradeMessage;
};

struct MessagePartnerUpStarWeapon : PartnerUpgradeMessage<MessagePartnerUpStarWeapon, 334> {
    using PartnerUpgradeMessage::PartnerUpgradeMessage;
};

struct MessagePartnerEquipUnlock : Message<MessagePartnerEquipUnlock, 236>, Growth {
    using Message::Message;

    Id partnerId = 0;
    uint8_t position = 0;
    uint32_t tmplId = 0;

    void write(Body& body) const {
        body.id("partnerId", partnerId);
        body.put("position", uint32_t(position));
    }
    void read(In in) {
        in.idOrZero("partnerId", partnerId);
        in.required("position", position);
        in.required("tmplId", tmplId);
        readGrowth(in);
    }
};

// A new partner; it only comes inside other replies.
struct MessageCreatePartner : Message<MessageCreatePartner, 1001> {
    static constexpr const char* receiverKey = "owner";
    static constexpr bool isOnlyNested = true;
    using Message::Message;

    RewardPartnerTmp partner;
    int collectPower = 0;

    void read(In in) {
        partner = readRewardPartner(in);
        in.optional("collectPower", collectPower);
    }
};

}  // namespace qd
