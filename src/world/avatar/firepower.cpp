#include "world/avatar/firepower.h"

#include <cmath>

#include "Classes/Template/WeaponTemplate.h"

namespace qd {

float shareOfOneBall(const WeaponTemplate& gun, float balls) {
    const float parts = gun.numberPerSec * std::sqrt(balls);
    return parts > 0 ? 1 / parts : 1;
}

}  // namespace qd
