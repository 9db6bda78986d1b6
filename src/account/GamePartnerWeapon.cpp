#include "account/GamePartnerWeapon.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

constexpr uint16_t damageAttribute = 12;

using Needs = std::map<int, std::vector<PartnerEquipConsumeItem>>;

bool holds(const GameAccount& account, const Needs& list, int grade) {
    const auto needs = list.find(grade);
    if (needs == list.end()) return false;
    for (const auto& need : needs->second)
        if (account.getItemStack(need.itemId) < need.count) return false;
    return true;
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
int GamePartnerWeapon::getRankMax() const {
    return int(getCommonDictValue(ServerConfigTemplate::getInstance()->PartnerWeaponRankLimit, getLevelMax()));
}
int GamePartnerWeapon::getStarMax() const { return int(template_->starAttrList.size()); }

float GamePartnerWeapon::getMinDamage() const {
    const auto damage = attributes_.find(damageAttribute);
    return damage == attributes_.end() ? 0 : damage->second.first;
}
float GamePartnerWeapon::getMaxDamage() const {
    const auto damage = attributes_.find(damageAttribute);
    return damage == attributes_.end() ? 0 : damage->second.second;
}

uint64_t GamePartnerWeapon::getStarConsumeGold() const {
    return getCommonDictValue(ServerConfigTemplate::getInstance()->parWeaponUpstarConsumeGold, int(star_ + 1));
}
int GamePartnerWeapon::getStarConsumeItemCount() const {
    return uint16_t(
        getCommonDictValue(ServerConfigTemplate::getInstance()->parWeaponUpstarConsumeItemCount, int(star_ + 1)));
}

// Checks: the first reason that stands in the way.

int GamePartnerWeapon::canUpLevel() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponLvlup)) return UPGRADE_NOT_OPEN;
    if (getLevel() >= getLevelMax()) return UPGRADE_LEVEL_AT_MAXIMUM;
    const auto gold = uint64_t(getCommonDictValue(template_->levelMoneyDict, int(level_ + 1)));
    if (account->getGold() < gold) return UPGRADE_GOLD_SHORT;
    return holds(*account, template_->levelItemList, int(level_ + 1)) ? UPGRADE_POSSIBLE : UPGRADE_ITEMS_SHORT;
}

int GamePartnerWeapon::canUpRank() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerWeaponRankUp)) return UPGRADE_NOT_OPEN;
    if (getRank() >= getRankMax()) return UPGRADE_RANK_AT_MAXIMUM;
    const auto gold = uint64_t(getCommonDictValue(template_->rankMoneyDict, int(rank_ + 1)));
    if (account->getGold() < gold) return UPGRADE_GOLD_SHORT;
    return holds(*account, template_->rankItemList, int(rank_ + 1)) ? UPGRADE_POSSIBLE : UPGRADE_ITEMS_SHORT;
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
    const AttributeMap before = grow(level_, getCommonDictValue(template_->levelMoneyDict, int(level_ + 1)));
    announceChange();
    emit(*this, ev::AttrChange, calcAttrChange(before, attributes_));
}

void GamePartnerWeapon::upRank() {
    const AttributeMap before = grow(rank_, getCommonDictValue(template_->rankMoneyDict, int(rank_ + 1)));
    announceChange();
    emit(*this, ev::PartnerWeaponRankUp);
    emit(*this, ev::AttrChange, calcAttrChange(before, attributes_));
}

void GamePartnerWeapon::upStar() {
    const AttributeMap before = grow(star_, getStarConsumeGold());
    emit(*this, ev::PartnerWeaponStarUp);
    emit(*this, ev::AttrChange, calcAttrChange(before, attributes_));
}

// A star multiplies what the attributes have above their value at level 1; ranks and features come on top.
void GamePartnerWeapon::updateAttrData() {
    attributes_.clear();
    const std::vector<unsigned> ids(template_->attrList.begin(), template_->attrList.end());
    addAttributes(attributes_, attributesOf(template_->levelAttrDict, level_), ids);
    const AttributeMap& base = attributesOf(template_->levelBaseAttr, 1);
    const auto* ratios =
        qd::getTemplate<CommonDictTemplate>(ServerConfigTemplate::getInstance()->parWeaponStarRatioDictId);
    const float ratio = ratios && !ratios->getValue(star_).isNull() ? ratios->getValue(star_).getFloatValue() : 1;
    for (auto& [id, value] : attributes_) {
        const auto first = base.find(id);
        const auto [low, high] = first == base.end() ? std::pair(0.f, 0.f) : first->second;
        value = {low + (value.first - low) * ratio, high + (value.second - high) * ratio};
    }
    addAttributes(attributes_, attributesOf(template_->rankAttrDict, rank_), ids);
    addFeatures();
}

void GamePartnerWeapon::addFeatures() {
    const auto rank = template_->rankList.find(int(rank_));
    if (rank == template_->rankList.end()) return;
    for (const auto& [id, featureLevel] : rank->second.levelList) {
        const auto feature = template_->featureLogicList.find(id);
        if (feature == template_->featureLogicList.end()) continue;
        const auto first = feature->second.levels.find(1);
        if (first == feature->second.levels.end()) continue;
        for (const auto& [attribute, value] : attributesOf(first->second.param1.getIntValue(), featureLevel))
            addAttribute(attributes_, attribute, value);
    }
}

}  // namespace qd
