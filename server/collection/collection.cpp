// The collection: whatever is owned counts a little, and more with each star and rank.
#include "collection/collection.h"

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/names.h"
#include "frame/Feature.h"
#include "proto/collection_messages.h"

namespace server {

using namespace qd;

namespace {

// Its "initialPower", and a fifth of that for each further star or rank.
template <class Kind>
int worthOf(uint32_t tmplId, int star, int rank) {
    const auto* kind = getTemplate<Kind>(tmplId);
    return kind ? int(kind->initialPower) * (5 + star - 1 + rank - 1) / 5 : 0;
}

Json tellCollectPower(Turn& turn, Ask) { return {{"collectPower", collectPower(turn.me)}}; }

void addCollectPower(Player& player, Json& data) { data["account"]["collectPower"] = collectPower(player); }

}  // namespace

int collectPower(Player& player) {
    if (!player.isOpen(FunctionName::collectSystem)) return 0;
    int power = 0;
    for (const auto& [id, hero] : player.team().heroes)
        power += worthOf<AvatarTemplate>(hero.tplId, hero.star, hero.geneRank);
    for (const auto& [id, partner] : player.team().partners)
        power += worthOf<PartnerTemplate>(partner.partnerId, partner.star, partner.geneRank);
    for (const auto& [id, weapon] : player.team().weapons)
        power += worthOf<WeaponTemplate>(weapon.weaponId, weapon.star, weapon.rank);
    return power;
}

Json withCollectPower(Player& player, const Json& keys) { return with(keys, {{"collectPower", collectPower(player)}}); }

Feature collectionFeature() {
    return {.name = "collection",
            .operations = {tell<MessageInitialCollect>(tellCollectPower)},
            .snapshot = addCollectPower};
}

}  // namespace server
