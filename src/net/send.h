// For whoever sends a request.
#pragma once

#include "account/GameAccount.h"
#include "core/log.h"
#include "net/NetHandler.h"
#include "proto/op_names.h"
#include "world/GameWorld.h"

template <class M, class Fill>
void NetHandler::send(How how, Fill fill) {
    const auto* account = qd::getCurrentGameAccount();
    if (!account || (how.needsAvatar && !account->getCurrentGameAvatar()))
        return qd::ErrorLog("request %s without %s", qd::opCodeLogName(M::op).c_str(),
                            account ? "an avatar" : "an account");
    const uint64_t target = how.target == toAccount ? qd::GameWorld::getInstance()->accountId : how.target;
    const auto message = M::create(qd::MessageType::request, target);
    message->copySessionFields();
    fill(*message);
    http.sendMessage(*message, how.wait);
}
