// What the account announces of the guild's raids. A chapter goes by its template's id.
#pragma once

#include "core/event.h"

namespace qd {
class GameGuildStage;
struct MessageEndGuildStage;
struct MessageGuildChapterDamageRank;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<uint32_t> GuildChapterOpened{"GuildChapterOpened"};              // or told anew
inline constexpr Ev<GameGuildStage> EventGuildStageInfoUI{"EventGuildStageInfoUI"};  // somebody has claimed it
inline constexpr Ev<GameGuildStage> GuildStagePrepareEnd{"GuildStagePrepareEnd"};    // nobody has it any more
inline constexpr Ev<MessageEndGuildStage> GuildStageEnd{"GuildStageEnd"};
inline constexpr Ev<MessageGuildChapterDamageRank> GetGuildChapterDamageRank{"GetGuildChapterDamageRank"};
inline constexpr Ev<None> GetGuildRewardItemInfo{"GetGuildRewardItemInfo"};  // the booty, or its queues

}  // namespace qd::ev
