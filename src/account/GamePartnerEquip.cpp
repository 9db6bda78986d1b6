#include "account/GamePartnerEquip.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/terms/power.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/partner/GamePartner.h"

namespace qd {

Ref<GamePartnerEquip> GamePartnerEquip::create(Id id, uint32_t tmplId, uint32_t rank, uint32_t level,
                                               GamePartner* partner) {
    const auto* tmpl = qd::getTemplate<ClothesTemplate>(tmplId);
    if (!partner || !tmpl) return nullptr;
    auto equip = Ref<GamePartnerEquip>::adopt(new GamePartnerEquip(id, tmpl, rank, level, partner));
    equip->setEventContainer(Platform::getInstance()->createEventContainer());
    return equip;
}

GamePartnerEquip::GamePartnerEquip(Id id, const ClothesTemplate* tmpl, uint32_t rank, uint32_t level,
                                   GamePartner* partner)
    : GameObject(id), tmpl(tmpl), partner(partner), level(level), rank(rank) {
    updateAttrData();
}

uint32_t GamePartnerEquip::getTmplId() const { return tmpl->tmplId; }
uint8_t GamePartnerEquip::getPosition() const { return tmpl->position; }
GameAccount* GamePartnerEquip::getAccount() const { return partner ? partner->getOwner() : nullptr; }

int GamePartnerEquip::getLevelMax() const {
    return partner ? gearLevelLimit(FighterKind::partner, partner->getLevel()) : 0;
}

int GamePartnerEquip::canUpLevel() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerEquipLvlup)) return UPGRADE_NOT_OPEN;
    if (getLevel() >= getLevelMax()) return UPGRADE_LEVEL_AT_MAXIMUM;
    return canAfford(*account, gearLevelPrice(*tmpl, level), UPGRADE_GOLD_SHORT, UPGRADE_ITEMS_SHORT);
}

int GamePartnerEquip::canUpRank() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerEquipUpRank)) return UPGRADE_NOT_OPEN;
    if (getRank() >= gearRankLimit(FighterKind::partner, partner->getLevel())) return UPGRADE_RANK_AT_MAXIMUM;
    return canAfford(*account, gearRankPrice(*tmpl, rank), UPGRADE_NO_RECORD, UPGRADE_NO_RECORD);
}

bool GamePartnerEquip::canOperation() const {
    const auto isPossible = [](int answer) { return answer == UPGRADE_POSSIBLE || answer == UPGRADE_COMPOSABLE; };
    return isPossible(canUpLevel()) || isPossible(canUpRank());
}

void GamePartnerEquip::grow(uint32_t& grade, uint64_t price, bool isRank) {
    if (auto* account = getAccount()) account->setGold(left(account->getGold(), price));
    ++grade;
    const AttributeMap before = attributes;
    updateAttrData();
    const IdInt changed{partner ? partner->getId() : 0, int(getTmplId())};
    emit(*this, ev::PartnerEquipChange, IdInt(changed));
    if (isRank) emit(*this, ev::equipUpRank, IdInt(changed));
    emit(*this, ev::AttrChange, writtenChanges(before, attributes));
}

void GamePartnerEquip::upLevel() { grow(level, gearLevelPrice(*tmpl, level).gold, false); }
void GamePartnerEquip::upRank() { grow(rank, gearRankPrice(*tmpl, rank).gold, true); }

// Every attribute of the lists is there, with 0 when its bundle lacks it.
void GamePartnerEquip::updateAttrData() {
    attributes = gearAttributes(FighterKind::partner, *tmpl, level, rank);
    for (const unsigned id : tmpl->levelAttrList) attributes[uint16_t(id)];
    for (const unsigned id : tmpl->stepAttrList) attributes[uint16_t(id)];
}

}  // namespace qd
