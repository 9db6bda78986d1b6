#include "proto/ServerMessage.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "core/GameObject.h"
#include "world/GameWorld.h"

namespace qd {

// What came while the game slept counts as soon as it wakes up.
ServerMessage::ServerMessage(int op, Id receiverId, Id senderId, MessageType type)
    : GameMessage(op, receiverId, senderId), messageType(type) {
    keepsItsTime = true;
}

Ref<ServerMessage> ServerMessage::create(int op) {
    return Ref<ServerMessage>::adopt(new ServerMessage(op, 0, 0, MessageType::internal));
}

void ServerMessage::copySessionFields() {
    if (const auto* world = GameWorld::getInstance()) {
        passportId = world->passportId;
        sid = world->sid;
        svrId = world->serverId;
    }
    packed = true;
}

std::string ServerMessage::toSocketString() const {
    const auto* world = GameWorld::getInstance();
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> frame(buffer);
    const auto text = [&](const std::string& field) { frame.String(field.data(), rapidjson::SizeType(field.size())); };
    frame.StartArray();
    frame.Int(getOpCode());
    text(world ? world->socketSession : std::string());
    frame.Uint(svrId);
    frame.Int(0);
    text(GameObject::getStringId(receiverId));
    text(GameObject::getStringId(senderId));
    text(toJsonString());
    frame.EndArray();
    return {buffer.GetString(), buffer.GetSize()};
}

}  // namespace qd
