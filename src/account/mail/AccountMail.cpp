#include "account/mail/AccountMail.h"

namespace qd {

void addMailReplies(Replies&) {}

}  // namespace qd
