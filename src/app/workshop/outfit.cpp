#include "app/workshop/outfit.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/chips/AccountChips.h"
#include "account/terms/levels.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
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

// The set of chips that the story has given by then: its first piece, or 0.
uint32_t chipSetAt(int level) { return level < 7 ? 0 : level < 14 ? 3001 : level < 22 ? 3011 : 3021; }

// Of each chip what every copy has, without what chance adds.
void fitChips(qd::GameAccount& account, uint32_t firstPiece) {
    const auto listed = [](const qd::AttributeMap& attributes) {
        qd::AttributeLists lists;
        for (const auto& [id, value] : attributes) lists[id] = {value.first, value.second};
        return lists;
    };
    constexpr int group = 0;
    auto& world = *qd::GameWorld::getInstance();
    for (uint32_t id = firstPiece; id < firstPiece + qd::chipPositions; ++id) {
        const auto chip = qd::GameEquip::create(world.newId(qd::ObjectKind::Item), &account, id, 1, false);
        if (!chip) continue;
        chip->setBaseAttr(listed(qd::GameEquip::getBaseAttrTemplate(id)));
        chip->setMainAttr(listed(qd::GameEquip::getMainAttrTemplate(id)));
        world.addGameObject(chip);
        account.addGameItem(chip.get());
        account.chips().addGameEquip(group, chip.get());
    }
    wearChips(account, group);
}

}  // namespace

void wearChips(qd::GameAccount& account, int group) {
    qd::BattleFormation team{.avatarId = account.getCurrentGameAvatar()->getId(), .chipGroupId = group};
    for (const auto* partner : account.getSelectedPartners()) team.partnerIds.push_back(partner->getId());
    account.applyFormation(team, qd::storyFormation);
}

void outfitTeam(qd::GameAvatar& hero) {
    const int level = hero.getLevel();
    dress(hero, level);
    hero.setGameGene(talisman(hero.getTemplate()->geneLineId, level, hero));
    hero.calcEffectAttributes();
    if (const uint32_t chips = chipSetAt(level)) fitChips(*hero.getOwner(), chips);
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
