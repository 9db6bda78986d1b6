// What the account announces of chat and of comments on stages.
#pragma once

#include <string>

#include "core/event.h"

namespace qd {
struct MessageChatSendMsg;
}

namespace qd::ev {

inline constexpr Ev<None> ChatGetMsgListFinished{"ChatGetMsgListFinished"};
inline constexpr Ev<MessageChatSendMsg> ChatSendMsgFinished{"ChatSendMsgFinished"};
inline constexpr Ev<None> ChatAddBlacklistFinished{"ChatAddBlacklistFinished"};
inline constexpr Ev<None> ChatDeleteBlacklistFinished{"ChatDeleteBlacklistFinished"};

inline constexpr Ev<None> GetBarrageFinished{"GetBarrageFinished"};           // there are some
inline constexpr Ev<int> sendBarrageError{"sendBarrageError"};                // 0: the comment is accepted
inline constexpr Ev<std::string> sendBarrageFinished{"sendBarrageFinished"};  // the server's thanks

}  // namespace qd::ev
