#include "account/raids/AccountRaids.h"

namespace qd {

void addRaidsReplies(Replies&) {}

}  // namespace qd
