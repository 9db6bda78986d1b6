// What the screens of the raids have in common.
#pragma once

#include <string>

#include "Classes/UI/KLWidget.h"

namespace qd {
class GameGuild;
class GameGuildChapter;
class GameGuildStage;
struct GuildRewardItem;
}  // namespace qd

namespace raid {

qd::GameGuild* guild();                                         // the player's; null in none
qd::GameGuildChapter* chapter(uint32_t id);                     // null when there is no such one, or no guild
qd::GameGuildStage* stage(const qd::GameGuildStage& snapshot);  // as it is now; null likewise
bool isTaken(const qd::GameGuildStage&);                        // somebody is choosing a team for it
int battlesLeft(const qd::GameGuildChapter&);                   // the player's, today
int placeIn(const qd::GuildRewardItem&, uint64_t account);      // of its queue, from 0; -1: doesn't wait

std::string timeLeft(int64_t seconds);  // "01 days 02 h", its two largest units

}  // namespace raid
