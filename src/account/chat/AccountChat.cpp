#include "account/chat/AccountChat.h"

namespace qd {

void addChatReplies(Replies&) {}

}  // namespace qd
