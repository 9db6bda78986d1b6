#include "account/GamePartnerWeapon.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/terms/power.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/combat/AttackData.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

std::pair<float, float> damageAmong(const AttributeMap& attributes) {
    const auto* damage = getAttrTmplIdByTypeName("damage");
    return damage && attributes.contains(damage->tmplId) ? attributes.at(damage->tmplId) : std::pair(0.f, 0.f);
}

int checkPrice(const GameAccount& account, const Price& price) {
    if (account.getGold() < uint64_t(price.gold)) return UPGRADE_GOLD_SHORT;
    for (const auto& [item, count] : price.items)
        if (account.getItemStack(item) < count) return UPGRADE_ITEMS_SHORT;
    return price.gap == Price::none ? UPGRADE_POSSIBLE : UPGRADE_ITEMS_SHORT;
}

}  // namespace

Ref<GamePartnerWeapon> GamePartnerWeapon::create(Id id, uint32_t tmplId, uint32_t rank, uint32_t level, uint32_t star,
                                                 GamePartner* partner) {
    const auto* tmpl = qd::getTemplate<PartnerWeaponTemplate>(tmplId);
    if (!partner || !tmpl) return nullptr;
    auto weapon = Ref<GamePartnerWeapon>::adopt(new GamePartnerWeapon(id, tmpl, rank, level, star, partner));
    weapon->setEventContainer(Platform::getInstance()->createEventContainer());
    return weapon;
}

GamePartnerWeapon::GamePartnerWeapon(Id id, const PartnerWeaponTemplate* tmpl, uint32_t rank, uint32_t level,
                                     uint32_t star, GamePartner* partner)
    : GameObject(id), tmpl(tmpl), partner(partner), level(level), rank(rank), star(star) {
    updateAttrData();
}

uint32_t GamePartnerWeapon::getTmplId() const { return tmpl->tmplId; }
int GamePartnerWeapon::getDamageType() const { return tmpl->damageType; }
GameAccount* GamePartnerWeapon::getAccount() const { return partner ? partner->getOwner() : nullptr; }
void GamePartnerWeapon::onClean() { partner = nullptr; }

int GamePartnerWeapon::getLevelMax() const { return partner ? partner->getLevel() : 0; }
int GamePartnerWeapon::getRankMax() const { return weaponRankLimit(FighterKind::partner, getLevelMax()); }
int GamePartnerWeapon::getStarMax() const { return int(tmpl->starAttrList.size()); }

float GamePartnerWeapon::getMinDamage() const { return damageAmong(attributes).first; }
float GamePartnerWeapon::getMaxDamage() const { return damageAmong(attributes).second; }

uint64_t GamePartnerWeapon::getStarConsumeGold() const { return weaponStarPrice(*tmpl, star).gold; }
int GamePartnerWeapon::getStarConsumeItemCount() const {
    return weaponStarPrice(*tmpl, star).items[tmpl->upstarConsumeItemId];
}

// Checks: the first reason that stands in the way.

int GamePartnerWeapon::canUpLevel() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponLvlup)) return UPGRADE_NOT_OPEN;
    if (getLevel() >= getLevelMax()) return UPGRADE_LEVEL_AT_MAXIMUM;
    return checkPrice(*account, weaponLevelPrice(*tmpl, level));
}

int GamePartnerWeapon::canUpRank() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponRankUp)) return UPGRADE_NOT_OPEN;
    if (getRank() >= getRankMax()) return UPGRADE_RANK_AT_MAXIMUM;
    return checkPrice(*account, weaponRankPrice(*tmpl, rank));
}

int GamePartnerWeapon::canUpStar() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponStarUp)) return UPGRADE_NOT_OPEN;
    if (getStar() >= getStarMax() || weaponStarPrice(*tmpl, star).gap) return UPGRADE_WEAPON_STAR_AT_MAXIMUM;
    if (!account->getItemStackWithCompound(tmpl->upstarConsumeItemId, getStarConsumeItemCount()))
        return UPGRADE_ITEMS_SHORT;
    return account->getGold() < getStarConsumeGold() ? UPGRADE_GOLD_SHORT : UPGRADE_POSSIBLE;
}

bool GamePartnerWeapon::canOperation() const {
    return canUpLevel() == UPGRADE_POSSIBLE || canUpRank() == UPGRADE_POSSIBLE || canUpStar() == UPGRADE_POSSIBLE;
}

// Growing.

AttributeMap GamePartnerWeapon::grow(uint32_t& grade, uint64_t price) {
    if (auto* account = getAccount()) account->setGold(left(account->getGold(), price));
    ++grade;
    const AttributeMap before = attributes;
    updateAttrData();
    return before;
}

void GamePartnerWeapon::announceChange() {
    emit(*this, ev::PartnerWeaponChange, {partner ? partner->getId() : 0, int(getTmplId())});
}

void GamePartnerWeapon::upLevel() {
    const AttributeMap before = grow(level, weaponLevelPrice(*tmpl, level).gold);
    announceChange();
    emit(*this, ev::AttrChange, writtenChanges(before, attributes));
}

void GamePartnerWeapon::upRank() {
    const AttributeMap before = grow(rank, weaponRankPrice(*tmpl, rank).gold);
    announceChange();
    emit(*this, ev::PartnerWeaponRankUp);
    emit(*this, ev::AttrChange, writtenChanges(before, attributes));
}

void GamePartnerWeapon::upStar() {
    const AttributeMap before = grow(star, getStarConsumeGold());
    emit(*this, ev::PartnerWeaponStarUp);
    emit(*this, ev::AttrChange, writtenChanges(before, attributes));
}

void GamePartnerWeapon::updateAttrData() { attributes = weaponAttributes(*tmpl, level, rank, star); }

}  // namespace qd
