#include "account/GameStage.h"

#include "Classes/Template/ServerConfigTemplate.h"
#include "core/Platform.h"
#include "core/clock.h"

namespace qd {

Ref<GameStage> GameStage::create(Id id, const StageTemplate* tmpl, GameAccount* account) {
    if (!tmpl) return nullptr;
    auto stage = Ref<GameStage>::adopt(new GameStage(id, tmpl, account));
    stage->setEventContainer(Platform::getInstance()->createEventContainer());
    return stage;
}

GameStage::GameStage(Id id, const StageTemplate* tmpl, GameAccount* account)
    : GameObject(id), template_(tmpl), account_(account), canBattleCount_(tmpl->count) {}

uint32_t GameStage::getTmplId() const { return template_->tmplId; }

int GameStage::getCurCanBattleCount() {
    if (canBattleCount_ != -1 &&
        checkExpireTime(battleCountTime_, ServerConfigTemplate::getInstance()->resetGameTimeHourByDay)) {
        canBattleCount_ = template_->count;
        battleCountTime_ = GetCurrentServerTime() / 1000;
    }
    return canBattleCount_;
}

void GameStage::setCurCanBattleCount(int count) {
    if (canBattleCount_ == -1) return;
    canBattleCount_ = count;
    battleCountTime_ = GetCurrentServerTime() / 1000;
}

void GameStage::addBoxDropItems(const ItemCounts& items) {
    if (!items.empty()) boxDrops_.push_back(items);
}

void GameStage::cleanupDropItems() {
    drops_.clear();
    boxDrops_.clear();
}

bool GameStageContainer::addGameStage(GameStage* stage) {
    if (!all_.add(stage)) return false;
    byTemplate_[stage->getTmplId()] = stage->getId();
    return true;
}

GameStage* GameStageContainer::getGameStageByTmplId(uint32_t tmplId) const {
    const auto found = byTemplate_.find(tmplId);
    return found == byTemplate_.end() ? nullptr : all_.get(found->second);
}

void GameStageContainer::clearGameStageContainer() {
    byTemplate_.clear();
    all_.clear();
}

}  // namespace qd
