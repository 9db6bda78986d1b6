// What the town's panels and the account's pages ask of the main scene.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/UI/MsgName.h"
#include "Classes/UI/events.h"

namespace ev {

// Buying. The text is the question, with marks for price, amount and today's purchases.
inline constexpr Ev<std::string> enterBuyEnergyPage{"EnterBuyEnergyPage"};
inline constexpr Ev<std::string> enterBuyVigourPage{"EnterBuyVigourPage"};

// New features.
inline constexpr Ev<None> checkFunctionOpen{"CheckFunctionOpen"};
inline constexpr Ev<uint32_t> newFunctionOpen{"NewFunctionOpen"};  // the player has seen this one announced
inline constexpr Ev<None> newFunctionOpenEnd{"NewFunctionOpenEnd"};
inline constexpr Ev<None> newFunctionOpenSginin{"NewFunctionOpenSginin"};

}  // namespace ev
