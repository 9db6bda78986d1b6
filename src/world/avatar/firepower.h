#pragma once

namespace qd {

class GameAvatar;
class GeneralGameObject;
struct SpellTemplate;
struct WeaponTemplate;

// What of a gun's damage one ball does.
float shareOfOneBall(const WeaponTemplate&, float balls);

// What a ball of that damage does to an ordinary creature of the first night: her own strength goes into it, and its
// armour holds some back. Later ones hold back more. The piercing is the gun's own.
float expectedHit(const GameAvatar&, const WeaponTemplate&, float damageOfBall, float piercing, float share);
// How much its critical hits bring on top, as a factor, by that gun's own chance and damage.
float expectedCritical(const GameAvatar&, float ratioOfGun, float damageOfGun);
// The same for a blow of a hero's or partner's skill, to which the skill's level adds that strength.
float expectedBlow(const GeneralGameObject&, const SpellTemplate&, float strength);
// And for a shot of the gun in her hand, critical hits included.
float expectedShot(const GameAvatar&);
// What a skill of that strength gives back to a friend, before its ratio.
float healingOf(float damage, float strength, float mainAttribute);
float expectedHealing(const GeneralGameObject&, float strength);

}  // namespace qd
