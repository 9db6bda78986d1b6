// What leads to the screens of the book of heroes and partners, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

// The pieces that a hero, partner or weapon is made of.
struct ItemSource {
    enum Kind { partner = 1, avatar, weapon };
    uint16_t needed = 0;
    uint32_t itemId = 0;
    uint32_t tmplId = 0;  // of what they make
    Kind kind = partner;
};

namespace ev {

enum class BookMode : uint8_t { avatars = 1, partners = 2 };
inline constexpr Ev<BookMode> partnerBookUI{"PartnerBookUI"};
inline constexpr Ev<None> EnterPartnerBookUI{"EnterPartnerBookUI"};
inline constexpr Ev<None> EnterAvatarBookUI{"EnterAvatarBookUI"};
inline constexpr Ev<ItemSource> ApproachOfAchievingAndDescription{"ApproachOfAchievingAndDescription"};

}  // namespace ev
