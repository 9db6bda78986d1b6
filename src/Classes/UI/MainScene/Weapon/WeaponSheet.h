#pragma once

#include <string>
#include <vector>

#include "core/attribute_map.h"

class WeaponEffect;

namespace qd {
class GameAvatar;
class GamePartnerWeapon;
class GameWeapon;
struct WeaponTemplate;
}  // namespace qd

// Any hero may carry a general weapon, and several may share it.
std::vector<const qd::GameAvatar*> bearersOf(const qd::GameWeapon&);
// The present hero if she carries it, else its first bearer; nobody's is tried by the present hero.
const qd::GameAvatar* shooterOf(const qd::GameWeapon&);

// What screens show of a weapon, whether a hero's or a partner's. Made when it is drawn, and not kept.
struct WeaponSheet {
    static WeaponSheet of(const qd::GameWeapon& weapon) { return of(weapon, shooterOf(weapon)); }
    static WeaponSheet of(const qd::GameWeapon&, const qd::GameAvatar* shooter);
    static WeaponSheet of(const qd::GamePartnerWeapon&);

    struct Effect {
        std::string name;
        std::string icon;
        std::string unlockedText;
        std::string lockedText;
        int level = 0;        // 0: locked
        int levelBefore = 0;  // at the rank before
        bool isAtMaximum = false;
    };
    // Fills the widget with the effect of that place, or hides it. Right after a new rank it shows what that brought.
    void showEffect(WeaponEffect&, size_t index, bool justRanked = false) const;

    std::string name;
    std::string icon;
    std::string iconBefore;  // at the rank before
    std::string damageTypeName;
    std::string damageTypeIcon;
    bool isPrivate = true;
    int level = 0;
    int rank = 0;
    int star = 0;
    std::pair<float, float> damage;
    int perSecond = 0;  // of a hero's gun
    std::vector<Effect> effects;
};

// A hero's gun at that rank, level and star, with what its effects add.
qd::AttributeMap attributesAt(const qd::WeaponTemplate&, int rank, int level, int star);
// What arrives on average in that hero's hands, reloading included, so that guns can be compared. The hero may be about
// to gain damage, too.
int damageASecond(const qd::WeaponTemplate&, const qd::AttributeMap&, const qd::GameAvatar* shooter, float gained = 0);

// Whether a second weapon that does more than hers waits in the armoury.
bool hasBetterWeapon(const qd::GameAvatar&);

qd::GamePartnerWeapon* weaponOfPartner(uint64_t partnerId);  // null when either is gone
