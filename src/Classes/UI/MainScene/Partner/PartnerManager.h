#pragma once

#include <cstdint>
#include <vector>

#include "core/attribute_map.h"

namespace qd {
class GameAvatar;
class GamePartner;
struct AvatarTemplate;
struct ClothesTemplate;
struct PartnerTemplate;
struct PartnerWeaponTemplate;
}  // namespace qd

// What screens ask about the player's roster: who is owned, who can be summoned, and what an upgrade would give.
// It keeps nothing. A main attribute of 0 stands for all.
class PartnerManager {
 public:
    static PartnerManager* getInstance();

    // --- Owned, the strongest first ---
    void getInstList(std::vector<qd::GamePartner*>& out, uint8_t mainProp) const;
    std::vector<qd::GameAvatar*> getAvatarInstList(uint8_t mainAttribute) const;
    qd::GamePartner* getPartner(unsigned tmplId) const;  // null for one that isn't owned

    // --- Not owned, by id: with fragments enough to be summoned now, and without ---
    std::vector<const qd::PartnerTemplate*> getBeckonTmplList(uint8_t mainProp) const;
    std::vector<const qd::PartnerTemplate*> getTmplList(uint8_t mainProp) const;
    std::vector<const qd::AvatarTemplate*> getAvatarBeckonTmplList(uint8_t mainAttribute) const;
    std::vector<const qd::AvatarTemplate*> getAvatarTmplList(uint8_t mainAttribute) const;

    // --- Ranks and levels; 0 where the tables have none ---
    unsigned getQuailtyByRank(unsigned rank) const;
    uint8_t getEquipMaxRank() const;
    unsigned getEquipMaxLevel(const qd::PartnerTemplate&) const;

    // --- What a piece would give at these values ---
    qd::AttributeMap getEquipNextAttr(const qd::ClothesTemplate&, int rank, int level) const;
    qd::AttributeMap getWeaponNextAttr(const qd::PartnerWeaponTemplate&, int rank, int level, int star) const;

    // --- True when the first comes before the second ---
    static bool sortGamePartner(const qd::GamePartner*, const qd::GamePartner*);
    static bool sortGameAvatar(const qd::GameAvatar*, const qd::GameAvatar*);

    // --- Kept for other callers ---
    static bool sortPartnerTemplate(const qd::PartnerTemplate*, const qd::PartnerTemplate*);
    static bool sortAvatarTemplate(const qd::AvatarTemplate*, const qd::AvatarTemplate*);
};
