// What leads to the screens of the guild's raids, and what they tell each other. A chapter goes by its template's id.
#pragma once

#include "Classes/UI/MsgName.h"
#include "account/raids/events.h"

// The queue for one piece of booty.
struct BootyQueue {
    uint32_t chapterId = 0;
    uint32_t itemId = 0;
};

namespace MsgName {

inline constexpr Ev<None> enterGuildStageChooseUI{"GuildStageChooseUI"};
inline constexpr Ev<qd::GameGuildStage> enterGuildStageInfoUI = qd::ev::EventGuildStageInfoUI;
inline constexpr Ev<None> enterGuildStageRuleTipsUI{"GuildStageRuleTipsUI"};
inline constexpr Ev<uint32_t> enterGuildStageDamageListUI{"GuildStageDamageListUI"};
inline constexpr Ev<uint32_t> enterGuildOpenChapterConfirmUI{"GuildOpenChapterConfirmUI"};
inline constexpr Ev<uint32_t> enterGuildRewardItemsUI{"GuildRewardItemsUI"};
inline constexpr Ev<BootyQueue> enterGuildRewardApplicantsUI{"GuildRewardApplicantsUI"};
inline constexpr Ev<None> enterGuildRewardDistributeUI{"GuildRewardDistributeUI"};
inline constexpr Ev<uint32_t> enterGuildMemberListUI{"GuildMemberListUI"};  // to give them this item

}  // namespace MsgName

namespace ev {

inline constexpr Ev<uint32_t> GuildChapterSelected{"GuildChapterSelected"};
inline constexpr Ev<qd::GameGuildStage> PrepareGuildStage{"PrepareGuildStage"};

}  // namespace ev
