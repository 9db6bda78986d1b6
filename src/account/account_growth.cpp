// The account's numbers: currencies, level, VIP level, and the features that open by them.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/terms/prices.h"
#include "base/seek.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/collection_messages.h"
#include "proto/counter_messages.h"
#include "proto/replies.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {

// Currencies.

uint64_t GameAccount::getFinance(uint8_t id) const {
    const auto found = finances.find(id);
    return found == finances.end() ? 0 : found->second;
}

uint64_t GameAccount::getFinance(const std::string& currency) const {
    return getFinance(uint8_t(getMoneyTmplIdByTypeName(currency)));
}

void GameAccount::setFinance(uint8_t id, uint64_t amount) {
    finances[id] = amount;
    emit(*this, ev::EventAccountFinanceChanged);
}

void GameAccount::setFinance(const std::string& currency, uint64_t amount) {
    if (const auto id = uint8_t(getMoneyTmplIdByTypeName(currency))) setFinance(id, amount);
}

void GameAccount::setFinance(const Finances& amounts) {
    for (const auto& [id, amount] : amounts) setFinance(uint8_t(id), amount);
}

void GameAccount::addFinance(const Finances& amounts) {
    for (const auto& [id, amount] : amounts) setFinance(uint8_t(id), getFinance(uint8_t(id)) + amount);
}

uint64_t GameAccount::getGold() const { return getFinance(FinanceName::gold); }
uint64_t GameAccount::getSuperMoney() const { return getFinance(FinanceName::superMoney); }
uint64_t GameAccount::getEnergy() const { return getFinance(FinanceName::energy); }
uint64_t GameAccount::getCode() const { return getFinance(FinanceName::code); }

void GameAccount::setGold(uint64_t amount) {
    setFinance(FinanceName::gold, amount);
    emit(*this, ev::EventAccountGoldChanged);
}

void GameAccount::setSuperMoney(uint64_t amount) {
    setFinance(FinanceName::superMoney, amount);
    emit(*this, ev::EventAccountMoneyChanged);
}

void GameAccount::setEnergy(uint64_t amount) {
    setFinance(FinanceName::energy, amount);
    emit(*this, ev::EventAccountVitChanged);
}

void GameAccount::setCode(uint64_t amount) {
    setFinance(FinanceName::code, amount);
    emit(*this, ev::EventAccountCodeChanged);
}

int CostCount::getCurrentDayCount() const {
    return checkExpireTime(date, ServerConfigTemplate::getInstance()->resetGameTimeHourByDay) ? 0 : int(count);
}

int GameAccount::getFinanceCostCount(const std::string& currency) const {
    const auto found = financeCostCounts.find(uint8_t(getMoneyTmplIdByTypeName(currency)));
    return found == financeCostCounts.end() ? 0 : found->second.getCurrentDayCount();
}

int GameAccount::getFinanceCostCountLimit(const std::string& currency) const {
    const VipTemplate* vip = getVipTemplate();
    return purchasesADay(vip ? *vip : VipTemplate(), currency);
}

// Level.

const AccountLevelInfoTemplate* GameAccount::getLevelRow(int level) const {
    return base::seek(tmpl->accountLevelInfoTable, uint16_t(level));
}

void GameAccount::setLevel(int level) {
    if (std::exchange(this->level, level) == level) return;
    if (level == ServerConfigTemplate::getInstance()->accountLevelLimit) exp = 0;
    if (const auto* row = getLevelRow(level)) {
        avatarLevelLimit = row->playerLevelLimit;
        warehouseCapacity = row->warehouseCapacity;
    }
    bonuses().refreshFundsStatus(level);
    emit(*this, ev::AccountLevelUpgrade);
}

uint64_t GameAccount::getUpgradeExp() const {
    const auto* row = getLevelRow(level);
    return row && level != ServerConfigTemplate::getInstance()->accountLevelLimit ? row->needExp : 0;
}

void GameAccount::addExp(int64_t amount) {
    if (level == ServerConfigTemplate::getInstance()->accountLevelLimit) return;
    exp += amount;
    while (const auto* next = payNextAccountLevel(level, exp)) {
        energyMax = next->energyLimit;
        setEnergy(getEnergy() + next->rewardEnergy);
        setLevel(level + 1);
        updateStageStatus();
        checkFunctionOpen(true);
    }
    emit(*this, ev::AccountExpChanged);
}

void GameAccount::updateVitMax() {
    if (const auto* row = getLevelRow(level))
        energyMax = row->energyLimit;
    else
        ErrorLog("getAccountTmpl level Energy  find no data");
}

int GameAccount::getVigourMax() const {
    if (const auto* row = getLevelRow(level)) return row->vigourLimit;
    ErrorLog("getAccountTmpl level Vigour find no data");
    return 0;
}

// VIP.

void GameAccount::setVipLevel(int level) {
    if (std::exchange(vipLevel, level) != level) emit(*this, ev::AccountVipLevelChanged);
}

int GameAccount::getVipLevelMax() { return std::max(0, int(TemplateManager<VipTemplate>::getInstance()->size()) - 1); }

const VipTemplate* GameAccount::getVipTemplate(int level) const {
    for (int row = level < 0 ? vipLevel : level; row >= 0; --row)
        if (const auto* found = qd::getTemplate<VipTemplate>(row)) return found;
    return nullptr;
}

int GameAccount::getContinuousSweepOpenLevel() {
    for (const auto& [level, row] : *TemplateManager<VipTemplate>::getInstance())
        if (row->continuousSweep) return int(level);
    return 0;
}

// Features.

bool GameAccount::isOpenByFunctionName(const std::string& feature) const {
    return openFunctions.contains(feature) || !getFunctionTmplByTypeName(feature);
}

bool GameAccount::isNewFunction(const std::string& feature) const {
    const auto found = openFunctions.find(feature);
    return found != openFunctions.end() && found->second;
}

void GameAccount::setFunctionStatus(const std::string& feature) {
    if (const auto found = openFunctions.find(feature); found != openFunctions.end()) found->second = false;
}

uint32_t GameAccount::getNewFunctionTmplId() const {
    for (const auto& [feature, isNew] : openFunctions)
        if (const auto* tmpl = isNew ? getFunctionTmplByTypeName(feature) : nullptr) return tmpl->tmplId;
    return 0;
}

void GameAccount::checkFunctionOpen(bool markNew) {
    const Standing standing{level, getGameAvatarMaxLevel(), getMaxLevelGamePartner(), vipLevel};
    for (const auto& [id, feature] : *TemplateManager<FunctionOpenTemplate>::getInstance()) {
        if (openFunctions.contains(feature->typeName) || !isReached(*feature, standing)) continue;
        if (feature->stageId > 0 && !isStageFinished(feature->stageId)) continue;
        openFunctions[feature->typeName] = markNew;
        if (feature->typeName == FunctionName::guild) guild().addGuildShop();
        if (feature->typeName == FunctionName::collectSystem) emit(*this, ev::initialPower);
    }
}

static void handle_vipPoints(GameAccount& account, MessageVipPoints& reply) {
    account.setVipLevel(reply.vipLevel);
    account.vipPoints = reply.vipPoints;
    account.checkFunctionOpen(true);
}

static void handleInitialCollect(GameAccount& account, MessageInitialCollect& reply) {
    account.setCollectPower(reply.collectPower);
    account.calculateCollectAttrGroups(true);
}

void addGrowthReplies(Replies& replies) {
    replies.on(handle_vipPoints);
    replies.on(handleInitialCollect);
}

}  // namespace qd
