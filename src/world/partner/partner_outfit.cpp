// What a partner carries: its weapon, equipment and gene, and the collection's attributes.
#include <algorithm>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "account/events.h"
#include "account/terms/levels.h"
#include "base/seek.h"
#include "world/GameWorld.h"
#include "world/combat/GameEffect.h"
#include "world/fighter/growth.h"
#include "world/partner/GamePartner.h"

namespace qd {

// Positions count from 1, so checkEquipUnlock walks 1 to 6 inclusive.
constexpr int equipPositions = 6;

// Keeps the partner's attributes in step with changes made elsewhere. The events carry a partner's
// id, and those meant for another partner are ignored.
void GamePartner::watchOutfit() {
    // The value is the template id of the piece, the key of both equips and attrEffects; a piece
    // that is not worn is looked up as null and skipped.
    watchTarget(this, ev::PartnerEquipChange, [this](IdInt& changed) {
        if (const auto* equip = changed.id == getId() ? getEquipById(changed.value) : nullptr)
            addAttrEffect(attrEffects[changed.value], equip->getAttrData());
    });
    watchTarget(this, ev::PartnerWeaponChange, [this](IdInt& changed) {
        if (changed.id == getId()) refreshWeapon();
    });
    watchTarget(this, ev::GeneChange, [this](IdInt& changed) {
        if (changed.id == getId()) calcEffectAttributes();
    });
}

// Each piece acts through an effect of its own; one that is there already gets the new values.
void GamePartner::addAttrEffect(Id& effectId, const AttributeMap& attributes) {
    // The effect gets its own copy of the map, so later changes to the piece reach the fighter
    // only through another call here.
    auto shared = std::make_shared<AttributeMap>(attributes);
    if (const auto effect = findObject<GameEffect>(effectId)) {
        effect->attributes = std::move(shared);
        // The values were swapped inside a running effect, so the sums have to be renewed here.
        calcEffectAttributes();
        return;
    }
    const int effectTmplId = ServerConfigTemplate::getInstance()->PartnerEquipEffectId;
    // effectId is a reference to the caller's record: the new id written here lets the next call
    // find this effect and update it instead of adding a second one.
    effectId = GameWorld::getInstance()->addAttrEffect(this, effectTmplId, this, std::move(shared));
}

void GamePartner::addWeapon(uint32_t tmplId, int level, int rank, int star) {
    const Id id = GameWorld::getInstance()->newId(ObjectKind::PartnerWeapon);
    // create takes rank before level, the reverse of this method's own order; both are plain
    // integers, so a mix-up would compile.
    weapon = GamePartnerWeapon::create(id, tmplId, rank, level, star, this);
    refreshWeapon();
}

void GamePartner::refreshWeapon() {
    if (weapon) addAttrEffect(weaponEffectId, weapon->getAttrData());
}

void GamePartner::initWeapon() { addWeapon(partnerTemplate->initWeaponTmplId, 1, 1, 1); }

void GamePartner::initEquips() {
    for (const uint32_t tmplId : partnerTemplate->equipTmplIds) addEquip(tmplId, 1, 1, false);
}

// Equipment is keyed by template id: adding the same tmplId again replaces the piece in the map
// and passes the same effect record on, so its attributes do not count twice.
void GamePartner::addEquip(uint32_t tmplId, int level, int rank, bool isNew) {
    const Id id = GameWorld::getInstance()->newId(ObjectKind::PartnerEquip);
    const auto equip = GamePartnerEquip::create(id, tmplId, rank, level, this);
    // Leaves before anything is recorded, so equips never receives a null from here and the loops
    // below can use its entries unchecked.
    if (!equip) return;
    equip->isNew = isNew;
    equips[tmplId] = equip;
    addAttrEffect(attrEffects[tmplId], equip->getAttrData());
}

GamePartnerEquip* GamePartner::getEquipById(uint32_t tmplId) const { return base::seek(equips, tmplId); }

// The map is not ordered by position, so this searches all pieces; null means the position is
// empty.
GamePartnerEquip* GamePartner::getEquipByPosition(int position) const {
    for (const auto& [id, equip] : equips)
        if (equip->getPosition() == position) return equip;
    return nullptr;
}

std::vector<GamePartnerEquip*> GamePartner::getEquips() const {
    std::vector<GamePartnerEquip*> list;
    for (const auto& [id, equip] : equips) list.push_back(equip);
    return list;
}

void GamePartner::clearEquip() {
    equips.clear();
    auto* world = GameWorld::getInstance();
    if (!world) return;
    // The ids are moved out of the member before the first removal, so the loop runs over a map
    // that nothing else can change.
    for (const auto& [record, effectId] : std::exchange(attrEffects, {})) world->removeAttrEffect(effectId);
    // Only the weapon's effect goes; the weapon itself stays, and refreshWeapon can give it an
    // effect again.
    world->removeAttrEffect(std::exchange(weaponEffectId, 0));
}

int GamePartner::getTotalEquipLv() const {
    int sum = 0;
    for (const auto& [id, equip] : equips) sum += equip->getLevel();
    return sum;
}

int GamePartner::getTotalEquipRank() const {
    int sum = 0;
    for (const auto& [id, equip] : equips) sum += equip->getRank();
    return sum;
}

// The lowest rank of a full set, or 0 while pieces are missing: with six listed, five worn pieces
// give 0, and six of ranks 3, 2, 4, 2, 5, 3 give 2. The separate empty check protects begin() when
// the template lists none.
int GamePartner::getEquipMinRank() const {
    if (equips.empty() || equips.size() < partnerTemplate->equipTmplIds.size()) return 0;
    int lowest = equips.begin()->second->getRank();
    for (const auto& [id, equip] : equips) lowest = std::min(lowest, equip->getRank());
    return lowest;
}

int GamePartner::getEquipUnlockLevelByPosition(int position) const {
    return gearOpeningLevel(FighterKind::partner, position);
}

// Announces each open but empty position on every call, not just when it opens: if position 3
// needs level 10 and stays empty, reaching 10 and then 11 sends it twice. A needed level of 0 is
// passed over.
void GamePartner::checkEquipUnlock() {
    for (int position = 1; position <= equipPositions; ++position) {
        const int needed = getEquipUnlockLevelByPosition(position);
        if (needed && level >= needed && !getEquipByPosition(position))
            emit(*this, ev::PartnerEquipUnlock, {getId(), position});
    }
}

bool GamePartner::isClotseCanOperation() const {
    return std::ranges::any_of(equips, [](const auto& entry) { return entry.second->canOperation(); });
}

// The gene.

void GamePartner::initGene() {
    // An existing gene is kept, so a repeated call neither spends an id nor resets it.
    if (gene) return;
    const Id id = GameWorld::getInstance()->newId(ObjectKind::Gene);
    setGameGene(GameGene::create(id, partnerTemplate->geneLineId, 1, {}, this));
}

void GamePartner::setGameGene(GameGene* next) {
    gene = next;
    calcEffectAttributes();
}

// Without a gene the quality is 1, which is also what the rank collection then counts.
int GamePartner::getQuality() const { return gene ? int(gene->getRank()) : 1; }
bool GamePartner::isGeneCanOperation() const { return gene && gene->canOperation(); }

// The collection.

void GamePartner::calculateCollectAttrGroups(bool apply) {
    // Without a weapon its three entries become 0 and 0, so the list keeps its seven entries in
    // the same order.
    const auto* arm = weapon ? weapon->getTemplate() : nullptr;
    collection.calculateCollectAttrGroups({{partnerTemplate->starCollectDict, star},
                                           {partnerTemplate->rankCollectDict, getQuality()},
                                           {partnerTemplate->clothesLevelCollectDict, getTotalEquipLv()},
                                           {partnerTemplate->clothesRankCollectDict, getTotalEquipRank()},
                                           {arm ? arm->levelCollectDict : 0, arm ? weapon->getLevel() : 0},
                                           {arm ? arm->rankCollectDict : 0, arm ? weapon->getRank() : 0},
                                           {arm ? arm->starCollectDict : 0, arm ? weapon->getStar() : 0}});
    // The account is asked to renew its totals only after this partner's groups are up to date.
    if (apply && account) account->calculateCollectAttrGroups(true);
}

void GamePartner::calculatePartnerCollect() { renewCollectEffect(*this, account, collectEffectId); }

}  // namespace qd
