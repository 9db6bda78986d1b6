/*
 * Handles one piece of an avatar's outfit: whether its level or step can go up, the gold taken
 * when it does, and the attributes it gives. The isCan checks weigh unlocked functions, limits set
 * by the avatar's level, and prices, and change nothing. The upgrade methods go through pay alone
 * and don't look at unlocks or limits again; a successful upgrade is announced by events.
 */
#include "account/GameClothes.h"

#include "Classes/Template/ClothesTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/terms/power.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/avatar/GameAvatar.h"

namespace qd {

// A piece exists only with its record found, which is why the other methods read tmpl without a
// null check.
Ref<GameClothes> GameClothes::create(Id id, GameAvatar* avatar, uint32_t tmplId) {
    const auto* tmpl = qd::getTemplate<ClothesTemplate>(tmplId);
    if (!avatar || !tmpl) return nullptr;
    auto clothes = Ref<GameClothes>::adopt(new GameClothes(id, avatar, tmpl));
    clothes->setEventContainer(Platform::getInstance()->createEventContainer());
    return clothes;
}

GameClothes::GameClothes(Id id, GameAvatar* avatar, const ClothesTemplate* tmpl)
    : GameObject(id), tmpl(tmpl), avatar(avatar) {}

uint32_t GameClothes::getTmplId() const { return tmpl->tmplId; }
uint8_t GameClothes::getPosition() const { return tmpl->position; }
GameAccount* GameClothes::getAccount() const { return avatar ? avatar->getOwner() : nullptr; }

int GameClothes::getLevelMax() const { return avatar ? gearLevelLimit(FighterKind::hero, avatar->getLevel()) : 0; }

int GameClothes::getStepMax() const { return avatar ? gearRankLimit(FighterKind::hero, avatar->getLevel()) : 0; }

int GameClothes::isCanUpgradeLevel() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::clothesLvlup)) return UPGRADE_NOT_OPEN;
    if (level >= getLevelMax()) return UPGRADE_LEVEL_AT_MAXIMUM;
    return canAfford(*account, gearLevelPrice(*tmpl, level), UPGRADE_GOLD_SHORT, UPGRADE_ITEMS_SHORT);
}

int GameClothes::isCanUpgradeStep() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::clothesUpRank)) return UPGRADE_NOT_OPEN;
    if (step >= getStepMax()) return UPGRADE_RANK_AT_MAXIMUM;
    return canAfford(*account, gearRankPrice(*tmpl, step), UPGRADE_NO_RECORD, UPGRADE_NO_RECORD);
}

bool GameClothes::isCanUpgrade() const {
    // An upgrade whose items still have to be composed counts as possible too.
    const auto isPossible = [](int answer) { return answer == UPGRADE_POSSIBLE || answer == UPGRADE_COMPOSABLE; };
    return isPossible(isCanUpgradeLevel()) || isPossible(isCanUpgradeStep());
}

bool GameClothes::pay(const Price& price) {
    auto* account = getAccount();
    // All checks come before setGold, so a refusal leaves the balance alone: 80 gold against a
    // price of 100 fails, exactly 100 leaves 0.
    if (!account || price.gap == Price::noGold || account->getGold() < uint64_t(price.gold)) return false;
    account->setGold(account->getGold() - price.gold);
    return true;
}

bool GameClothes::upgradeLevel() {
    // Must run before ++level, as the price belongs to the level being left: going from 3 to 4
    // costs what gearLevelPrice gives for 3.
    if (!pay(gearLevelPrice(*tmpl, level))) return false;
    ++level;
    emit(*this, ev::ClothesUpgrade, getId());
    return true;
}

bool GameClothes::upgradeStep() {
    if (!pay(gearRankPrice(*tmpl, step))) return false;
    ++step;
    emit(*this, ev::ClothesUpgrade, getId());
    emit(*this, ev::equipUpRank, {getId(), 0});
    return true;
}

void GameClothes::getClothesAttriList(AttributeMap& sum, int levelOffset, int stepOffset) const {
    // The offsets shift only the lookup: level 3 with levelOffset 1 adds the attributes of level
    // 4, while the piece stays at 3.
    for (const auto& [id, value] : gearAttributes(FighterKind::hero, *tmpl, level + levelOffset, step + stepOffset))
        addAttribute(sum, id, value);
}

}  // namespace qd
