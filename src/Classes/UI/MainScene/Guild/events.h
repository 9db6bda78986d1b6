// What leads to the screens of the guild, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"
#include "proto/guild_messages.h"

// What the editor for names and notices begins with.
struct GuildNotice {
    enum Mode : uint8_t { guildName = 0, guildNotice = 1 };
    uint8_t mode = guildName;
    std::string text;
};

namespace MsgName {

inline constexpr Ev<None> enterJoinGuildPanelUI{"EventJoinGuildPanelUI"};
inline constexpr Ev<None> enterGuildMainPanelUI{"EventGuildMainPanelUI"};
inline constexpr Ev<None> enterGuildManageUI{"EventGuildManageUI"};
inline constexpr Ev<None> enterGuildApplyPanelUI{"EventGuildApplyPanelUI"};
inline constexpr Ev<None> enterGuildSettingPanelUI{"EventGuildSettingPanelUI"};
inline constexpr Ev<None> enterGuildSendMailPanelUI{"EventGuildSendMailPanelUI"};
inline constexpr Ev<None> enterGuildLogPanelUI{"EventGuildLogPanelUI"};
inline constexpr Ev<GuildNotice> enterModifyNoticePanelUI{"EventModifyNoticePanelUI"};
inline constexpr Ev<None> enterGuildMemberManagePanelUI{"EventGuildMemberManagePanelUI"};
inline constexpr Ev<qd::GuildMember> enterMemberDetailsPanelUI{"EventMemberDetailsPanelUI"};
inline constexpr Ev<qd::GuildMember> enterAuthorityPanelUI{"EventAuthorityPanelUI"};
inline constexpr Ev<uint64_t> enterWorshipPanelUI{"EventWorshipPanelUI"};  // the account to honour
inline constexpr Ev<None> enterWorshipRewardPanelUI{"EventWorshipRewardPanelUI"};
inline constexpr Ev<uint32_t> enterWorshipRewardConfirmUI{"EventWorshipRewardConfirmUI"};  // the energy gained

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventAllianceEntrancePage{"EventAllianceEntrancePage"};
inline constexpr Ev<None> EnterGuildShop{"EnterGuildShop"};
inline constexpr Ev<None> EnterChooseGuildBadgeIconPage{"EnterChooseGuildBadgeIconPage"};
inline constexpr Ev<uint32_t> ChooseBadgeId{"ChooseBadgeId"};
inline constexpr Ev<std::string> GuildNameChange{"GuildNameChange"};  // not sent yet
inline constexpr Ev<uint32_t> WorshipRewardConfirmUI{"WorshipRewardConfirmUI"};

}  // namespace ev
