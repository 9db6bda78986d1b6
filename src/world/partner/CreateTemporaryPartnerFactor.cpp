#include "world/partner/CreateTemporaryPartnerFactor.h"

#include "Classes/Template/PartnerTemplate.h"
#include "account/GameGene.h"
#include "core/log.h"
#include "world/GameWorld.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// The weapon and the whole equipment of its kind, grown as far as the loan says.
PartnerGear gearOf(const PartnerTemplate& kind, const PartnerTemporaryTemplate& lent) {
    PartnerGear gear;
    if (const auto& weapon = lent.weapon)
        gear.weapon = {uint32_t(kind.initWeaponTmplId), weapon->level, weapon->rank, weapon->star};
    if (const auto& equip = lent.equip)
        for (const uint32_t id : kind.equipTmplIds) gear.equips.push_back({id, equip->level, equip->rank});
    return gear;
}

std::vector<PartnerSpell> spellsOf(const PartnerTemporaryTemplate& lent) {
    std::vector<PartnerSpell> spells;
    for (const TemporarySpell& spell : lent.spells) spells.push_back({spell.tmplId, int(spells.size()), spell.level});
    return spells;
}

}  // namespace

CreateTemporaryPartnerFactor* CreateTemporaryPartnerFactor::getInstance() {
    static CreateTemporaryPartnerFactor one;
    return &one;
}

GamePartner* CreateTemporaryPartnerFactor::createGamePartner(uint32_t tempTmplId) {
    const auto* lent = getTemplate<PartnerTemporaryTemplate>(tempTmplId);
    const auto* kind = lent ? getTemplate<PartnerTemplate>(lent->partnerId) : nullptr;
    if (!kind) {
        ErrorLog("no partner to lend under %u", tempTmplId);
        return nullptr;
    }
    auto* world = GameWorld::getInstance();
    const auto partner =
        world->createGamePartner(world->newId(ObjectKind::Partner), lent->partnerId, spellsOf(*lent), lent->star,
                                 lent->level, 0, getCurrentGameAccount(), gearOf(*kind, *lent));
    if (!partner) return nullptr;
    partner->initGene();
    if (auto* gene = partner->getGameGene(); gene && lent->geneRank) {
        gene->setRank(lent->geneRank);
        partner->calcEffectAttributes();
    }
    partner->deathOnSubvert = true;
    partner->stand();
    partner->showActive = lent->showActive;
    world->addGameObject(partner);
    createdPartnerIds.push_back(partner->getId());
    return partner;
}

}  // namespace qd
