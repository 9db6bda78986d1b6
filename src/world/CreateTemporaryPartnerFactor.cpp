#include "world/CreateTemporaryPartnerFactor.h"

#include "Classes/Template/PartnerTemplate.h"
#include "core/log.h"
#include "world/GamePartner.h"
#include "world/GameWorld.h"

namespace qd {

CreateTemporaryPartnerFactor* CreateTemporaryPartnerFactor::getInstance() {
    static CreateTemporaryPartnerFactor one;
    return &one;
}

GamePartner* CreateTemporaryPartnerFactor::createGamePartner(uint32_t tempTmplId) {
    const auto* lent = getTemplate<PartnerTemporaryTemplate>(tempTmplId);
    if (!lent) {
        ErrorLog("no partner to lend under %u", tempTmplId);
        return nullptr;
    }
    auto* world = GameWorld::getInstance();
    std::vector<PartnerSpell> spells;
    for (const TemporarySpell& spell : lent->spells)
        spells.push_back({spell.tmplId, int(spells.size()), spell.level});
    const auto partner = world->createGamePartner(world->newId(ObjectKind::Partner), lent->partnerId, spells,
                                                  lent->star, lent->level, 0, getCurrentGameAccount());
    if (!partner) return nullptr;
    partner->deathOnSubvert = true;
    partner->stand();
    partner->showActive = lent->showActive;
    world->addGameObject(partner);
    createdPartnerIds.push_back(partner->getId());
    return partner;
}

}  // namespace qd
