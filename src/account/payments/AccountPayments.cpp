#include "account/payments/AccountPayments.h"

namespace qd {

void addPaymentsReplies(Replies&) {}

}  // namespace qd
