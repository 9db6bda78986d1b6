#pragma once

namespace qd {

class GameAvatar;
struct WeaponTemplate;

// What of a gun's damage one ball does.
float shareOfOneBall(const WeaponTemplate&, float balls);

// What a ball of that damage does to an ordinary creature of the hero's level: her own strength goes into it, and its
// armour holds some back.
float expectedHit(const GameAvatar&, const WeaponTemplate&, float damageOfBall, float share);

}  // namespace qd
