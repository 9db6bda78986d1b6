// What the account announces of the guild.
#pragma once

#include "core/event.h"

namespace qd {
// Gives listeners typed constants for the guild news that an account emits. An event of type None
// is emitted bare, so its listener has to read the outcome from the account or the guild, while
// the others name the message that travels with them. The messages are only declared here, so a
// listener that reads one must include its definition.
struct MessageApplyGuild;
struct MessageCancelApplyGuild;
struct MessageGetInfoGuild;
struct MessageGetLogGuild;
struct MessageGetMemberGuild;
struct MessageRandomListGuild;
struct MessageWorship;
}  // namespace qd

namespace qd::ev {

// The text repeats the constant's name throughout, so rename both together.
inline constexpr Ev<None> GetMyGuildInfoFinished{"GetMyGuildInfoFinished"};  // in a guild or not
inline constexpr Ev<MessageGetMemberGuild> GetGuildMembersFinished{"GetGuildMembersFinished"};
inline constexpr Ev<MessageGetLogGuild> GetLogGuildFinished{"GetLogGuildFinished"};
inline constexpr Ev<None> GetApplyMemberListFinished{"GetApplyMemberListFinished"};
inline constexpr Ev<MessageRandomListGuild> GetRandomListGuildFinished{"GetRandomListGuildFinished"};
inline constexpr Ev<MessageGetInfoGuild> GetInfoGuildFinished{"GetInfoGuildFinished"};

// Creating a guild is announced without a message, whereas applying and cancelling an application
// carry theirs.
inline constexpr Ev<None> CreateGuildFinished{"CreateGuildFinished"};
inline constexpr Ev<MessageApplyGuild> ApplyGuildFinished{"ApplyGuildFinished"};
inline constexpr Ev<MessageCancelApplyGuild> CancelApplyGuildFinished{"CancelApplyGuildFinished"};
inline constexpr Ev<None> ChangeGuildInfoFinished{"ChangeGuildInfoFinished"};
inline constexpr Ev<None> MemberOperationFinished{"MemberOperationFinished"};  // an application is answered
inline constexpr Ev<None> ChangeMemberAuthorityFinished{"ChangeMemberAuthorityFinished"};
inline constexpr Ev<None> KickMemberGuildFinished{"KickMemberGuildFinished"};
inline constexpr Ev<None> DismissGuildFinished{"DismissGuildFinished"};
inline constexpr Ev<None> CancelDismissGuildFinished{"CancelDismissGuildFinished"};
inline constexpr Ev<None> SendGuildMailFinished{"SendGuildMailFinished"};

inline constexpr Ev<MessageWorship> WorshipFinished{"WorshipFinished"};
inline constexpr Ev<None> GetWorshipRewardsFinished{"GetWorshipRewardsFinished"};

}  // namespace qd::ev
