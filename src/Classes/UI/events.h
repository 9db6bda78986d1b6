// What screens and common widgets tell each other.
#pragma once

#include <string>

#include "core/event.h"

namespace ev {

using qd::Ev;
using qd::None;

// With the node name of the screen, which is its class name when the window stack opened it.
inline constexpr Ev<std::string> widgetEnter{"KLWidget::onEnter"};
inline constexpr Ev<std::string> widgetComplete{"KLWidget::onComplete"};
inline constexpr Ev<std::string> widgetExit{"KLWidget::onExit"};
inline constexpr Ev<std::string> widgetGainFocus{"KLWidget::onGainFocus"};

inline constexpr Ev<None> showLoadUI{"ShowLoadUI"};  // a screen is being loaded
inline constexpr Ev<None> hideLoadUI{"HideLoadUI"};
inline constexpr Ev<None> onRuningNodesEmpty{"onRuningNodesEmpty"};  // the last screen has gone
inline constexpr Ev<None> showFunctionButton{"showFunctionButton"};

inline constexpr Ev<None> hideAllInMainSceneUI{"HideAllInMainSceneUI"};
inline constexpr Ev<None> keyBackEvent{"keyBackEvent"};
inline constexpr Ev<None> voiceSetChanged{"VoiceSetChanged"};

inline constexpr Ev<bool> Pause{"Pause"};  // a battle; true: with the pause screen
inline constexpr Ev<None> Resume{"Resume"};
inline constexpr Ev<None> ReChoose{"ReChoose"};  // a match was called off

}  // namespace ev
