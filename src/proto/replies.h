// Every reply the client understands, by op.
#pragma once
#include "proto/message.h"

namespace qd {

using ReplyReader = Ref<ServerMessage> (*)(In reply);

// Null for an op without a reader.
ReplyReader findReplyReader(int op);

// Decodes a successful reply. Null when nobody knows the op, or when the reply lacks what it is about; either way
// there is one log line.
Ref<ServerMessage> readReply(int op, JsonText& text);

}  // namespace qd
