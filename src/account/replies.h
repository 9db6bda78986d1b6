// What the account does with the server's replies and with its own timers, area by area.
#pragma once

#include "account/GameAccount.h"
#include "proto/ReplyTable.h"

namespace qd {

void addPollReplies(ReplyTable<GameAccount>& replies);
void addGrowthReplies(ReplyTable<GameAccount>& replies);
void addFormationReplies(ReplyTable<GameAccount>& replies);
void addTaskReplies(ReplyTable<GameAccount>& replies);
void addItemReplies(ReplyTable<GameAccount>& replies);
void addProfileReplies(ReplyTable<GameAccount>& replies);
void addClothesReplies(ReplyTable<GameAccount>& replies);

}  // namespace qd
