// What the account announces of chips.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageChipCoding;
struct MessageChipCodingConfirm;
struct MessageChipResolve;
struct MessageChipSmelt;
struct MessageSetChipGroupAvatar;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<None> equipChange{"equipChange"};
inline constexpr Ev<MessageSetChipGroupAvatar> SetChipGroupAvatarFinished{"SetChipGroupAvatarFinished"};
inline constexpr Ev<MessageChipCoding> onChipCoding{"onChipCoding"};
inline constexpr Ev<MessageChipCodingConfirm> onChipCodingConfirm{"onChipCodingConfirm"};
inline constexpr Ev<MessageChipResolve> onChipResolve{"onChipResolve"};
inline constexpr Ev<MessageChipSmelt> chipSmelt{"chipSmelt"};
inline constexpr Ev<None> EventChipSmeltChanged{"EventChipSmeltChanged"};
inline constexpr Ev<None> CoderExpAdd{"CoderExpAdd"};

}  // namespace qd::ev
