#include "account/GameAccount.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/events.h"
#include "core/GameMessage.h"
#include "core/Platform.h"
#include "world/GameAvatar.h"
#include "world/GamePartner.h"
#include "world/GameWorld.h"

namespace qd {

Ref<GameAccount> GameAccount::create(Id id, const std::string& from, const std::string& passport,
                                     const AccountTemplate* tmpl) {
    auto account = Ref<GameAccount>::adopt(new GameAccount(id, from, passport, tmpl));
    account->setEventContainer(Platform::getInstance()->createEventContainer());
    return account;
}

GameAccount::GameAccount(Id id, const std::string& from, const std::string& passport, const AccountTemplate* tmpl)
    : GameObject(id), template_(tmpl), from_(from), passport_(passport) {}

GameAccount::~GameAccount() = default;

void GameAccount::onClean() {
    updateBattleHeartbeat(true);
    clearGamePartnerTemporaryList();
    selectedPartners_ = {};
    adventureStage_ = nullptr;
    clearGameAvatars();
    clearGamePartners();
    clearGameItems();
    clearGameWeapons();
    clearGameStageContainer();
}

// Level and money.

void GameAccount::setLevel(int level) {
    if (std::exchange(level_, level) == level) return;
    const auto row = template_->accountLevelInfoTable.find(uint16_t(level));
    if (row != template_->accountLevelInfoTable.end()) avatarLevelLimit_ = row->second.playerLevelLimit;
    emit(*this, ev::AccountLevelUpgrade);
}

int GameAccount::getGameAvatarMaxLevel() const {
    int highest = 0;
    forEachGameAvatar([&](GameAvatar* avatar) { highest = std::max(highest, avatar->getLevel()); });
    return highest;
}

uint64_t GameAccount::getFinance(const std::string& name) const {
    const auto found = finances_.find(name);
    return found == finances_.end() ? 0 : found->second;
}

void GameAccount::setFinance(const std::string& name, uint64_t amount) {
    finances_[name] = amount;
    emit(*this, ev::EventAccountFinanceChanged);
}

void GameAccount::setGold(uint64_t amount) {
    setFinance("gold", amount);
    emit(*this, ev::EventAccountGoldChanged);
}

void GameAccount::setSuperMoney(uint64_t amount) {
    setFinance("superMoney", amount);
    emit(*this, ev::EventAccountMoneyChanged);
}

bool GameAccount::isOpenByFunctionName(const std::string&) const { return true; }

// Fighters.

bool GameAccount::setCurrentGameAvatar(Id id) {
    if (!getGameAvatar(id)) return false;
    currentAvatar_ = id;
    return true;
}

GamePartner* GameAccount::getSelectedPartner(int slot) const {
    return slot >= 1 && slot <= 4 ? getGamePartner(selectedPartners_[slot - 1]) : nullptr;
}

int GameAccount::getSelectedPartnerSize() const {
    return int(std::ranges::count_if(selectedPartners_, [this](Id id) { return getGamePartner(id) != nullptr; }));
}

// The first two slots attack, the others assist.
void GameAccount::setSelectedPartener(GamePartner* partner, int slot) {
    if (slot < 1 || slot > 4) return;
    if (auto* before = getSelectedPartner(slot)) before->formationRole = PARTNER_BATTLESTATE_NONE;
    selectedPartners_[slot - 1] = partner ? partner->getId() : 0;
    if (partner) partner->formationRole = slot <= 2 ? PARTNER_BATTLESTATE_ATTACK : PARTNER_BATTLESTATE_ASSIST;
}

void GameAccount::addGamePartnerTemporary(GamePartner* partner) { temporaryPartners_.push_back(partner); }

void GameAccount::clearGamePartnerTemporaryList() { temporaryPartners_.clear(); }

// The formation's partners keep the places of their slots. A lent partner that is shown takes one
// they leave free; the others line up behind.
void GameAccount::initPartnerLocation() {
    partnerLocations_.clear();
    std::vector<int> free;
    for (int place = 0; place < 4; ++place) {
        if (auto* partner = getSelectedPartner(place + 1))
            partnerLocations_[place] = partner->getId();
        else
            free.push_back(place);
    }
    int behind = 4;
    for (const auto& partner : temporaryPartners_) {
        if (!partner->showActive) {
            partnerLocations_[behind++] = partner->getId();
        } else if (!free.empty()) {
            partnerLocations_[free.front()] = partner->getId();
            free.erase(free.begin());
        }
    }
}

void GameAccount::initPartnerTemporaryBattleState() {
    for (const auto& partner : temporaryPartners_)
        for (const auto& [place, id] : partnerLocations_)
            if (id == partner->getId())
                partner->formationRole =
                    place == 2 || place == 3 ? PARTNER_BATTLESTATE_ASSIST : PARTNER_BATTLESTATE_ATTACK;
}

GamePartner* GameAccount::getPartnerWithLocation(int location) const {
    const auto found = partnerLocations_.find(location);
    return found == partnerLocations_.end() ? nullptr : findObject<GamePartner>(found->second).get();
}

// Stages.

void GameAccount::initStage() {
    for (const auto& [id, stage] : *TemplateManager<StageTemplate>::getInstance())
        if (stage->frontLockStageId == 0) unlockStage(id);
}

GameStage* GameAccount::unlockStage(uint32_t tmplId) {
    if (auto* held = getGameStageByTmplId(tmplId)) return held;
    auto* world = GameWorld::getInstance();
    const auto stage = GameStage::create(world->newId(ObjectKind::Stage), qd::getTemplate<StageTemplate>(tmplId), this);
    if (!stage) return nullptr;
    world->addGameObject(stage);
    addGameStage(stage);
    return stage;
}

// A stage that was won opens the one it locks.
void GameAccount::updateStageStatus() {
    std::vector<uint32_t> opened;
    forEachGameStage([&](GameStage* stage) {
        if (stage->totalTimes) opened.push_back(stage->getTemplate()->lockStageId);
    });
    for (const uint32_t id : opened)
        if (qd::getTemplate<StageTemplate>(id)) unlockStage(id);
}

void GameAccount::updateBattleHeartbeat(bool stop) {
    auto* world = GameWorld::getInstance();
    if (const uint64_t pending = std::exchange(battleHeartbeatMessageId_, 0)) world->cancelMessage(pending);
    if (stop) return;
    battleHeartbeatMessageId_ = world->enqueueMessage(FrequencyBattleHeartbeatMessage::create(getId(), getId()),
                                                      int64_t(world->heartbeatInterval) * 1000);
}

}  // namespace qd
