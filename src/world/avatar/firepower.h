#pragma once

namespace qd {

struct WeaponTemplate;

// What of a gun's damage one ball does: the tables have that of a second of fire.
float shareOfOneBall(const WeaponTemplate&, float balls);

}  // namespace qd
