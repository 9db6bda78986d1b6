// What the parts of a fighter add to its attributes, and the power that all of them together count for.
#pragma once

#include <vector>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/terms/prices.h"
#include "core/attribute_map.h"

namespace qd {

AttributeMap gearAttributes(FighterKind kind, const ClothesTemplate& piece, int level, int rank);
AttributeMap weaponAttributes(const PartnerWeaponTemplate& weapon, int level, int rank, int star);
AttributeMap genePlaceAttributes(const GeneEquipData& place);
const GeneTemplate* geneOfRank(const GeneLineTemplate& line, int rank);

// All that has been put into a fighter for good: a second weapon and chips can be taken off, and don't count.
struct Build {
    struct Part {
        uint32_t tmplId = 0;
        int level = 1;
        int rank = 1;
        int star = 0;
    };
    int level = 1;
    int star = 0;
    int geneRank = 1;
    std::vector<uint32_t> genePlaces;  // that are filled
    std::vector<Part> gear;
    Part weapon;
};

int powerOf(const AvatarTemplate& hero, const Build& build);
int powerOf(const PartnerTemplate& partner, const Build& build);

}  // namespace qd
