// What the account announces of chat.
#pragma once

#include "core/event.h"

namespace qd::ev {}  // namespace qd::ev
