#include "account/GameStage.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/drop_packs.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "core/random.h"

namespace qd {

namespace {

bool isFromAnotherDay(int64_t seconds) {
    return checkExpireTime(seconds, ServerConfigTemplate::getInstance()->resetGameTimeHourByDay);
}

}  // namespace

Ref<GameStage> GameStage::create(Id id, const StageTemplate* tmpl, GameAccount* account) {
    if (!tmpl) return nullptr;
    auto stage = Ref<GameStage>::adopt(new GameStage(id, tmpl, account));
    stage->setEventContainer(Platform::getInstance()->createEventContainer());
    return stage;
}

GameStage::GameStage(Id id, const StageTemplate* tmpl, GameAccount* account)
    : GameObject(id), tmpl(tmpl), account(account), canBattleCount(tmpl->count) {}

uint32_t GameStage::getTmplId() const { return tmpl->tmplId; }

int GameStage::getCurCanBattleCount() {
    if (canBattleCount != -1 && isFromAnotherDay(battleCountTime)) {
        canBattleCount = tmpl->count;
        battleCountTime = serverSeconds();
    }
    return canBattleCount;
}

void GameStage::setCurCanBattleCount(int count, int64_t counted) {
    if (canBattleCount == -1) return;
    canBattleCount = count;
    battleCountTime = counted ? counted : serverSeconds();
}

int GameStage::getCostCount() {
    if (isFromAnotherDay(costCountTime)) setCostCount(0, serverSeconds());
    return costCount;
}

void GameStage::setCostCount(int count, int64_t time) {
    costCount = count;
    costCountTime = time;
}

void GameStage::addBoxDropItems(const ItemCounts& items) {
    if (!items.empty()) boxDrops.push_back(items);
}

void GameStage::cleanupDropItems() {
    drops.clear();
    boxDrops.clear();
}

void GameStage::getDropItemListByTmplId(uint32_t packId, ItemCounts& drops) {
    const auto give = [&drops](unsigned itemId, int count) { drops[itemId] += count; };
    openPack(packId, random_between, give, BoxInside::beside);
}

void GameStage::getDropItemDropTable(const std::vector<StageDropDeclarationTemplate>& declarations,
                                     std::map<uint32_t, std::vector<ItemCounts>>& drops) {
    for (const auto& declaration : declarations)
        for (int copy = 0; copy < declaration.numLimit; ++copy)
            getDropItemListByTmplId(declaration.dropTmplId, drops[declaration.monsterId].emplace_back());
}

// All stages of the player.

bool GameStageContainer::addGameStage(GameStage* stage) {
    if (!all.add(stage)) return false;
    byTemplate[stage->getTmplId()] = stage->getId();
    return true;
}

GameStage* GameStageContainer::getGameStageByTmplId(uint32_t tmplId) const {
    const auto found = byTemplate.find(tmplId);
    return found == byTemplate.end() ? nullptr : all.get(found->second);
}

void GameStageContainer::clearGameStageContainer() {
    byTemplate.clear();
    all.clear();
}

// Calls back for the stages of every chapter, or of one, in the order of the map, until it answers true.
static void walkMap(bool elite, int chapterId, auto visit) {
    const int last = int(TemplateManager<StageChapterTemplate>::getInstance()->size());
    for (int chapter = chapterId == -1 ? 1 : chapterId; chapter <= (chapterId == -1 ? last : chapterId); ++chapter) {
        const auto* tmpl = getTemplate<StageChapterTemplate>(chapter);
        if (!tmpl) continue;
        const auto& stages = elite ? tmpl->eliteStageChapter : tmpl->stageChapter;
        for (size_t index = 0; index < stages.size(); ++index)
            if (visit(chapter, int(index), uint32_t(stages[index].stageTmplId))) return;
    }
}

GameStageContainer::Place GameStageContainer::getStageInfoByTmplId(uint32_t tmplId) {
    Place place;
    for (const bool elite : {false, true})
        walkMap(elite, -1, [&](int chapter, int index, uint32_t stage) {
            if (stage != tmplId || place.chapterId != -1) return false;
            place = {elite, chapter, index};
            return true;
        });
    return place;
}

int GameStageContainer::getCostCountLimitByTmplId(uint32_t tmplId) const {
    auto* stage = getGameStageByTmplId(tmplId);
    return stage ? stage->getCostCount() : -1;
}

GameStage* GameStageContainer::getRecentlyUnlockGameStage(bool elite, int chapterId, int maxLevel) const {
    GameStage* recent = nullptr;
    walkMap(elite, chapterId, [&](int, int, uint32_t tmplId) {
        auto* stage = getGameStageByTmplId(tmplId);
        if (stage && (maxLevel == -1 || stage->getTemplate()->minLevel <= maxLevel)) recent = stage;
        return false;
    });
    return recent;
}

int GameStageContainer::getRecentlyUnlockSelectChapterId(bool elite, int maxLevel) const {
    const auto* stage = getRecentlyUnlockGameStage(elite, -1, maxLevel);
    return stage ? stage->getTemplate()->tmpChapterTmplId : 1;
}

bool GameStageContainer::getIsAllStageUnlockByChapter(bool elite, int chapterId) const {
    bool all = true;
    walkMap(elite, chapterId, [&](int, int, uint32_t tmplId) {
        const auto* stage = getGameStageByTmplId(tmplId);
        all = all && stage && stage->isFinished();
        return !all;
    });
    return all;
}

}  // namespace qd
