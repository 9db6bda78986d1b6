// Talismans, the heroes' weapons, and the items that make anybody grow.
#include "net/send.h"
#include "proto/item_messages.h"
#include "proto/weapon_messages.h"

using namespace qd;

void NetHandler::useItem(uint64_t target, uint64_t itemId, uint16_t count) {
    send<MessageUseItem>({}, [&](auto& m) {
        m.targetId = target;
        m.itemId = itemId;
        m.count = count;
    });
}

void NetHandler::addGeneEquip(uint64_t owner, uint32_t geneEquipPosition, uint32_t geneTmplId) {
    send<MessageAddGeneEquip>({.target = owner}, [&](auto& m) {
        m.geneEquipPosition = geneEquipPosition;
        m.geneTmplId = geneTmplId;
    });
}

void NetHandler::upGeneRank(uint64_t owner) { send<MessageUpGeneRank>({.target = owner}); }

void NetHandler::uprankWeapon(const std::string& weaponId) {
    send<MessageUprankWeapon>({}, [&](auto& m) { m.weaponId = weaponId; });
}

void NetHandler::upgradeWeapon(const std::string& weaponId) {
    send<MessageUpgradeWeapon>({}, [&](auto& m) { m.weaponId = weaponId; });
}

void NetHandler::upstarWeapon(const std::string& weaponId) {
    send<MessageUpstarWeapon>({}, [&](auto& m) { m.weaponId = weaponId; });
}

void NetHandler::exGeneralWeapon(uint64_t weaponId, uint64_t avatarId) {
    send<MessageExGeneralWeapon>({}, [&](auto& m) {
        m.weaponId = weaponId;
        m.avatarId = avatarId;
    });
}
