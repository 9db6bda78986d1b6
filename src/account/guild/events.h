// What the account announces of the guild.
#pragma once

#include "core/event.h"

namespace qd::ev {}  // namespace qd::ev
