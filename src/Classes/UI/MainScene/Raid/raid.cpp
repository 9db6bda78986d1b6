/*
 * Finds the player's guild, chapter or stage anew on every call and works out the figures the raid
 * screens show. Nothing is kept between calls, so a stage held by a screen serves only as a key,
 * by chapter and index, to the present one.
 */
#include "Classes/UI/MainScene/Raid/raid.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "account/terms/raids.h"
#include "core/clock.h"

namespace raid {

qd::GameGuild* guild() { return account().guild().getGameGuild(); }

qd::GameGuildChapter* chapter(uint32_t id) { return guild() ? guild()->getChapterInfoByTmplId(id) : nullptr; }

qd::GameGuildStage* stage(const qd::GameGuildStage& snapshot) {
    return guild() ? guild()->findStage(snapshot.getChapterId(), snapshot.getIndex()) : nullptr;
}

// The claim's end is multiplied by 1000 to match the server's clock; at the very moment it ends
// the stage still counts as taken.
bool isTaken(const qd::GameGuildStage& stage) {
    return stage.claim.endPrepareTime * 1000 >= qd::GetCurrentServerTime();
}

// A count past the limit gives 0, not a negative: with a limit of 2 and a count of 3, none are
// left.
int battlesLeft(const qd::GameGuildChapter& chapter) {
    return std::max(0, qd::raidRules(chapter.getTemplate()).count - chapter.count);
}

int placeIn(const qd::GuildRewardItem& booty, uint64_t account) {
    const auto place = std::ranges::find(booty.applicants, account);
    return place == booty.applicants.end() ? -1 : int(place - booty.applicants.begin());
}

// 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds; the result has 01 and 02 with their
// units and drops the rest. A negative time reads as zero minutes and seconds.
std::string timeLeft(int64_t seconds) {
    const auto digits = [](int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    const auto two = [&](int64_t first, const char* unit, int64_t second, const char* smallerUnit) {
        return digits(first) + getUIString(unit) + digits(second) + getUIString(smallerUnit);
    };
    if (seconds < 0) seconds = 0;
    const int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    if (days > 0) return two(days, "STR_TIME_DAY", hours, "STR_TIME_HOUR2");
    if (hours > 0) return two(hours, "STR_TIME_HOUR2", minutes, "STR_TIME_MINUTE2");
    return two(minutes, "STR_TIME_MINUTE2", seconds % 60, "STR_TIME_SECOND");
}

}  // namespace raid
