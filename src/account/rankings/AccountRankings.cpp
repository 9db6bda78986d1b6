#include "account/rankings/AccountRankings.h"

namespace qd {

void addRankingsReplies(Replies&) {}

}  // namespace qd
