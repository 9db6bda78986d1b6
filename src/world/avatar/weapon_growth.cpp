// A weapon's values by level, rank and star, and what raising them takes.
#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/upgrade.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameEffect.h"
#include "world/strategies.h"

namespace qd {

namespace {

// A missing group is logged and returned as null; the caller decides what to go on without.
const AttrGroupDictTemplate* attributeGroup(const WeaponTemplate& weapon, const char* key, int groupId) {
    const auto* group = getTemplate<AttrGroupDictTemplate>(groupId);
    if (!group) ErrorLog("weapon tmpl error: weapon tmpl_id:%d, %s:%d", weapon.tmplId, key, groupId);
    return group;
}

// A star multiplies what its attributes have above their value at level 1.
void applyStar(AttributeMap& values, const WeaponTemplate& weapon, int star) {
    const auto starred = weapon.starAttrList.find(star);
    const auto* factors = getTemplate<CommonDictTemplate>(ServerConfigTemplate::getInstance()->avWeaponStarRatioDictId);
    // A star without a list of attributes or without a factor leaves the values as they are.
    if (starred == weapon.starAttrList.end() || !factors || factors->getValue(star).isNull()) return;
    const float factor = factors->getValue(star).getFloatValue();
    const auto* baseGroup = getTemplate<AttrGroupDictTemplate>(weapon.levelBaseAttr);
    static const AttributeMap nothing;
    // Without a base group, or for an attribute it lacks, the base is 0 and the factor multiplies
    // the whole value.
    const AttributeMap& base = baseGroup ? baseGroup->getAttrList(1) : nothing;
    for (const int id : starred->second) {
        const auto value = values.find(id);
        if (value == values.end()) continue;
        const auto first = base.find(id);
        const auto [low, high] = first == base.end() ? std::pair(0.f, 0.f) : first->second;
        // With 100 at level 1, 160 now and a factor of 1.5, the value becomes (160 - 100) * 1.5 +
        // 100 = 190. Both ends of a range are treated alike.
        value->second = {(value->second.first - low) * factor + low, (value->second.second - high) * factor + high};
    }
}

// Items that can still be composed count as enough, so the checks go on to the money and
// canOperation says yes.
bool isEnough(const WeaponError& error) {
    return error.code == WeaponError::possible || error.code == WeaponError::itemsComposable;
}

// Expects a fresh error and leaves its code alone when the stock covers everything. Otherwise it
// lists each item that stock alone doesn't cover, including those that could be composed.
void checkItems(const GameAccount& account, const Price& price, WeaponError& error) {
    for (const auto& [id, count] : price.items) {
        if (account.getItemStack(id) >= count) continue;
        const bool isComposable = account.getItemStackWithCompound(id, count);
        // One item that can't be had outweighs all that can be made.
        if (error.code != WeaponError::itemsShort)
            error.code = isComposable ? WeaponError::itemsComposable : WeaponError::itemsShort;
        // This is the whole amount needed, not what is missing: with 4 of 10 in stock, 10 is
        // listed.
        error.items.push_back({id, static_cast<uint32_t>(count)});
    }
}

}  // namespace

// Adds to what is there; an id that is new to the target starts from {0, 0}.
void GameWeapon::mergeAttr(const AttributeMap& from, AttributeMap& into) {
    for (const auto& [id, value] : from) {
        auto& sum = into[id];
        sum.first += value.first;
        sum.second += value.second;
    }
}

// Works from its arguments and the templates alone, so it can also answer for a level, rank or
// star not yet reached. The output should come in empty, because the star multiplies whatever
// already stands in it. Without a level group nothing is written.
void GameWeapon::getWeaponNextAttr(AttributeMap& out, const WeaponTemplate* weapon, int rank, int level, int star) {
    const auto* byLevel = attributeGroup(*weapon, "levelAttrDictId", weapon->levelAttrDictId);
    if (!byLevel) return;
    mergeAttr(byLevel->getAttrList(level), out);
    // The star comes before the rank, so what the rank adds is not multiplied: 190 after the star
    // and 20 from the rank make 210.
    applyStar(out, *weapon, star);
    if (const auto* byRank = attributeGroup(*weapon, "rankAttrDictId", weapon->rankAttrDict))
        mergeAttr(byRank->getAttrList(rank), out);
}

void GameWeapon::initBaseValues() {
    data->bulletRecover->setValue(tmpl->bulletRecover);
    data->bulletSpeed->setBaseValue(tmpl->bulletSpeed);
    data->bulletRange->setBaseValue(tmpl->bulletRange);
    AttributeMap values;
    getWeaponNextAttr(values, tmpl, rank, level, star);
    // If either group is missing, no attribute cell is written from the values, though the map
    // below still takes whatever was gathered.
    const bool isComplete = qd::getTemplate<AttrGroupDictTemplate>(tmpl->levelAttrDictId) &&
                            qd::getTemplate<AttrGroupDictTemplate>(tmpl->rankAttrDict);
    if (isComplete) {
        calAttr(values);
        data->treatmentEffectPercent->setBaseValue(1);
        data->beTreatmentEffectPercent->setBaseValue(1);
    }
    // A new map is made instead of changing the old one, because grow holds on to the old one to
    // compare the two.
    attributes = std::make_shared<AttributeMap>(std::move(values));
}

// Writes the values into the weapon's own cells. An id without a template or a matching cell is
// skipped here but stays in the attributes map.
void GameWeapon::calAttr(const AttributeMap& values) {
    for (const auto& [id, value] : values) {
        const auto* attribute = qd::getTemplate<AttributeTemplate>(id);
        auto* cell = attribute ? get(attribute->typeName.c_str()) : nullptr;
        if (!cell) continue;
        if (auto* count = attributeAs<IntAttrValue>(cell)) {
            // Whole numbers use the first value and drop its fraction, so 12.9 becomes 12. A range
            // below takes both values, and other cells take the first as their base part.
            count->setValue(static_cast<int>(value.first));
        } else if (auto* range = attributeAs<RandomRangeAttrValue>(cell)) {
            range->setBaseValue({value.first, value.second});
        } else {
            setAttributePart(cell, AttributePart::Base, value.first);
        }
    }
}

// Ids already in the output keep their value, since insert doesn't overwrite; mergeAttr is the one
// that sums.
void GameWeapon::getWeaponAttriList(AttributeMap& out) const { out.insert(attributes->begin(), attributes->end()); }

void GameWeapon::resetEffectAttributes() {
    data.resetValues();
    initBaseValues();
    // Has to follow initBaseValues, which sets the bullet range read here.
    attackRange = {data->bulletRange->value(), static_cast<float>(tmpl->sizeY)};
}

// Recalculates values without touching the features; changed is the path that also replaces those.
void GameWeapon::calcEffectAttributes() {
    resetEffectAttributes();
    updateEffects();
}

// The order matters: the old features' effects go first, the values are rebuilt from the base, the
// features of the present rank are cast and the effects are applied. The event comes last, so
// listeners read finished values.
void GameWeapon::changed(Ev<GameWeapon> event) {
    cleanFeatureEffect();
    resetEffectAttributes();
    loadFeatures();
    updateEffects();
    emit(*this, event, *this);
}

void GameWeapon::doRankChange() { changed(ev::WeaponRankChanged); }
void GameWeapon::doLevelChange() { changed(ev::WeaponLevelChanged); }
void GameWeapon::doStarChange() { changed(ev::WeaponStarChanged); }

void GameWeapon::setRank(int value) {
    value = std::min(value, maxRank);
    // A value that is unchanged after capping does no work and sends no event.
    if (value == rank) return;
    rank = value;
    doRankChange();
}

// No higher than the rank allows; but a gun may be made for a higher level than its first rank's, and comes at that.
void GameWeapon::setLevel(int value) {
    // With an initLevel of 20 and a rank that allows 10, a request for 25 gives 20; once the rank
    // allows 30, it gives 25.
    value = std::min(value, std::max<int>(tmpl->initLevel, getRankMaxLevel(rank)));
    if (value == level) return;
    level = value;
    doRankChange();
}

// A rank above the highest is answered with the highest rank's limit, so callers may ask about the
// next rank without checking.
int GameWeapon::getRankMaxLevel(int asked) const {
    return static_cast<int>(getCommonDictValue(tmpl->rankLevelMaxDictId, std::min(asked, maxRank)));
}

int GameWeapon::getMaxLevel() const { return tmpl->levelMax; }
// The number of stars is the number of entries in the template's star list.
int GameWeapon::getStarMax() const { return static_cast<int>(tmpl->starAttrList.size()); }

// The rank says which effects are active and at what level, the template describes them, and the
// effect's type picks the logic that casts them. A rank without info, an effect the template lacks
// and a type without logic are passed over.
void GameWeapon::loadFeatures() {
    const auto* info = getRankInfo(rank);
    if (!info) return;
    for (const auto& [id, effect] : info->effects) {
        const auto feature = tmpl->effects.find(effect.effectId);
        if (feature == tmpl->effects.end()) continue;
        if (const auto* logic = findStrategy<WeaponFeatureLogic>(feature->second.effectType, "weapon", tmpl->tmplId))
            logic->castTo(&feature->second, effect.level, this);
    }
}

void GameWeapon::cleanFeatureEffect() {
    // The list is emptied before the first removal, so a second call finds nothing left to remove.
    for (const Id id : std::exchange(featureEffectIds, {})) GameWorld::getInstance()->removeAttrEffect(id);
}

// Checks: the first reason that stands in the way.

int GameWeapon::getMaxAvartarLevel() const {
    // A private weapon is bound by its owner's level, others by the highest avatar level on the
    // account. Without either the answer is 0.
    if (privateOwner) return privateOwner->getLevel();
    return account ? account->getGameAvatarMaxLevel() : 0;
}

// The error is reset first, so one object can be reused. Function, avatar level and maximum are
// checked before the items, and the items before the money.
void GameWeapon::checkLevelUp(WeaponError& error) const {
    error = {};
    if (!account || !account->isOpenByFunctionName(FunctionName::weaponLvlup))
        error.code = WeaponError::notOpen;
    else if (level >= getMaxAvartarLevel())
        error.code = WeaponError::levelReachedAvatar;
    else if (level >= tmpl->levelMax || weaponLevelPrice(*tmpl, level).gap)
        error.code = WeaponError::levelAtMaximum;
    // Going on only with a zero code relies on possible being zero.
    if (error.code) return;
    checkItems(*account, weaponLevelPrice(*tmpl, level), error);
    if (!isEnough(error)) return;
    // The sum is filled in even when it can be paid, and is in super money from stoneLevel on.
    // With a stoneLevel of 50, level 49 pays gold and level 50 super money; upLevel must draw the
    // same line.
    error.gold = getLevelConsume();
    if (level < tmpl->stoneLevel) {
        if (account->getGold() < error.gold) error.code = WeaponError::goldShort;
    } else if (account->getSuperMoney() < error.gold) {
        error.code = WeaponError::superMoneyShort;
    }
}

void GameWeapon::checkRankUp(WeaponError& error) const {
    error = {};
    if (!account || !account->isOpenByFunctionName(FunctionName::weaponRankUp)) {
        error.code = WeaponError::notOpen;
        return;
    }
    if (rank >= weaponRankLimit(FighterKind::hero, getMaxAvartarLevel())) {
        // The limit depends on the avatar's level. With a maxRank of 5 and a limit of 3, a weapon
        // of rank 3 is held by the avatar, while one of rank 5 is at its maximum.
        error.code = rank >= maxRank ? WeaponError::rankAtMaximum : WeaponError::rankHeldByAvatar;
        return;
    }
    const auto next = tmpl->rankInfoMap.find(rank + 1);
    if (next == tmpl->rankInfoMap.end()) {
        error.code = WeaponError::noNextRank;
        return;
    }
    checkItems(*account, weaponRankPrice(*tmpl, rank), error);
    // Composable items don't stop the check here, but a lack of gold below replaces their code.
    if (!isEnough(error)) return;
    for (const auto& money : next->second.moneyCost) {
        if (account->getGold() >= static_cast<uint64_t>(money.count)) continue;
        error.code = WeaponError::goldShort;
        error.gold = money.count;
        error.items.push_back({static_cast<uint32_t>(money.id), static_cast<uint32_t>(money.count)});
    }
}

void GameWeapon::checkStarUp(WeaponError& error) const {
    error = {};
    if (!account || !account->isOpenByFunctionName(FunctionName::avatarWeaponStarUp)) {
        error.code = WeaponError::notOpen;
    } else if (star >= getStarMax() || weaponStarPrice(*tmpl, star).gap) {
        error.code = WeaponError::starAtMaximum;
    } else if (!account->getItemStackWithCompound(tmpl->upstarConsumeItemId, getStarConsumeItemCount())) {
        error.code = WeaponError::itemsShort;
    } else if (account->getGold() < getStarConsumeGold()) {
        error.code = WeaponError::goldShort;
        error.gold = getStarConsumeGold();
    }
}

// True as soon as one kind of upgrade is possible; each check gets its own error.
bool GameWeapon::canOperation() const {
    for (const auto check : {&GameWeapon::checkLevelUp, &GameWeapon::checkRankUp, &GameWeapon::checkStarUp}) {
        WeaponError error;
        (this->*check)(error);
        if (isEnough(error)) return true;
    }
    return false;
}

// Answers with a WeaponError code. A weapon the account already has is not composable, nor is a
// private or temporary one, or one whose price has a gap.
int GameWeapon::isCanCompose(uint32_t weaponTmplId) {
    const auto* account = getCurrentGameAccount();
    if (!account || account->getGameWeaponByTmplId(weaponTmplId)) return WeaponError::notComposable;
    const auto* weapon = qd::getTemplate<WeaponTemplate>(weaponTmplId);
    if (!weapon) return WeaponError::noTemplate;
    if (weapon->isPrivate || weapon->isTemporary) return WeaponError::notComposable;
    Price price = weaponPrice(*weapon);
    if (price.gap) return WeaponError::notComposable;
    if (account->getGold() < static_cast<uint64_t>(price.gold)) return WeaponError::goldShort;
    // Looking up an item the price doesn't name inserts it with 0, so no items are then needed;
    // this is why the price isn't const. Only real stock is compared, without composing.
    const int items = price.items[weapon->upstarConsumeItemId];
    return account->getItemStack(weapon->upstarConsumeItemId) < items ? WeaponError::itemsShort : WeaponError::possible;
}

// Adds both currencies into one number; the caller decides by stoneLevel which one it means.
uint64_t GameWeapon::getLevelConsume() const {
    const Price price = weaponLevelPrice(*tmpl, level);
    return price.gold + price.gems;
}

uint64_t GameWeapon::getStarConsumeGold() const { return weaponStarPrice(*tmpl, star).gold; }

int GameWeapon::getStarConsumeItemCount() const {
    return weaponStarPrice(*tmpl, star).items[tmpl->upstarConsumeItemId];
}

void GameWeapon::calculateCollectAttrGroups(bool apply) {
    collection.calculateCollectAttrGroups(
        {{tmpl->starCollectDict, star}, {tmpl->rankCollectDict, rank}, {tmpl->levelCollectDict, level}});
    // The account is recalculated after the weapon's own collection is up to date, and only on
    // request.
    if (apply && account) account->calculateCollectAttrGroups(true);
}

// The server has agreed.

void GameWeapon::grow(int& measure, Ev<GameWeapon> event) {
    // Keeps the old map alive, as changed puts a new one in its place.
    const auto before = attributes;
    ++measure;
    changed(event);
    emit(*this, ev::AttrChange, writtenChanges(*before, *attributes));
}

void GameWeapon::upRank() {
    // Paid before growing, because the price is read from the present rank. Without an account the
    // weapon grows for nothing.
    if (account) account->setGold(left(account->getGold(), weaponRankPrice(*tmpl, rank).gold));
    grow(rank, ev::WeaponRankChanged);
}

void GameWeapon::upLevel() {
    // The currency and the price both depend on the level being left, so this too comes before
    // grow.
    if (account && level < tmpl->stoneLevel) {
        account->setGold(left(account->getGold(), getLevelConsume()));
    } else if (account) {
        account->setSuperMoney(left(account->getSuperMoney(), getLevelConsume()));
    }
    grow(level, ev::WeaponLevelChanged);
}

void GameWeapon::upStar() {
    if (account) account->setGold(left(account->getGold(), getStarConsumeGold()));
    grow(star, ev::WeaponStarChanged);
}

}  // namespace qd
