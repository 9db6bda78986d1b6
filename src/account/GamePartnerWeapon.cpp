#include "account/GamePartnerWeapon.h"

#include "Classes/Template/PartnerWeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/terms/power.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

constexpr uint16_t damageAttribute = 12;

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
    : GameObject(id), template_(tmpl), partner_(partner), level_(level), rank_(rank), star_(star) {
    updateAttrData();
}

uint32_t GamePartnerWeapon::getTmplId() const { return template_->tmplId; }
int GamePartnerWeapon::getDamageType() const { return template_->damageType; }
GameAccount* GamePartnerWeapon::getAccount() const { return partner_ ? partner_->getOwner() : nullptr; }

int GamePartnerWeapon::getLevelMax() const { return partner_ ? partner_->getLevel() : 0; }
int GamePartnerWeapon::getRankMax() const { return weaponRankLimit(FighterKind::partner, getLevelMax()); }
int GamePartnerWeapon::getStarMax() const { return int(template_->starAttrList.size()); }

float GamePartnerWeapon::getMinDamage() const {
    const auto damage = attributes_.find(damageAttribute);
    return damage == attributes_.end() ? 0 : damage->second.first;
}
float GamePartnerWeapon::getMaxDamage() const {
    const auto damage = attributes_.find(damageAttribute);
    return damage == attributes_.end() ? 0 : damage->second.second;
}

uint64_t GamePartnerWeapon::getStarConsumeGold() const { return weaponStarPrice(*template_, star_).gold; }
int GamePartnerWeapon::getStarConsumeItemCount() const {
    return weaponStarPrice(*template_, star_).items[template_->upstarConsumeItemId];
}

// Checks: the first reason that stands in the way.

int GamePartnerWeapon::canUpLevel() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponLvlup)) return UPGRADE_NOT_OPEN;
    if (getLevel() >= getLevelMax()) return UPGRADE_LEVEL_AT_MAXIMUM;
    return checkPrice(*account, weaponLevelPrice(*template_, level_));
}

int GamePartnerWeapon::canUpRank() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponRankUp)) return UPGRADE_NOT_OPEN;
    if (getRank() >= getRankMax()) return UPGRADE_RANK_AT_MAXIMUM;
    return checkPrice(*account, weaponRankPrice(*template_, rank_));
}

int GamePartnerWeapon::canUpStar() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponStarUp)) return UPGRADE_NOT_OPEN;
    if (getStar() >= getStarMax()) return UPGRADE_WEAPON_STAR_AT_MAXIMUM;
    if (!account->getItemStackWithCompound(template_->upstarConsumeItemId, getStarConsumeItemCount()))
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
    const AttributeMap before = attributes_;
    updateAttrData();
    return before;
}

void GamePartnerWeapon::announceChange() {
    emit(*this, ev::PartnerWeaponChange, {partner_ ? partner_->getId() : 0, int(getTmplId())});
}

void GamePartnerWeapon::upLevel() {
    const AttributeMap before = grow(level_, weaponLevelPrice(*template_, level_).gold);
    announceChange();
    emit(*this, ev::AttrChange, calcAttrChange(before, attributes_));
}

void GamePartnerWeapon::upRank() {
    const AttributeMap before = grow(rank_, weaponRankPrice(*template_, rank_).gold);
    announceChange();
    emit(*this, ev::PartnerWeaponRankUp);
    emit(*this, ev::AttrChange, calcAttrChange(before, attributes_));
}

void GamePartnerWeapon::upStar() {
    const AttributeMap before = grow(star_, getStarConsumeGold());
    emit(*this, ev::PartnerWeaponStarUp);
    emit(*this, ev::AttrChange, calcAttrChange(before, attributes_));
}

void GamePartnerWeapon::updateAttrData() { attributes_ = weaponAttributes(*template_, level_, rank_, star_); }

}  // namespace qd
