// What leads to the screens of the partners' errands, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterPartnerTaskMainUI{"EnterPartnerTaskMainUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<uint64_t> PartnerTaskPartnerSelecX{"PartnerTaskPartnerSelecX"};  // this partner has left a place

}  // namespace ev
