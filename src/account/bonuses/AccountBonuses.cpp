#include "account/bonuses/AccountBonuses.h"

#include "proto/replies.h"
#include "proto/task_messages.h"

namespace qd {

void addBonusesReplies(Replies& replies) { replies.read<MessageSignInInfo, MessageSignInRewardInfo>(); }

}  // namespace qd
