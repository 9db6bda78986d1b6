// The difficulty that the player chose last, for each activity, also in an earlier game: the next tap shall not spend
// the day's last battle on a smaller prize.
#pragma once

#include <algorithm>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

inline std::string keyOfDifficulty(const qd::ActivityTemplate& activity) {
    return account().shortId + "-difficulty-" + std::to_string(activity.tmplId);
}

inline int difficultyOf(const qd::ActivityTemplate& activity) {
    return std::min(Settings::get().getInt(keyOfDifficulty(activity)), int(activity.stageList.size()) - 1);
}

inline void rememberDifficulty(const qd::ActivityTemplate& activity, int index) {
    Settings::get().set(keyOfDifficulty(activity), index);
}
