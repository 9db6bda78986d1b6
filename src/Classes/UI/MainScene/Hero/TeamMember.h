#pragma once

#include <optional>
#include <string>

#include "core/attribute_map.h"

class WeaponPositionUI;

namespace qd {
class GameAvatar;
class GameClothes;
class GameGene;
class GamePartner;
class GamePartnerEquip;
class GeneralGameObject;
struct ClothesTemplate;
struct ProperGrowth;
struct StepTemplate;
}  // namespace qd

// A hero's garment or a piece of a partner's equipment. Like a TeamMember it is made when it is drawn, and not kept.
struct WornPiece {
    const qd::StepTemplate& looks() const;
    int checkLevel() const;  // an UpgradeCheck
    int checkRank() const;
    bool canBeRaised() const;
    qd::AttributeMap attributes(int levelsMore, int ranksMore) const;

    qd::GameClothes* clothes = nullptr;  // or
    qd::GamePartnerEquip* equipment = nullptr;
    const qd::ClothesTemplate* row = nullptr;
    int level = 0;
    int rank = 0;
};

// A hero or a partner, as the screens that serve both see them.
struct TeamMember {
    static std::optional<TeamMember> of(uint64_t id);  // nothing for any other object

    // Calls act with the hero or the partner.
    auto visit(auto act) const { return avatar ? act(*avatar) : act(*partner); }

    static constexpr int places = 6;  // from 1 on
    std::optional<WornPiece> wornAt(int position) const;
    // Draws what is worn there, or the locked place, which says on a tap when it opens. False when it is locked.
    bool showWorn(WeaponPositionUI&, int position) const;
    qd::ProperGrowth growthAt(int stars) const;        // what one more level brings then, all in all
    float healthAt(int stars, int atThatLevel) const;  // all else being as it is
    float healthWith(float moreOfItsOwn, float moreStamina) const;
    int qualityThatTeaches(uint32_t spellId) const;
    int skillLevelDict(uint32_t spellId) const;  // its highest level, by the fighter's

    qd::GameAvatar* avatar = nullptr;  // or
    qd::GamePartner* partner = nullptr;
    qd::GeneralGameObject* object = nullptr;
    qd::GameGene* gene = nullptr;

    uint64_t id = 0;
    uint32_t tmplId = 0;
    std::string name;
    std::string description;
    std::string attackType;
    std::string icon;
    std::string cardIcon;
    unsigned mainAttribute = 0;
    uint32_t starItemId = 0;
    int quality = 0;
    int star = 0;
    int level = 0;
};
