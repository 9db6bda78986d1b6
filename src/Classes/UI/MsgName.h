#pragma once

#include <cstdint>

#include "Classes/UI/events.h"

// The events by which screens ask the main scene for other screens. Each area adds its own, in its events.h.
namespace MsgName {

using qd::Ev;
using qd::None;

inline constexpr Ev<None> enterMainSceneFromBattle{"EventMainSceneFromBattle"};
inline constexpr Ev<None> clickReturnButton{"msg_click_return_button"};
inline constexpr Ev<None> showSettingInfoUI{"EventShowSettingInfoUI"};
inline constexpr Ev<None> showSettingUI{"EventShowSettingUI"};
inline constexpr Ev<uint32_t> enterFunctionOpenPanelUI{"EventFunctionOpenPanelUI"};  // the feature's record

}  // namespace MsgName
