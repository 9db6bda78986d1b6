#include "account/errands/AccountErrands.h"

namespace qd {

void addErrandsReplies(Replies&) {}

}  // namespace qd
