#include "account/GameClothes.h"

#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/avatar/GameAvatar.h"

namespace qd {

Ref<GameClothes> GameClothes::create(Id id, GameAvatar* avatar, uint32_t tmplId) {
    const auto* tmpl = qd::getTemplate<ClothesTemplate>(tmplId);
    if (!avatar || !tmpl) return nullptr;
    auto clothes = Ref<GameClothes>::adopt(new GameClothes(id, avatar, tmpl));
    clothes->setEventContainer(Platform::getInstance()->createEventContainer());
    return clothes;
}

GameClothes::GameClothes(Id id, GameAvatar* avatar, const ClothesTemplate* tmpl)
    : GameObject(id), template_(tmpl), avatar_(avatar) {}

uint32_t GameClothes::getTmplId() const { return template_->tmplId; }
uint8_t GameClothes::getPosition() const { return template_->position; }
GameAccount* GameClothes::getAccount() const { return avatar_ ? avatar_->getOwner() : nullptr; }

int GameClothes::getLevelMax() const {
    const int dict = ServerConfigTemplate::getInstance()->clothesLevelLimitDict;
    return avatar_ ? uint16_t(getCommonDictValue(dict, avatar_->getLevel())) : 0;
}

int GameClothes::getStepMax() const {
    const int dict = ServerConfigTemplate::getInstance()->ClothesRankLimit;
    return avatar_ ? uint16_t(getCommonDictValue(dict, avatar_->getLevel())) : 0;
}

int GameClothes::isCanUpgradeLevel() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::clothesLvlup)) return UPGRADE_NOT_OPEN;
    if (level >= getLevelMax()) return UPGRADE_LEVEL_AT_MAXIMUM;
    return canAfford(*account, tableValue(template_->levelUpGoldDictId, level + 1),
                     needsOf(template_->levelUpItemList, level + 1), UPGRADE_GOLD_SHORT, UPGRADE_ITEMS_SHORT);
}

int GameClothes::isCanUpgradeStep() const {
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::clothesUpRank)) return UPGRADE_NOT_OPEN;
    if (step >= getStepMax()) return UPGRADE_RANK_AT_MAXIMUM;
    return canAfford(*account, tableValue(template_->stepUpGoldDictId, step + 1),
                     needsOf(template_->stepUpItemList, step + 1), UPGRADE_NO_RECORD, UPGRADE_NO_RECORD);
}

bool GameClothes::isCanUpgrade() const {
    const auto isPossible = [](int answer) { return answer == UPGRADE_POSSIBLE || answer == UPGRADE_COMPOSABLE; };
    return isPossible(isCanUpgradeLevel()) || isPossible(isCanUpgradeStep());
}

bool GameClothes::pay(unsigned priceDict, int next) {
    auto* account = getAccount();
    const auto price = tableValue(priceDict, next);
    if (!account || !price || account->getGold() < uint64_t(*price)) return false;
    account->setGold(account->getGold() - *price);
    return true;
}

bool GameClothes::upgradeLevel() {
    if (!pay(template_->levelUpGoldDictId, level + 1)) return false;
    ++level;
    emit(*this, ev::ClothesUpgrade, getId());
    return true;
}

bool GameClothes::upgradeStep() {
    if (!pay(template_->stepUpGoldDictId, step + 1)) return false;
    ++step;
    emit(*this, ev::ClothesUpgrade, getId());
    emit(*this, ev::equipUpRank, {getId(), 0});
    return true;
}

void GameClothes::getClothesAttriList(AttributeMap& sum, int levelOffset, int stepOffset) const {
    const auto* config = ServerConfigTemplate::getInstance();
    if (!qd::getTemplate<CommonDictTemplate>(config->EquipLevelDict)) return;
    const auto levelKey = getCommonDictValue(config->EquipLevelDict, level + levelOffset);
    addAttributes(sum, attributesOf(template_->levelUpAttrGroupDictId, levelKey), template_->levelAttrList);
    if (!qd::getTemplate<CommonDictTemplate>(config->equipRankDict)) return;
    const auto stepKey = getCommonDictValue(config->equipRankDict, step + stepOffset);
    addAttributes(sum, attributesOf(template_->stepUpAttrGroupDictId, stepKey), template_->stepAttrList);
}

}  // namespace qd
