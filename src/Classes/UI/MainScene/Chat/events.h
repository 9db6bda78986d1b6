// What leads to the screens of chat, and what they tell each other.
#pragma once

#include <string>

#include "Classes/UI/MsgName.h"
#include "proto/chat_messages.h"

// Whom to talk to, and where.
struct ChatRequest {
    uint8_t channel = qd::ChatChannel::world;
    qd::Id id = 0;     // the partner's account, for a private talk
    std::string name;  // the partner's
};

namespace MsgName {

inline constexpr Ev<ChatRequest> enterChatPanelUI{"EventChatPanelUI"};  // without a request: the world
inline constexpr Ev<qd::ChatAccountInfo> enterChatPlayerInformationUI{"EventChatPlayerInformationUI"};
inline constexpr Ev<None> enterChatBlacklistPanelUI{"EventChatBlacklistPanelUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<qd::ChatAccountInfo> SwitchPrivateNode{"SwitchPrivateNode"};  // the new private partner

}  // namespace ev
