#include "app/workshop/outfit.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameGene.h"
#include "account/terms/levels.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int partnersAreRaisedFrom = 6;  // a level
constexpr int collectionGivesFrom = 9;

int stepAt(int level) { return 1 + level / 8; }

qd::Ref<qd::GameGene> talisman(uint32_t line, int level, qd::GeneralGameObject& owner) {
    const int rank = level < 5 ? 1 : level < 12 ? 2 : level < 25 ? 3 : 4;
    qd::GameGene::Slots slots;
    for (uint32_t place = 0; place < 3; ++place) slots[place] = level >= 5;
    auto& world = *qd::GameWorld::getInstance();
    return qd::GameGene::create(world.newId(qd::ObjectKind::Gene), line, rank, slots, &owner);
}

void dress(qd::GameAvatar& hero, int level) {
    auto& world = *qd::GameWorld::getInstance();
    for (const uint32_t id : hero.getTemplate()->clothesList) {
        const auto piece = qd::GameClothes::create(world.newId(qd::ObjectKind::Clothes), &hero, id);
        if (!piece || hero.getClothesUnlocklevelByPosition(piece->getPosition()) > level) continue;
        piece->level = std::min(level, piece->getLevelMax());
        piece->step = std::min(stepAt(level), piece->getStepMax());
        world.addGameObject(piece);
        hero.addGameClothes(piece);
    }
}

}  // namespace

void outfitTeam(qd::GameAvatar& hero) {
    const int level = hero.getLevel();
    dress(hero, level);
    hero.setGameGene(talisman(hero.getTemplate()->geneLineId, level, hero));
    hero.calcEffectAttributes();
    if (level < partnersAreRaisedFrom) return;
    for (const auto& partner : hero.getOwner()->getGamePartnerList()) {
        for (const uint32_t id : partner->getTemplate()->equipTmplIds)
            partner->addEquip(id, qd::gearLevelLimit(qd::FighterKind::partner, level), stepAt(level), false);
        partner->setGameGene(talisman(partner->getTemplate()->geneLineId, level, *partner));
    }
    if (level < collectionGivesFrom) return;
    hero.getOwner()->calculateCollectAttrGroups(true);
    hero.calculateAvatarCollect();
    for (const auto& partner : hero.getOwner()->getGamePartnerList()) partner->calculatePartnerCollect();
}
