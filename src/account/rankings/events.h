// What the account announces of rankings.
#pragma once

#include "core/event.h"

namespace qd::ev {}  // namespace qd::ev
