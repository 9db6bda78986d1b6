#include "account/draws/AccountDraws.h"

namespace qd {

void addDrawsReplies(Replies&) {}

}  // namespace qd
