// What the main scene hears and tells, as far as it isn't just the name of a route.
#pragma once

#include <string>

#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/events.h"

namespace ev {

// The menu.
inline constexpr Ev<None> showFunctionButtonWithAction{"ShowFunctionButtonWithAction"};
inline constexpr Ev<None> hideFunctionButtonWithAction{"HideFunctionButtonWithAction"};
inline constexpr Ev<None> showFunctionButtonWithActionComplete{"ShowFunctionButtonWithActionComplete"};
inline constexpr Ev<None> hideFunctionButtonWithActionComplete{"HideFunctionButtonWithActionComplete"};

// The scene as a whole.
inline constexpr Ev<None> moveLeftAndRightAndMiddleEvent{"moveLeftAndRightAndMiddleEvent"};

// Routes that carry something.
inline constexpr Ev<std::string> enterDescriptionUI{"EnterDescriptionUI"};

}  // namespace ev
