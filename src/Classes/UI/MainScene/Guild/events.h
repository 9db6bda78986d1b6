// What leads to the screens of the guild, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterJoinGuildPanelUI{"EventJoinGuildPanelUI"};
inline constexpr Ev<None> enterGuildMainPanelUI{"EventGuildMainPanelUI"};
inline constexpr Ev<None> enterGuildManageUI{"EventGuildManageUI"};
inline constexpr Ev<None> enterGuildApplyPanelUI{"EventGuildApplyPanelUI"};
inline constexpr Ev<None> enterGuildSettingPanelUI{"EventGuildSettingPanelUI"};
inline constexpr Ev<None> enterGuildSendMailPanelUI{"EventGuildSendMailPanelUI"};
inline constexpr Ev<None> enterGuildLogPanelUI{"EventGuildLogPanelUI"};
inline constexpr Ev<None> enterModifyNoticePanelUI{"EventModifyNoticePanelUI"};
inline constexpr Ev<None> enterGuildMemberManagePanelUI{"EventGuildMemberManagePanelUI"};
inline constexpr Ev<None> enterMemberDetailsPanelUI{"EventMemberDetailsPanelUI"};
inline constexpr Ev<None> enterAuthorityPanelUI{"EventAuthorityPanelUI"};
inline constexpr Ev<None> enterWorshipPanelUI{"EventWorshipPanelUI"};
inline constexpr Ev<None> enterWorshipRewardPanelUI{"EventWorshipRewardPanelUI"};
inline constexpr Ev<None> enterWorshipRewardConfirmUI{"EventWorshipRewardConfirmUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventAllianceEntrancePage{"EventAllianceEntrancePage"};
inline constexpr Ev<None> EnterChooseGuildBadgeIconPage{"EnterChooseGuildBadgeIconPage"};
inline constexpr Ev<None> WorshipRewardConfirmUI{"WorshipRewardConfirmUI"};

}  // namespace ev
