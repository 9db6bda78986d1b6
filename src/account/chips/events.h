// What the account announces of chips.
#pragma once

#include "core/event.h"

namespace qd::ev {}  // namespace qd::ev
