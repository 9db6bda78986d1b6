#pragma once
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

// A new avatar; it only comes inside other replies.
struct MessageCreateAvatar : Message<MessageCreateAvatar, 1002> {
    static constexpr const char* receiverKey = "accountId";
    static constexpr bool isOnlyNested = true;
    using Message::Message;

    std::vector<WeaponTmp> weapons;
    AvatarTmp avatar;

    void read(In in) {
        avatar = readAvatar(in);
        in.optional("collectPower", avatar.collectPower);
        weapons = readWeapons(in.at("weapons"));
    }
};

// One star more for the current avatar.
struct MessageAvatarUpStar : Message<MessageAvatarUpStar, 258, GameAvatar>, Growth {
    using Message::Message;

    uint8_t star = 0;
    Balance gold;

    void read(In in) {
        in.required("star", star);
        in.optionalBalance("gold", gold);
        readGrowth(in);
    }
};

template <class M, int Op>
struct AvatarClothesMessage : Message<M, Op>, Growth {
    using Message<M, Op>::Message;

    Id avatarId = 0;
    uint32_t tmplId = 0;

    void write(Body& body) const {
        body.id("avatarId", avatarId);
        body.put("tmplId", tmplId);
    }
    void read(In in) {
        in.required("tmplId", tmplId);
        in.idOrZero("avatarId", avatarId);
        readGrowth(in);
    }
};

struct MessageAvatarUpgradeClothes : AvatarClothesMessage<MessageAvatarUpgradeClothes, 221> {
    using AvatarClothesMessage::AvatarClothesMessage;
};

struct MessageAvatarUpStepClothes : AvatarClothesMessage<MessageAvatarUpStepClothes, 222> {
    using AvatarClothesMessage::AvatarClothesMessage;
};

struct MessageAvatarClothesUnlock : Message<MessageAvatarClothesUnlock, 235>, Growth {
    using Message::Message;

    Id avatarId = 0;
    uint8_t position = 0;
    int tmplId = 0;

    void write(Body& body) const {
        body.id("avatarId", avatarId);
        body.put("position", position);
    }
    void read(In in) {
        in.required("position", position);
        in.idOrZero("avatarId", avatarId);
        in.required("tmplId", tmplId);
        readGrowth(in);
    }
};

struct MessageAvatarSpellUpgrade : Message<MessageAvatarSpellUpgrade, 226, GeneralGameObject> {
    using Message::Message;

    uint32_t spellId = 0;
    int level = 0;

    void write(Body& body) const { body.put("spellId", spellId); }
    void read(In in) {
        in.required("spellId", spellId);
        in.required("level", level);
    }
};

}  // namespace qd
