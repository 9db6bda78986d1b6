#include "account/schedules/AccountSchedules.h"

namespace qd {

void addSchedulesReplies(Replies&) {}

}  // namespace qd
