#include "account/trials/AccountTrials.h"

namespace qd {

void addTrialsReplies(Replies&) {}

}  // namespace qd
