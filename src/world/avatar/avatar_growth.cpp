// What the avatar is worth: its attributes from level, star, weapon and effects, and how it grows.
#include <algorithm>
#include <cmath>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/chips/AccountChips.h"
#include "account/events.h"
#include "account/names.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/fighter/growth.h"

namespace qd {

void GameAvatar::initBaseValues() {
    data->speed->setBaseValue(tmpl->speed);
    data->hatredScale->setBaseValue(tmpl->hatredFactor);
    setGrownValues(*data, tmpl->upstarTmplId, star, level);
}

void GameAvatar::addAttrData(const AttributeMap& values) { addAttributes(*this, values); }

void GameAvatar::resetEffectAttributes() {
    data.resetValues();
    initBaseValues();
    if (gene) addAttrData(gene->getAttributes());
}

void GameAvatar::calcEffectAttributes() {
    const float before = getMaxHp();
    resetEffectAttributes();
    if (const auto effect = findObject<GameEffect>(weaponEffectId); effect && currentWeapon)
        effect->attributes = currentWeapon->getAttributes();  // it may have grown
    updateEffects();

    data->mainAttrDamageAddPercent->setBaseValue(mainAttributeOf(*this, tmpl->mainAttribute) * 0.01f);
    data->armor->addBaseValue(data->str->value() + data->agi->value());
    data->resist->addBaseValue(data->inte->value() * 0.1f);
    data->hpMax->reset();
    data->hpMax->setBaseValue(grownHpMax(*data));
    spreadOverElements(*data, AttributePart::BaseAdd);
    hp = healthUnder(getMaxHp(), before, hp);
    if (std::abs(getMaxHp() - before) > trifle) emit(*this, ev::AvatarHpChanged, {getId(), 0, false});
}

float GameAvatar::getAttackSpeedPercent() const { return std::clamp(1 + data->attackSpeed->value(), 0.1f, 10.f); }
float GameAvatar::getReloadTimePercent() const { return data->reloadTimePercent->value(); }

float GameAvatar::getAttackValue() const {
    DebugLog("%s", data->damage->dumpString().c_str());
    return attackValueOf(*this, tmpl->mainAttribute);
}

float GameAvatar::getAttackValueByNewEquip(const GameEquip* chip) const {
    return attackValueOf(*this, tmpl->mainAttribute, chip);
}

float GameAvatar::getDefenseValue() const { return defenseValueOf(*this); }
float GameAvatar::getDefenseValueByNewEquip(const GameEquip* chip) const {
    return chip ? defenseValueOf(*this, chip) : 0;
}

uint32_t GameAvatar::getFightingCapacity(const GameEquip* chip) const {
    const auto* weapon = getPrivateWeapon();
    return fightingCapacityOf(*this, tmpl->mainAttribute, weapon ? weapon->getTemplate()->damageType : 0,
                              weapon ? weapon->getBallNumber() : 1, chip);
}

void GameAvatar::initFightData() {
    for (const int buff : ServerConfigTemplate::getInstance()->avatarBuffList) addBuff(buff);
    initChipEffect();
    initChipGroupEffect();
    initPassiveSpells();
    startHpRecoveryAuto();
}

void GameAvatar::initChipEffect() {
    clearChipEffect();
    AttributeMap chips;
    if (owner) owner->chips().getChipAttrVec(chips);
    if (chips.empty()) return;
    chipEffectId = GameWorld::getInstance()->addAttrEffect(this, ServerConfigTemplate::getInstance()->chipEffectId,
                                                           this, std::make_shared<AttributeMap>(std::move(chips)));
}

// Chips count for one battle, even where the data makes their effect a lasting one.
void GameAvatar::clearChipEffect() {
    if (chipEffectId) GameWorld::getInstance()->removeAttrEffect(std::exchange(chipEffectId, 0));
}

void GameAvatar::initChipGroupEffect() {
    constexpr int forAvatars = 1;
    if (!owner) return;
    for (const GroupEffect& effect : owner->chips().getChipGroupEffect(forAvatars, getTmplId()))
        addBuff(effect.effectInfoTmplId);
}

// Growth. An avatar never outgrows its account.

uint64_t GameAvatar::getUpgradeExp() const { return getCommonDictValue(tmpl->levelExpDictId, level); }
uint64_t GameAvatar::getPreviousUpgradeExp() const { return getCommonDictValue(tmpl->levelExpDictId, level - 1); }
int GameAvatar::getLevelLimit() const { return owner ? owner->getLevel() : level; }

bool GameAvatar::canAddExp() const { return exp < getUpgradeExp() || level < heroLevelLimit(*tmpl, getLevelLimit()); }

bool GameAvatar::addExp(uint64_t amount) {
    if (!canAddExp()) {
        exp = getUpgradeExp();
        return false;
    }
    exp += amount;
    const int before = level;
    gainLevels(level, exp, heroLevelLimit(*tmpl, getLevelLimit()), tmpl->levelExpDictId);
    emit(*this, ev::ExpAdd);
    if (level == before) return true;
    calcEffectAttributes();
    checkClothesUnlock();
    if (owner) owner->checkFunctionOpen(true);
    emit(*this, ev::GameAvatarUpgradeLevel, *this);
    return true;
}

int GameAvatar::getMaxStar() const { return heroStarLimit; }
int GameAvatar::getUPStarItem() const { return starPrice(*tmpl, star).items[tmpl->starItemId]; }

uint64_t GameAvatar::getUpStarCostGold() const { return starPrice(*tmpl, star).gold; }

int GameAvatar::canUpStar() const {
    if (!owner || !owner->isOpenByFunctionName(FunctionName::avatarUpStar)) return UPGRADE_NOT_OPEN;
    if (star >= getMaxStar() || starPrice(*tmpl, star).gap) return UPGRADE_NEVER;
    if (owner->getItemStack(tmpl->starItemId) < getUPStarItem()) return UPGRADE_ITEMS_SHORT;
    return owner->getGold() < getUpStarCostGold() ? UPGRADE_GOLD_SHORT : UPGRADE_POSSIBLE;
}

void GameAvatar::upStar() {
    calcEffectAttributes();
    emit(*this, ev::AvatarUpStar, *this);
}

void GameAvatar::setPower(int value) {
    if (raisePower(power, value)) emit(*this, ev::PowerChange, *this);
}

void GameAvatar::setCollectPower(int value) {
    if (raisePower(collectPower, value)) emit(*this, ev::PowerChange, *this);
}

bool GameAvatar::isSpellCanOperation() const {
    return !getGameSpellList([](GameSpell* spell) { return spell->canOperation(); }).empty();
}

bool GameAvatar::canOperation() const {
    const auto* own = getPrivateWeapon();
    const auto* general = getGeneralWeapon();
    return (own && own->canOperation()) || (general && general->canOperation()) || isClotseCanOperation() ||
           isSpellCanOperation() || isGeneCanOperation() || canUpQuality() == UPGRADE_POSSIBLE ||
           canUpStar() == UPGRADE_POSSIBLE;
}

}  // namespace qd
