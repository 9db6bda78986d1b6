// The difficulty that the player chose last, for each kind of activity, also in an earlier game: the next tap shall not
// spend the day's last battle on a smaller prize.
#pragma once

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

inline std::string keyOfDifficulty(const qd::ActivityTemplate& activity) {
    return account().shortId + "-difficulty-" + std::to_string(activity.type) + "-" + std::to_string(activity.subType);
}

inline int difficultyOf(const qd::ActivityTemplate& activity) {
    const int chosen = Settings::get().getInt(keyOfDifficulty(activity));
    const auto& list = activity.stageList;
    return size_t(chosen) < list.size() && account().getLevel() >= list[chosen].level ? chosen : 0;
}

inline void rememberDifficulty(const qd::ActivityTemplate& activity, int index) {
    Settings::get().set(keyOfDifficulty(activity), index);
}
