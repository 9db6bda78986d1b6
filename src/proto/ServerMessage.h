#pragma once
#include <string>

#include "core/GameMessage.h"

namespace qd {

enum class MessageType { internal, request, reply };

// One operation of a server: sent as a request, or decoded from a reply and delivered to the object it names. Its own
// class (message.h) holds its fields; a reply that failed is a bare ServerMessage with an error code.
class ServerMessage : public GameMessage {
 public:
    ServerMessage(int op, Id receiverId, Id senderId, MessageType type);
    static Ref<ServerMessage> create(int op);

    int getOpCode() const { return GameMessage::type; }  // many messages have a field `type` of their own

    virtual bool needsHandler() const { return false; }
    virtual std::string toJsonString() const { return {}; }  // the request's body
    std::string toSocketString() const;                      // the body in the frame of the survival socket

    // Fills the session from the world's login, and has the message packed.
    void copySessionFields();

    MessageType messageType;
    std::string passportId, sid;
    uint32_t svrId = 0;
    int errorCode = 0;         // 0: the reply was a success
    bool packed = false;       // sent compressed, as everything but plain forms is
    bool lacksAnswer = false;  // a reply without the very thing that was asked for; booking it would do harm

    // --- Kept for other callers ---
    MessageType getMessageType() const { return messageType; }
    void setMessageType(MessageType direction) { messageType = direction; }
};

}  // namespace qd
