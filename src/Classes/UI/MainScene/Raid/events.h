// What leads to the screens of the guild's raids, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterGuildStageChooseUI{"GuildStageChooseUI"};
inline constexpr Ev<None> enterGuildStageInfoUI{"EventGuildStageInfoUI"};
inline constexpr Ev<None> enterGuildStageRuleTipsUI{"GuildStageRuleTipsUI"};
inline constexpr Ev<None> enterGuildStageDamageListUI{"GuildStageDamageListUI"};
inline constexpr Ev<None> enterGuildOpenChapterConfirmUI{"GuildOpenChapterConfirmUI"};
inline constexpr Ev<None> enterGuildRewardItemsUI{"GuildRewardItemsUI"};
inline constexpr Ev<None> enterGuildRewardApplicantsUI{"GuildRewardApplicantsUI"};
inline constexpr Ev<None> enterGuildRewardDistributeUI{"GuildRewardDistributeUI"};
inline constexpr Ev<None> enterGuildMemberListUI{"GuildMemberListUI"};

}  // namespace MsgName
