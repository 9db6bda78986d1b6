// What leads to the screens of chat, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterChatPanelUI{"EventChatPanelUI"};
inline constexpr Ev<None> enterChatPlayerInformationUI{"EventChatPlayerInformationUI"};
inline constexpr Ev<None> enterChatBlacklistPanelUI{"EventChatBlacklistPanelUI"};

}  // namespace MsgName
