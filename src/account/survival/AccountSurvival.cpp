#include "account/survival/AccountSurvival.h"

namespace qd {

void addSurvivalReplies(Replies&) {}

}  // namespace qd
