// Weapons of avatars, and the genes of all fighters.
#pragma once
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

// One level, rank or star more; the weapon itself handles the reply.
template <class M, int Op>
struct WeaponUpgradeMessage : Message<M, Op, GameWeapon> {
    // Names the key that identifies the receiver. read leaves the weaponId member alone, so it
    // keeps what was asked.
    static constexpr const char* receiverKey = "weaponId";
    // Text here, and written as it stands, whereas MessageExGeneralWeapon holds a numeric Id and
    // writes it through body.id.
    std::string weaponId;
    int power = 0;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;
    int collectPower = 0;

    void write(Body& body) const { body.FIELDS(weaponId); }
    void read(In in) {
        in.OPTIONAL(power);
        consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
        in.OPTIONAL(collectPower);
    }
};

// This and the next two differ in their operation number only; a change to the shared template
// reaches all three requests and replies.
struct MessageUprankWeapon : WeaponUpgradeMessage<MessageUprankWeapon, 207> {};

struct MessageUpgradeWeapon : WeaponUpgradeMessage<MessageUpgradeWeapon, 208> {};

struct MessageUpstarWeapon : WeaponUpgradeMessage<MessageUpstarWeapon, 333> {};

// The second weapon an avatar carries.
struct MessageExGeneralWeapon : Message<MessageExGeneralWeapon, 211, GameAvatar> {
    static constexpr const char* receiverKey = "avatarId";
    Id avatarId = 0;
    Id weaponId = 0;  // 0: none
    int type = 1;

    void write(Body& body) const {
        // To ask for no second weapon, the key is left out instead of being sent as 0. The reply
        // mirrors this: idOrZero turns a missing weapon into 0, so 0 means none in both
        // directions.
        if (weaponId) body.id("weaponId", weaponId);
        body.id("avatarId", avatarId);
        body.FIELDS(type);
    }
    void read(In in) {
        in.idOrZero("weaponId", weaponId);
        in.REQUIRED(type);
    }
};

struct MessageCreateWeapon : Message<MessageCreateWeapon, 1000> {
    static constexpr const char* receiverKey = "owner";
    WeaponTmp weapon;

    // The weapon's fields lie at the top of the body, not under a key of their own, so the whole
    // body goes to the reader.
    void read(In in) { weapon = readWeapon(in); }
};

// Fills a slot of a gene.
struct MessageAddGeneEquip : Message<MessageAddGeneEquip, 249, GeneralGameObject> {
    uint32_t geneEquipPosition = 0;
    uint32_t geneTmplId = 0;
    bool isActive = false;
    int power = 0;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;
    int collectPower = 0;

    // Slot and gene are both asked for, but read takes only the slot from the reply; geneTmplId
    // keeps the value of the request.
    void write(Body& body) const { body.FIELDS(geneEquipPosition, geneTmplId); }
    void read(In in) {
        in.REQUIRED(geneEquipPosition);
        // Becomes false when the reply doesn't have the flag, so a true from before doesn't
        // survive a read.
        in.flagOrFalse("isActive", isActive);
        in.OPTIONAL(power);
        consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
        in.OPTIONAL(collectPower);
    }
};

struct MessageUpGeneRank : Message<MessageUpGeneRank, 250, GeneralGameObject> {
    int geneRank = 0;
    std::vector<AvatarSpellTmp> spells;  // learned by it
    int power = 0;
    int collectPower = 0;

    // The rank must be in the reply. The spell list is replaced as a whole rather than added to,
    // while the two powers are optional.
    void read(In in) {
        in.REQUIRED(geneRank);
        spells = readSpells(in.at("spells"));
        in.OPTIONAL(power, collectPower);
    }
};

}  // namespace qd
