// Avatars, weapons and partners of the player, and the formations they fight in.
#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameGene.h"
#include "account/chips/AccountChips.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/chips.h"
#include "account/terms/prices.h"
#include "core/log.h"
#include "proto/avatar_messages.h"
#include "proto/formation_messages.h"
#include "proto/replies.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

Ref<GameAvatar> makeAvatar(GameAccount& account, Id id, uint32_t tmplId) {
    auto* world = GameWorld::getInstance();
    const auto avatar = world->createGameAvatar(id, tmplId, &account);
    if (!avatar || !world->addGameObject(avatar)) return nullptr;
    avatar->setLock(avatar->getTemplate()->isLock);
    avatar->setBuy(avatar->getTemplate()->price == 0);
    avatar->watchEvents();
    avatar->watchEffectEvents();
    avatar->watchBattleEvents();
    account.addGameAvatar(avatar);
    return avatar;
}

void giveClothes(GameAvatar& avatar, uint32_t tmplId, int level, int step) {
    auto* world = GameWorld::getInstance();
    const auto clothes = GameClothes::create(world->newId(ObjectKind::Clothes), &avatar, tmplId);
    if (!clothes) return;
    clothes->level = level;
    clothes->step = step;
    world->addGameObject(clothes);
    avatar.addGameClothes(clothes);
}

void giveSpell(GameAvatar& avatar, uint32_t tmplId, int level, int index) {
    auto* world = GameWorld::getInstance();
    const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), tmplId, &avatar);
    if (!spell) return;
    avatar.addGameSpell(spell, level, index);
    world->addGameObject(spell);
}

void giveGene(GameAvatar& avatar, uint32_t rank, const GeneSlots& slots) {
    const Id id = GameWorld::getInstance()->newId(ObjectKind::Gene);
    avatar.setGameGene(GameGene::create(id, avatar.getTemplate()->geneLineId, rank, slots, &avatar));
    avatar.calcEffectAttributes();
}

void giveOwnWeapon(GameAvatar& avatar, GameWeapon* weapon) {
    weapon->setPrivateOwner(&avatar);
    avatar.addGameWeapon(weapon);
    avatar.setCurrentWeapon(weapon, false, false);
}

}  // namespace

// Avatars.

bool GameAccount::setCurrentGameAvatar(Id id) {
    if (!getGameAvatar(id)) return false;
    currentAvatar = id;
    return true;
}

GameAvatar* GameAccount::findGameAvatar(uint32_t tmplId) const {
    const auto found = getGameAvatarList([&](GameAvatar* avatar) { return avatar->getTmplId() == tmplId; });
    return found.empty() ? nullptr : found.front().get();
}

int GameAccount::getGameAvatarMaxLevel() const {
    int highest = 0;
    forEachGameAvatar([&](GameAvatar* avatar) { highest = std::max(highest, avatar->getLevel()); });
    return highest;
}

GameAvatar* GameAccount::createGameAvatar(const AvatarTmp& record) {
    const auto avatar = makeAvatar(*this, getObjectId(record.gId), record.tplId);
    if (!avatar) {
        ErrorLog("avatar %s of template %u can't be created", record.gId.c_str(), record.tplId);
        return nullptr;
    }
    avatar->setLevel(record.level);
    avatar->setExp(record.exp);
    avatar->setStar(record.star);
    avatar->inFormation = record.status == 1;
    if (avatar->inFormation) setCurrentGameAvatar(avatar->getId());

    const auto weaponOf = [this](const char* which, const std::string& gId) {
        auto* weapon = getGameWeaponByGid(getObjectId(gId));
        if (!weapon) ErrorLog("error - %s: %s, %llu", which, gId.c_str(), (unsigned long long)getObjectId(gId));
        return weapon;
    };
    if (auto* weapon = weaponOf("specialWeapon", record.specialWeaponId)) giveOwnWeapon(*avatar, weapon);
    if (!record.generalWeaponId.empty())
        if (auto* weapon = weaponOf("generalWeapon", record.generalWeaponId)) {
            avatar->addGameWeapon(weapon);
            weapon->addAvatarId(avatar->getId());
        }
    for (const auto& clothes : record.clothes) giveClothes(*avatar, clothes.tmplId, clothes.level, clothes.rank);
    for (const auto& spell : record.spells) giveSpell(*avatar, spell.spellId, spell.level, int(spell.index));
    giveGene(*avatar, record.geneRank, record.genes);
    avatar->setPower(int(record.power));
    return avatar;
}

GameAvatar* GameAccount::createProbationGameAvatar(GameAvatar& source, uint32_t tmplId) {
    auto* world = GameWorld::getInstance();
    const auto avatar = makeAvatar(*this, world->newId(ObjectKind::Avatar), tmplId);
    if (!avatar) return nullptr;
    const AvatarTemplate& tmpl = *avatar->getTemplate();
    avatar->setIsTemporary(true);
    avatar->setLevel(source.getLevel());
    avatar->setStar(std::max<int>(source.getStar(), tmpl.star));

    const Id weaponId = world->generateGameTemporaryWeaponId();
    if (const auto weapon = world->createGameWeapon(weaponId, tmpl.specialWeaponId, this, avatar)) {
        if (const auto* model = source.getPrivateWeapon())
            weapon->initWithWeaponInfo({model->getRank(), model->getLevel(), model->getStar()});
        addGameWeapon(weapon);
        giveOwnWeapon(*avatar, weapon);
    } else {
        ErrorLog("error - specialWeapon: %d", tmpl.specialWeaponId);
    }
    for (const int clothes : tmpl.clothesList)
        if (const auto* model = source.getGameClothes(clothes))
            giveClothes(*avatar, clothes, model->level, model->step);
    for (const auto& [spell, unlock] : tmpl.spells) giveSpell(*avatar, spell, avatar->getLevel(), unlock._index + 1);

    GeneSlots slots;
    const auto* gene = source.getGameGene();
    for (uint32_t index = 0; gene && gene->getSlot(index); ++index) slots[index] = gene->isFilled(index);
    giveGene(*avatar, gene ? gene->getRank() : 1, slots);
    return avatar;
}

bool GameAccount::clearGameTemporaryAvatar() {
    const auto lent = getGameAvatarList([](GameAvatar* avatar) { return avatar->isTemporary(); });
    for (const auto& avatar : lent) GameWorld::getInstance()->destroyTemporaryGameAvatar(avatar->getId());
    return !lent.empty();
}

bool GameAccount::isGameAvatarCanUnlock(uint32_t tmplId) const {
    const auto* tmpl = qd::getTemplate<AvatarTemplate>(tmplId);
    if (!tmpl || findGameAvatar(tmplId)) return false;
    return getItemStack(tmpl->starItemId) >= callingPrice(*tmpl).items[tmpl->starItemId];
}

bool GameAccount::isGameAvatarCanUnlock() const {
    return std::ranges::any_of(*TemplateManager<AvatarTemplate>::getInstance(),
                               [this](const auto& entry) { return isGameAvatarCanUnlock(entry.first); });
}

bool GameAccount::isGameAvatarCanOperation() const {
    return !getGameAvatarList([](GameAvatar* avatar) { return avatar->canOperation(); }).empty() ||
           isGameAvatarCanUnlock();
}

// Weapons.

GameWeapon* GameAccount::createGameWeapon(const WeaponTmp& record) {
    const Id id = getObjectId(record.gId);
    if (GameWorld::getInstance()->getGameObject(id)) return nullptr;
    const auto weapon = GameWorld::getInstance()->createGameWeapon(id, record.weaponId, this, nullptr);
    if (!weapon) return nullptr;
    weapon->initWithWeaponInfo({record.rank, record.level, record.star});
    addGameWeapon(weapon);
    return weapon;
}

GameWeapon* GameAccount::createProbationGameWeapon(GameAvatar& avatar, uint32_t tmplId) {
    auto* world = GameWorld::getInstance();
    const auto weapon = world->createGameWeapon(world->generateGameTemporaryWeaponId(), tmplId, this, nullptr);
    if (!weapon) return nullptr;
    weapon->setIsTemporary(true);
    if (const auto* model = avatar.getPrivateWeapon())
        weapon->initWithWeaponInfo({model->getRank(), model->getLevel(), model->getStar()});
    weapon->setHolder(&avatar);
    avatar.addGameWeapon(weapon);
    addGameWeapon(weapon);
    return weapon;
}

void GameAccount::clearGameTemporaryWeapon() {
    for (const auto& weapon : getGameWeaponList([](GameWeapon* weapon) { return weapon->isTemporary(); }))
        GameWorld::getInstance()->destroyTemporaryGameWeapon(weapon->getId());
}

bool GameAccount::isGameWeaponCanCompose() {
    return std::ranges::any_of(*TemplateManager<WeaponTemplate>::getInstance(),
                               [](const auto& entry) { return GameWeapon::isCanCompose(entry.first) == 0; });
}

bool GameAccount::isGameWeaponCanOperation() const {
    return isGameWeaponCanCompose() ||
           !getGameWeaponList([](GameWeapon* weapon) { return weapon->canOperation(); }).empty();
}

// Partners.

static GamePartner* addPartner(GameAccount& account, const Ref<GamePartner>& partner, int power) {
    if (!partner || !GameWorld::getInstance()->addGameObject(partner)) return nullptr;
    account.addGamePartner(partner);
    partner->setPower(power);
    return partner;
}

static std::vector<PartnerSpell> spellsOf(const std::vector<AvatarSpellTmp>& records) {
    std::vector<PartnerSpell> spells;
    for (const auto& spell : records) spells.push_back({spell.spellId, int(spell.index), spell.level});
    return spells;
}

GamePartner* GameAccount::createGamePartner(const PartnerTmp& record) {
    auto* world = GameWorld::getInstance();
    PartnerGear gear;
    gear.weapon = {record.weaponId, int(record.weaponLevel), int(record.weaponRank), int(record.weaponStar)};
    for (const auto& equip : record.equips) gear.equips.push_back({equip.tmplId, int(equip.level), int(equip.rank)});
    const auto partner = world->createGamePartner(getObjectId(record.gId), record.partnerId, spellsOf(record.spells),
                                                  record.star, record.level, record.exp, this, gear);
    if (partner)
        partner->setGameGene(GameGene::create(world->newId(ObjectKind::Gene), partner->getTemplate()->geneLineId,
                                              record.geneRank, record.genes, partner));
    else
        ErrorLog("partner %s of template %u can't be created", record.gId.c_str(), record.partnerId);
    return addPartner(*this, partner, int(record.power));
}

GamePartner* GameAccount::createGamePartner(const RewardPartnerTmp& record) {
    const PartnerGear gear{{uint32_t(record.weaponId), record.weaponLevel, record.weaponRank, record.weaponStar}, {}};
    const auto partner = GameWorld::getInstance()->createGamePartner(
        record.id, record.partnerId, spellsOf(record.spells), record.star, record.level, record.exp, this, gear);
    if (partner) partner->initGene();
    return addPartner(*this, partner, record.power);
}

GamePartner* GameAccount::getSelectedPartner(int slot) const {
    return slot >= 1 && slot <= 4 ? getGamePartner(selectedPartners[slot - 1]) : nullptr;
}

std::vector<GamePartner*> GameAccount::getSelectedPartners() const {
    std::vector<GamePartner*> partners;
    for (const Id id : selectedPartners)
        if (GamePartner* partner = getGamePartner(id)) partners.push_back(partner);
    return partners;
}

void GameAccount::setAttackGamePartner(Id id) {
    if (auto* partner = getGamePartner(id)) partner->setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
}

void GameAccount::setAssistGamePartner(Id id) {
    if (auto* partner = getGamePartner(id)) partner->setPartnerBattleState(PARTNER_BATTLESTATE_ASSIST);
}

void GameAccount::setSelectedPartener(GamePartner* partner, int slot) {
    if (slot < 1 || slot > 4) return;
    if (auto* before = getSelectedPartner(slot)) before->formationRole = PARTNER_BATTLESTATE_NONE;
    selectedPartners[slot - 1] = partner ? partner->getId() : 0;
    if (partner)
        partner->formationRole =
            slot <= getPartnerPositionSize() ? PARTNER_BATTLESTATE_ATTACK : PARTNER_BATTLESTATE_ASSIST;
}

void GameAccount::clearSelectedPartners() {
    for (int slot = 1; slot <= 4; ++slot) setSelectedPartener(nullptr, slot);
}

void GameAccount::setProbationPartners(const std::vector<GamePartner*>& partners) {
    clearSelectedPartners();
    for (size_t i = 0; i < partners.size() && i < selectedPartners.size(); ++i)
        setSelectedPartener(partners[i], int(i + 1));
}

void GameAccount::addGamePartnerTemporary(GamePartner* partner) { temporaryPartners.push_back(partner); }
void GameAccount::clearGamePartnerTemporaryList() { temporaryPartners.clear(); }

bool GameAccount::isGamePartnerCanCompose(uint32_t tmplId) const {
    const auto* tmpl = qd::getTemplate<PartnerTemplate>(tmplId);
    if (!tmpl || findGamePartner(tmplId)) return false;
    return getItemStack(tmpl->starItemId) >= callingPrice(*tmpl).items[tmpl->starItemId];
}

bool GameAccount::isGamePartnerCanCompose() const {
    return std::ranges::any_of(*TemplateManager<PartnerTemplate>::getInstance(),
                               [this](const auto& entry) { return isGamePartnerCanCompose(entry.first); });
}

bool GameAccount::isGamePartnerCanOperation() const {
    return isGamePartnerCanCompose() ||
           !getGamePartnerList([](GamePartner* partner) { return partner->canOperation(); }).empty();
}

// The formation's partners keep the places of their slots. A lent partner that is shown takes one
// they leave free; the others line up behind.
void GameAccount::initPartnerLocation() {
    partnerLocations.clear();
    std::vector<int> free;
    for (int place = 0; place < 4; ++place) {
        if (auto* partner = getSelectedPartner(place + 1))
            partnerLocations[place] = partner->getId();
        else
            free.push_back(place);
    }
    int behind = 4;
    for (const auto& partner : temporaryPartners) {
        if (!partner->showActive) {
            partnerLocations[behind++] = partner->getId();
        } else if (!free.empty()) {
            partnerLocations[free.front()] = partner->getId();
            free.erase(free.begin());
        }
    }
}

void GameAccount::initPartnerTemporaryBattleState() {
    for (const auto& partner : temporaryPartners)
        for (const auto& [place, id] : partnerLocations)
            if (id == partner->getId())
                partner->formationRole =
                    place == 2 || place == 3 ? PARTNER_BATTLESTATE_ASSIST : PARTNER_BATTLESTATE_ATTACK;
}

GamePartner* GameAccount::getPartnerWithLocation(int location) const {
    const auto found = partnerLocations.find(location);
    return found == partnerLocations.end() ? nullptr : findObject<GamePartner>(found->second).get();
}

int GameAccount::getTmpPartnerLocation(Id partnerId) const {
    for (const auto& [location, id] : partnerLocations)
        if (id == partnerId) return location;
    return -1;
}

// Formations.

void GameAccount::applyFormation(const BattleFormation& formation, uint32_t number) {
    clearSelectedPartners();
    for (size_t i = 0; i < formation.partnerIds.size() && i < selectedPartners.size(); ++i)
        if (auto* partner = getGamePartner(formation.partnerIds[i])) setSelectedPartener(partner, int(i + 1));
    chipGroupId = formation.chipGroupId;
    formationId = number;
}

void GameAccount::switchBattleFormation(uint32_t number) {
    const BattleFormation formation = getBattleFormation(number);
    if (auto* before = getCurrentGameAvatar()) before->inFormation = false;
    setCurrentGameAvatar(formation.avatarId);
    applyFormation(formation, number);
}

void GameAccount::switchProbationAvatarBattleGroup() {
    applyFormation(getBattleFormation(storyFormation), avatarTrialFormation);
}

void GameAccount::switchProbationWeaponBattleGroup() {
    switchBattleFormation(1);
    formationId = weaponTrialFormation;
}

static void handle_exBattleFormation(GameAccount& account, MessageBattleFormation& reply) {
    BattleFormation formation{.chipGroupId = reply.chipGroupId};
    if (auto* avatar = account.getGameAvatar(GameObject::getObjectId(reply.avatarId))) {
        if (auto* before = account.getCurrentGameAvatar()) before->inFormation = false;
        avatar->inFormation = true;
        account.setCurrentGameAvatar(avatar->getId());
        formation.avatarId = avatar->getId();
    }
    for (const std::string& partner : reply.partnerIds)
        formation.partnerIds.push_back(GameObject::getObjectId(partner));
    if (formation.partnerIds.size() > 4) formation.partnerIds.resize(4);
    account.applyFormation(formation, account.getCurrentFormationId());
    account.setBattleFormation(reply.number, formation);
    emit(account, ev::BattleFormationChanged);
}

static void handle_createAvatar(GameAccount& account, MessageCreateAvatar& reply) {
    for (const WeaponTmp& weapon : reply.weapons) account.createGameWeapon(weapon);
    auto* avatar = account.createGameAvatar(reply.avatar);
    if (!avatar) return;
    account.setCollectPower(int(reply.avatar.collectPower));
    avatar->calculateCollectAttrGroups(true);
    emit(account, ev::CreatePartnerOrAvatar, {avatar->getId(), 0});
    emit(account, ev::avatarChange);
}

void addFormationReplies(Replies& replies) {
    replies.read<MessageSetBattleFormation>();
    replies.on(handle_exBattleFormation);
    replies.on(handle_createAvatar);
}

// Clothes.

template <class M, bool (GameClothes::*grow)()>
static void handle_clothes(GameAccount& account, M& reply) {
    const auto avatar = findObject<GameAvatar>(reply.avatarId);
    auto* clothes = avatar ? avatar->getGameClothes(reply.tmplId) : nullptr;
    if (!clothes || !(clothes->*grow)()) return;
    avatar->setPower(reply.power);
    account.consumeGameItem(reply.consumeItemsRemain);
    emit(account, ev::onClothesUpgrade, *clothes);
    if (!reply.collectPower) return;
    account.setCollectPower(reply.collectPower);
    avatar->calculateCollectAttrGroups(true);
}

static void handle_clothesUnlock(GameAccount& account, MessageAvatarClothesUnlock& reply) {
    if (const auto avatar = findObject<GameAvatar>(reply.avatarId)) {
        const auto* worn = avatar->getGameClothes(reply.tmplId);  // in its place
        if (!worn || std::cmp_not_equal(worn->getTmplId(), reply.tmplId)) {
            giveClothes(*avatar, reply.tmplId, 1, 1);
            if (auto* clothes = avatar->getGameClothes(reply.tmplId)) clothes->isNew = true;
        }
        avatar->setPower(reply.power);
        if (reply.collectPower) {
            account.setCollectPower(reply.collectPower);
            avatar->calculateCollectAttrGroups(true);
        }
    }
    emit(account, ev::onClothesUnlock);
}

void addClothesReplies(Replies& replies) {
    replies.on(handle_clothes<MessageAvatarUpgradeClothes, &GameClothes::upgradeLevel>);
    replies.on(handle_clothes<MessageAvatarUpStepClothes, &GameClothes::upgradeStep>);
    replies.on(handle_clothesUnlock);
}

// The collection.

int GameAccount::isOpenCollectSystem() const {
    return isOpenByFunctionName(FunctionName::collectSystem) ? UPGRADE_POSSIBLE : UPGRADE_NOT_OPEN;
}

void GameAccount::setCollectPower(int power) {
    if (isOpenCollectSystem() != UPGRADE_POSSIBLE) return;
    forEachGameAvatar([&](GameAvatar* avatar) { avatar->setCollectPower(power); });
    forEachGamePartner([&](GamePartner* partner) { partner->setCollectPower(power); });
}

// For a try-out, by itself or with its hero.
static bool isLent(const GameWeapon& weapon) {
    return weapon.isTemporary() || (weapon.getPrivateOwner() && weapon.getPrivateOwner()->isTemporary());
}

void GameAccount::calculateCollectAttrGroups(bool recalculate) {
    collectAttributes.clear();
    const auto add = [&](auto* member) {
        if (recalculate) member->calculateCollectAttrGroups(false);
        for (const auto& [id, value] : member->getCollectAttrs()) addAttribute(collectAttributes, id, value);
    };
    forEachGameAvatar([&](GameAvatar* avatar) {
        if (!avatar->isTemporary()) add(avatar);
    });
    forEachGamePartner(add);
    forEachGameWeapon([&](GameWeapon* weapon) {
        if (!isLent(*weapon)) add(weapon);
    });
    if (!recalculate || isOpenCollectSystem() != UPGRADE_POSSIBLE) return;
    forEachGameAvatar([](GameAvatar* avatar) { avatar->calculateAvatarCollect(); });
    forEachGamePartner([](GamePartner* partner) { partner->calculatePartnerCollect(); });
}

void GameAccount::getCollectAttriList(AttributeMap& out) const {
    out.insert(collectAttributes.begin(), collectAttributes.end());
}

}  // namespace qd
