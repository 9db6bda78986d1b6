// Partners.
#include "net/send.h"
#include "proto/partner_messages.h"

using namespace qd;

namespace {

auto namingPiece(uint64_t partnerId, uint32_t tmplId) {
    return [=](auto& m) {
        m.partnerId = partnerId;
        m.tmplId = tmplId;
    };
}

}  // namespace

void NetHandler::upPartnerStar(uint64_t partner) { send<MessagePartnerUpStar>({.target = partner}); }

void NetHandler::partnerEquipUnlock(uint64_t partnerId, uint8_t position) {
    send<MessagePartnerEquipUnlock>({.wait = false}, [&](auto& m) {
        m.partnerId = partnerId;
        m.position = position;
    });
}

void NetHandler::upgradePartnerEquip(uint64_t partnerId, uint32_t tmplId) {
    send<MessagePartnerUpgradeEquip>({}, namingPiece(partnerId, tmplId));
}

void NetHandler::uprankPartnerEquip(uint64_t partnerId, uint32_t tmplId) {
    send<MessagePartnerUprankEquip>({}, namingPiece(partnerId, tmplId));
}

void NetHandler::upgradePartnerWeapon(uint64_t partnerId, uint32_t tmplId) {
    send<MessagePartnerUpgradeWeapon>({}, namingPiece(partnerId, tmplId));
}

void NetHandler::uprankPartnerWeapon(uint64_t partnerId, uint32_t tmplId) {
    send<MessagePartnerUprankWeapon>({}, namingPiece(partnerId, tmplId));
}

void NetHandler::upstarPartnerWeapon(uint64_t partnerId, uint32_t tmplId) {
    send<MessagePartnerUpStarWeapon>({}, namingPiece(partnerId, tmplId));
}
