// What the avatar wears: clothes, its gene, and the collection's attributes.
#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameGene.h"
#include "account/events.h"
#include "account/terms/levels.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/fighter/growth.h"

namespace qd {
namespace {

constexpr int clothesPositions = 6;

std::shared_ptr<const AttributeMap> attributesOfClothes(const GameClothes& clothes) {
    auto attributes = std::make_shared<AttributeMap>();
    clothes.getClothesAttriList(*attributes, 0, 0);
    return attributes;
}

}  // namespace

// Clothes.

void GameAvatar::addGameClothes(GameClothes* piece) {
    if (!piece) return;
    auto* world = GameWorld::getInstance();
    Worn& worn = clothes[piece->getPosition()];
    if (worn.effectId) world->removeAttrEffect(worn.effectId);
    worn.clothesId = piece->getId();
    worn.effectId = world->addAttrEffect(this, ServerConfigTemplate::getInstance()->EquipEffectId, this,
                                         attributesOfClothes(*piece));
}

void GameAvatar::on_ClothesUpgrade(Id clothesId) {
    const auto piece = findObject<GameClothes>(clothesId);
    if (!piece || piece->getAvatar() != this) return;
    const auto worn = clothes.find(piece->getPosition());
    const auto effect = worn == clothes.end() ? nullptr : findObject<GameEffect>(worn->second.effectId);
    if (!effect || !effect->attributes) return;
    const auto before = std::exchange(effect->attributes, attributesOfClothes(*piece));
    emit(*this, ev::AttrChange, writtenChanges(*before, *effect->attributes));
    calcEffectAttributes();
}

Id GameAvatar::getGameClothesByPosition(int position) const {
    const auto found = clothes.find(uint8_t(position));
    return found == clothes.end() ? 0 : found->second.clothesId;
}

GameClothes* GameAvatar::getGameClothes(uint32_t clothesTmplId) const {
    const auto* wanted = qd::getTemplate<ClothesTemplate>(clothesTmplId);
    return wanted ? findObject<GameClothes>(getGameClothesByPosition(wanted->position)).get() : nullptr;
}

std::vector<GameClothes*> GameAvatar::getClothesList() const {
    std::vector<GameClothes*> list;
    for (const auto& [position, worn] : clothes)
        if (const auto piece = findObject<GameClothes>(worn.clothesId)) list.push_back(piece);
    return list;
}

void GameAvatar::clearClothes() {
    auto* world = GameWorld::getInstance();
    for (const auto& [position, worn] : std::exchange(clothes, {})) {
        world->removeGameObject(worn.clothesId);
        if (worn.effectId) world->removeAttrEffect(worn.effectId);
    }
}

int GameAvatar::getTotalEquipLv() const {
    int sum = 0;
    for (const auto* piece : getClothesList()) sum += piece->level;
    return sum;
}

int GameAvatar::getTotalEquipRank() const {
    int sum = 0;
    for (const auto* piece : getClothesList()) sum += piece->step;
    return sum;
}

int GameAvatar::getClothesUnlocklevelByPosition(int position) const {
    return gearOpeningLevel(FighterKind::hero, position);
}

void GameAvatar::checkClothesUnlock() {
    for (int position = 1; position <= clothesPositions; ++position) {
        const int needed = getClothesUnlocklevelByPosition(position);
        if (needed && level >= needed && !findObject<GameClothes>(getGameClothesByPosition(position)))
            emit(*this, ev::AvatarClothesUnlock, {getId(), position});
    }
}

bool GameAvatar::isClotseCanOperation() const {
    return std::ranges::any_of(getClothesList(), &GameClothes::isCanUpgrade);
}

// The gene.

void GameAvatar::setGameGene(GameGene* next) { gene = next; }
int GameAvatar::getQuality() const { return gene ? int(gene->getRank()) : 1; }
bool GameAvatar::isGeneCanOperation() const { return gene && gene->canOperation(); }

int GameAvatar::getMaxQuality() {
    int highest = 0;
    for (const auto& [id, quality] : *TemplateManager<PartnerQualityTemplate>::getInstance())
        if (highest == 0 || quality->equipRank > highest) highest = quality->geneRank;
    return highest;
}

int GameAvatar::canUpQuality() const {
    if (getQuality() >= getMaxQuality()) return UPGRADE_QUALITY_AT_MAXIMUM;
    return gene ? gene->canUpRank() : UPGRADE_NEVER;
}

void GameAvatar::upQuality() {
    calcEffectAttributes();
    emit(*this, ev::AvatarUpQuality);
}

// The collection.

void GameAvatar::calculateCollectAttrGroups(bool apply) {
    collection.calculateCollectAttrGroups({{tmpl->starCollectDict, star},
                                           {tmpl->rankCollectDict, gene ? int(gene->getRank()) : 0},
                                           {tmpl->clothesLevelCollectDict, getTotalEquipLv()},
                                           {tmpl->clothesRankCollectDict, getTotalEquipRank()}});
    if (apply && owner) owner->calculateCollectAttrGroups(true);
}

void GameAvatar::calculateAvatarCollect() { renewCollectEffect(*this, owner, collectEffectId); }

}  // namespace qd
