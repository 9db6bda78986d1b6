/*
 * Describes the messages by which avatars are created, gain stars, get better clothes and raise
 * spells. Where the player has a choice, write puts it into the request, and read takes the new
 * state from the reply. The star and clothes messages also inherit Growth and end with readGrowth,
 * so the values that changed along with the star or the clothes arrive in the same message.
 */
#pragma once
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

// A new avatar; it only comes inside other replies.
struct MessageCreateAvatar : Message<MessageCreateAvatar, 1002> {
    static constexpr const char* receiverKey = "accountId";
    static constexpr bool isOnlyNested = true;
    std::vector<WeaponTmp> weapons;
    AvatarTmp avatar;

    void read(In in) {
        avatar = readAvatar(in);
        // Has to come after readAvatar, because the assignment above replaces the whole avatar.
        in.OPTIONAL(avatar.collectPower);
        weapons = readWeapons(in.at("weapons"));
    }
};

// One star more for the current avatar.
struct MessageAvatarUpStar : Message<MessageAvatarUpStar, 258, GameAvatar>, Growth {
    uint8_t star = 0;
    Balance gold;

    void read(In in) {
        in.REQUIRED(star);
        in.optionalBalance("gold", gold);
        readGrowth(in);
    }
};

// M is the final message type, handed on to Message, so that upgrade and step share one body and
// differ in their number.
template <class M, int Op>
struct AvatarClothesMessage : Message<M, Op>, Growth {
    Id avatarId = 0;
    uint32_t tmplId = 0;

    void write(Body& body) const {
        body.id("avatarId", avatarId);
        body.FIELDS(tmplId);
    }
    void read(In in) {
        in.REQUIRED(tmplId);
        in.idOrZero("avatarId", avatarId);
        readGrowth(in);
    }
};

struct MessageAvatarUpgradeClothes : AvatarClothesMessage<MessageAvatarUpgradeClothes, 221> {};

struct MessageAvatarUpStepClothes : AvatarClothesMessage<MessageAvatarUpStepClothes, 222> {};

struct MessageAvatarClothesUnlock : Message<MessageAvatarClothesUnlock, 235>, Growth {
    Id avatarId = 0;
    uint8_t position = 0;
    int tmplId = 0;

    void write(Body& body) const {
        body.id("avatarId", avatarId);
        body.FIELDS(position);
    }
    void read(In in) {
        in.REQUIRED(position);
        in.idOrZero("avatarId", avatarId);
        in.REQUIRED(tmplId);
        readGrowth(in);
    }
};

struct MessageAvatarSpellUpgrade : Message<MessageAvatarSpellUpgrade, 226, GeneralGameObject> {
    uint32_t spellId = 0;
    int level = 0;

    void write(Body& body) const { body.FIELDS(spellId); }
    void read(In in) { in.REQUIRED(spellId, level); }
};

}  // namespace qd
