// What the town's panels and the account's pages ask of the main scene.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/UI/MsgName.h"
#include "Classes/UI/events.h"

namespace ev {

// Buying. The text is the question, with marks for price, amount and today's purchases.
inline constexpr Ev<None> enterBuyGoldPage{"EnterBuyGoldPage"};
inline constexpr Ev<std::string> enterBuyEnergyPage{"EnterBuyEnergyPage"};
inline constexpr Ev<std::string> enterBuyVigourPage{"EnterBuyVigourPage"};
inline constexpr Ev<None> eventVipPanelUI{"EventVipPanelUI"};
inline constexpr Ev<uint16_t> enterVipPanelUI{MsgName::enterVipPanelUI};  // may tell the VIP level to look at

// Activities.
inline constexpr Ev<None> enterDailyReward{MsgName::enterDailyReward};
inline constexpr Ev<None> enterFirstRechargeUI{"EnterFirstRechargeUI"};
inline constexpr Ev<None> enterOpenServerUI{"EnterOpenServerUI"};
inline constexpr Ev<None> enterLimitActivityUI{"EnterLimitActivityUI"};

// New features.
inline constexpr Ev<None> checkFunctionOpen{"CheckFunctionOpen"};
inline constexpr Ev<uint32_t> newFunctionOpen{"NewFunctionOpen"};  // the player has seen this one announced
inline constexpr Ev<None> newFunctionOpenEnd{"NewFunctionOpenEnd"};
inline constexpr Ev<None> newFunctionOpenSginin{"NewFunctionOpenSginin"};

// Other pages.
inline constexpr Ev<None> enterChipPanel{MsgName::enterChipPanel};
inline constexpr Ev<None> showSettingUI{MsgName::showSettingUI};
inline constexpr Ev<None> enterJoinGuildPanelUI{MsgName::enterJoinGuildPanelUI};
inline constexpr Ev<None> enterChatBlacklistPanelUI{MsgName::enterChatBlacklistPanelUI};

}  // namespace ev
