#include "account/activities/AccountActivities.h"

namespace qd {

void addActivitiesReplies(Replies&) {}

}  // namespace qd
