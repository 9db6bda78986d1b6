// What leads to the screens of the book of heroes and partners, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

enum class BookMode : uint8_t { avatars = 1, partners = 2 };
inline constexpr Ev<BookMode> partnerBookUI{"PartnerBookUI"};
inline constexpr Ev<None> EnterPartnerBookUI{"EnterPartnerBookUI"};
inline constexpr Ev<None> EnterAvatarBookUI{"EnterAvatarBookUI"};
inline constexpr Ev<None> ApproachOfAchievingAndDescription{"ApproachOfAchievingAndDescription"};

}  // namespace ev
