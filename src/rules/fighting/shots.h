// From a pulled trigger to bullets in the air.
#pragma once

namespace qd {

class GameWeapon;

// Makes the bullets of one shot, after "MakeBullet". The kind of the weapon decides how they leave it.
void makeShot(GameWeapon& weapon);

}  // namespace qd
