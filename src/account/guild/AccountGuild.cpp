#include "account/guild/AccountGuild.h"

namespace qd {

void addGuildReplies(Replies&) {}

}  // namespace qd
