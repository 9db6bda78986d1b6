// Chips.
#include "net/send.h"
#include "proto/chip_messages.h"

using namespace qd;

void NetHandler::equip(uint64_t equipGid, uint32_t groupId) {
    send<MessageEquip>({}, [&](auto& m) {
        m.equipGid = equipGid;
        m.groupId = groupId;
    });
}

void NetHandler::unEquip(uint64_t equipGid, uint32_t groupId) {
    send<MessageUnEquip>({}, [&](auto& m) {
        m.equipGid = equipGid;
        m.groupId = groupId;
    });
}

void NetHandler::setChipGroupAvatar(uint8_t groupId, uint64_t avatarId) {
    send<MessageSetChipGroupAvatar>({}, [&](auto& m) {
        m.avatarId = avatarId;
        m.groupId = groupId;
    });
}

void NetHandler::chipResolve(const std::vector<uint64_t>& chipIdList) {
    send<MessageChipResolve>({}, [&](auto& m) { m.chipIdList = chipIdList; });
}

void NetHandler::chipCoding(uint64_t chipId) {
    send<MessageChipCoding>({}, [&](auto& m) { m.chipId = GameObject::getStringId(chipId); });
}

void NetHandler::chipCodingConfirm(uint64_t chipId) {
    send<MessageChipCodingConfirm>({}, [&](auto& m) { m.chipId = GameObject::getStringId(chipId); });
}

void NetHandler::chipSmelt(const std::vector<uint64_t>& chipList) {
    send<MessageChipSmelt>({}, [&](auto& m) { m.chipList = chipList; });
}
