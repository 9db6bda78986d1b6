// How a partner gains levels and stars, and what the screens ask about it.

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/events.h"
#include "account/names.h"
#include "world/fighter/growth.h"
#include "world/partner/GamePartner.h"

namespace qd {

int GamePartner::getMaxLevel() const { return account ? account->getGameAvatarMaxLevel() : level; }
uint64_t GamePartner::getUpExp() const { return getCommonDictValue(partnerTemplate->levelDictId, level); }

// Falls back to the current level when there is no account or partnerLevelLimit answers 0;
// canAddExp then depends only on the room left in the current level's bar.
int GamePartner::getLevelLimit() const {
    const int limit = account ? partnerLevelLimit(account->getLevel()) : 0;
    return limit ? limit : level;
}

// At the limit, experience may still fill the bar: at level 30 of 30 with 500 needed, 499 is
// accepted and 500 refused.
bool GamePartner::canAddExp() const { return level < getLevelLimit() || exp < getUpExp(); }

bool GamePartner::addExp(uint64_t amount) {
    if (!canAddExp()) {
        exp = getUpExp();
        return false;
    }
    exp += amount;
    // Kept because gainLevels changes level in place; a gain of several levels at once still sends
    // one PartnerUpgradeLevel.
    const int before = level;
    gainLevels(level, exp, getLevelLimit(), partnerTemplate->levelDictId);
    // Goes out before the attributes are recomputed, so a listener can meet the new level with the
    // old attributes; PartnerUpgradeLevel follows once that work is done.
    emit(*this, ev::PartnerAddExp);
    if (level == before) return true;
    calcEffectAttributes();
    checkEquipUnlock();
    if (account) account->checkFunctionOpen(true);
    emit(*this, ev::PartnerUpgradeLevel, *this);
    return true;
}

int GamePartner::getMaxStar() const {
    const int limit = starLimit(*partnerTemplate);
    return limit ? limit : star;
}

int GamePartner::getUPStarItem() const { return starPrice(*partnerTemplate, star).items[partnerTemplate->starItemId]; }

uint64_t GamePartner::getUpStarCostGold() const { return starPrice(*partnerTemplate, star).gold; }

// Answers the first obstacle in this order: closed function, top star, items, gold. The null check
// has to stay first because the later lines use account.
int GamePartner::canUpStar() const {
    if (!account || !account->isOpenByFunctionName(FunctionName::partnerUpStar)) return UPGRADE_NOT_OPEN;
    if (star >= getMaxStar() || starPrice(*partnerTemplate, star).gap) return UPGRADE_STAR_AT_MAXIMUM;
    if (account->getItemStack(partnerTemplate->starItemId) < getUPStarItem()) return UPGRADE_ITEMS_SHORT;
    return account->getGold() < getUpStarCostGold() ? UPGRADE_GOLD_SHORT : UPGRADE_POSSIBLE;
}

void GamePartner::upgradeStar() {
    if (!isUpStarCanOperation()) return;
    // The price is looked up by the current star, so the gold must go before setStar; afterwards
    // this would charge for the next step.
    account->setGold(account->getGold() - getUpStarCostGold());
    setStar(star + 1);
}

void GamePartner::setStar(int value) {
    star = value;
    calcEffectAttributes();
    emit(*this, ev::PartnerUpgradeStar, {getId(), 1});
}

void GamePartner::setPower(int value) {
    if (raisePower(power, value)) emit(*this, ev::PowerChange, *this);
}

void GamePartner::setCollectPower(int value) {
    // Sends the same event as setPower, so the event alone does not tell which of the two values
    // changed.
    if (raisePower(collectPower, value)) emit(*this, ev::PowerChange, *this);
}

bool GamePartner::isSpellCanOperation() const {
    return !getGameSpellList([](GameSpell* spell) { return spell->canOperation(); }).empty();
}

bool GamePartner::canOperation() const {
    return (weapon && weapon->canOperation()) || isClotseCanOperation() || isSpellCanOperation() ||
           isGeneCanOperation() || isUpStarCanOperation();
}

}  // namespace qd
