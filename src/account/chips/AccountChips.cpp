#include "account/chips/AccountChips.h"

#include "proto/counter_messages.h"
#include "proto/replies.h"

namespace qd {

void addChipsReplies(Replies& replies) { replies.read<MessageChipBagExpand>(); }

}  // namespace qd
