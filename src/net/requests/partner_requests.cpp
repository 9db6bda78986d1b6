// Partners.
#include "net/send.h"
#include "proto/partner_messages.h"

using namespace qd;

void NetHandler::partnerEquipUnlock(uint64_t partnerId, uint8_t position) {
    send<MessagePartnerEquipUnlock>({.wait = false}, [&](auto& m) {
        m.partnerId = partnerId;
        m.position = position;
    });
}
