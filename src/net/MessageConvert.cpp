#include "net/MessageConvert.h"

#include <algorithm>
#include <array>

#include "Classes/Template/ErrorTemplate.h"
#include "account/events.h"
#include "net/events.h"
#include "proto/adventure_messages.h"
#include "proto/mode_messages.h"
#include "proto/raid_messages.h"
#include "proto/replies.h"
#include "proto/stage_messages.h"

using namespace qd;

namespace {

constexpr std::array battleEnds = {MessageGameInstanceEnd::op, MessageAdventureEnd::op, MessageEndElementInstance::op,
                                   MessageEndClimb::op, MessageEndGuildStage::op};
constexpr std::array chipBagIsFull = {-471, -475};
constexpr std::array notSaved = {-2, -5, -7};

Ref<ServerMessage> makeError(int op, int err) {
    auto message = ServerMessage::create(op);
    message->errorCode = err;
    return message;
}

bool contains(const auto& list, int value) { return std::ranges::find(list, value) != list.end(); }

}  // namespace

int MessageConvert::errorOf(const char* text) {
    JsonText reply(text);
    int err = 0;
    return reply.root().at("err").to(err) ? err : 0;
}

Ref<ServerMessage> MessageConvert::convertMessage(const char* text) {
    JsonText reply(text);
    int err = 0, op = 0;
    if (!reply.root().at("err").to(err)) return nullptr;
    const bool hasOp = reply.root().at("op").to(op);
    if (err != 0) return makeError(op, err);
    return hasOp ? readReply(op, reply) : nullptr;
}

Ref<ServerMessage> MessageConvert::convertSocketMessage(int op, int err, const char* payload) {
    if (err != 0) return makeError(op, err);
    JsonText reply(payload);
    return readReply(op, reply);
}

bool MessageErrorHandler::isBattleEnd(int op) { return contains(battleEnds, op); }

bool MessageErrorHandler::isNotSaved(int errorCode) { return contains(notSaved, errorCode); }

bool MessageErrorHandler::checkError(ServerMessage& message) {
    raise(ev::MessageError, &message);
    if (isBattleEnd(message.getOpCode())) {
        raise(ev::ExitInstance);
        return true;
    }
    if (contains(chipBagIsFull, message.errorCode)) {
        raise(ev::CheckChipCapacity);
        return true;
    }
    return false;
}

void MessageErrorHandler::report(ServerMessage& message) {
    if (checkError(message)) return;
    std::string text = getErrorString(message.errorCode);
    raise(ev::ShowSysMsg, &text);
}
