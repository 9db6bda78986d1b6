#include "account/shops/AccountShops.h"

namespace qd {

void addShopsReplies(Replies&) {}

}  // namespace qd
