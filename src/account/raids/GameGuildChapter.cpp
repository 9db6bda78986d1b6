/*
 * Keeps the progress of the guild's raids: a manager holds one chapter per template, and each
 * chapter one stage per entry of its template's stage list. The constructors build this frame from
 * the templates, and initWithData later fills in what the server tells, with monsters and claim
 * going to the current stage only. Percentages are worked out on demand from the health left.
 * Lookups by id and index give null for what doesn't exist, and callers rely on that.
 */
#include "account/raids/GameGuildChapter.h"

#include <algorithm>

#include "account/terms/raids.h"

namespace qd {

// --- GameGuildStage ---

GameGuildStage::GameGuildStage(const GuildChapterTemplate& chapter, uint8_t index)
    : tmpl(&chapter.stageList[index]), chapterId(static_cast<uint32_t>(chapter.tmplId)), index(index) {
    for (const auto& [monsterId, hp] : raidBosses(chapter, *tmpl)) totalHp += hp;
}

double GameGuildStage::getLastTotalHp() const {
    double left = 0;
    for (const auto& [monsterId, monster] : monsters) left += monster.hp;
    return left;
}

// The share of health already taken: with 500 left of 2000 it is 75. A total of zero gives 0 and
// avoids the division, and max keeps the result from going below zero if more health is left than
// the total.
float GameGuildStage::getPercent() const {
    return totalHp > 0 ? static_cast<float>(std::max(0., 100 - getLastTotalHp() * 100 / totalHp)) : 0;
}

void GameGuildStage::resetProgress() {
    constexpr uint32_t nobodysPortrait = 1001;
    for (auto& [monsterId, monster] : monsters) monster = {};
    claim = {.iconId = nobodysPortrait};
}

// --- GameGuildChapter ---

GameGuildChapter::GameGuildChapter(const GuildChapterTemplate& tmpl) : tmpl(&tmpl) {
    for (size_t index = 0; index < tmpl.stageList.size(); ++index)
        stages.emplace_back(tmpl, static_cast<uint8_t>(index));
}

void GameGuildChapter::initWithData(const MsgGuildChapterInfo& info) {
    // The cast turns 255 into -1, for which getStageByIndex gives null.
    stageIndex = static_cast<int8_t>(info.stageIndex);
    status = info.status;
    count = info.count;
    createTime = info.createTime;
    GameGuildStage* stage = isOpen() ? getStageByIndex(stageIndex) : nullptr;
    // Unless the chapter is open and the index valid, the stages keep the monsters and claims they
    // had.
    if (!stage) return;
    stage->monsters = info.monsters;
    if (info.claim) stage->claim = *info.claim;
}

int64_t GameGuildChapter::getEndTime() const {
    constexpr int64_t secondsADay = 86400;
    return createTime + raidRules(*tmpl).passGroupStageDay * secondsADay;
}

float GameGuildChapter::getPercent() const {
    if (isPassed()) return 100;
    if (!isOpen() || stageIndex < 0 || std::cmp_greater_equal(stageIndex, stages.size())) return 0;
    // Each beaten stage counts 100 and the current one its own percentage. With four stages, index
    // 1 and half of that stage done, it is (100 + 50) / 4 = 37.5.
    const float done = static_cast<float>(stageIndex) * 100 + stages[stageIndex].getPercent();
    return std::max(0.f, done / static_cast<float>(stages.size()));
}

GameGuildStage* GameGuildChapter::getStageByIndex(int index) {
    return index >= 0 && std::cmp_less(index, stages.size()) ? &stages[index] : nullptr;
}

std::vector<uint32_t> GameGuildChapter::getRewardItemIds() const {
    std::vector<uint32_t> ids;
    for (const GuildStageTemplate& stage : tmpl->stageList)
        for (const GuildStageReward& reward : stage.rewardList) ids.push_back(static_cast<uint32_t>(reward.rewardId));
    // unique drops only neighbours that are equal, so the ids must be sorted first: 7, 3, 7
    // becomes 3, 7, 7 and then 3, 7.
    std::ranges::sort(ids);
    const auto repeated = std::ranges::unique(ids);
    ids.erase(repeated.begin(), repeated.end());
    return ids;
}

// --- GameGuildChapterManager ---

GameGuildChapterManager::GameGuildChapterManager() {
    for (const auto& [id, tmpl] : *TemplateManager<GuildChapterTemplate>::getInstance()) chapters.emplace_back(*tmpl);
    std::ranges::sort(chapters, {}, &GameGuildChapter::getChapterId);
}

GameGuildChapter* GameGuildChapterManager::getChapterInfoByTmplId(uint32_t tmplId) {
    const auto chapter = std::ranges::find(chapters, tmplId, &GameGuildChapter::getChapterId);
    return chapter == chapters.end() ? nullptr : &*chapter;
}

// The manager's initial fighting pair has index -1, so getFightingStage gives null until a stage
// is set.
GameGuildStage* GameGuildChapterManager::findStage(uint32_t chapterId, int index) {
    GameGuildChapter* chapter = getChapterInfoByTmplId(chapterId);
    return chapter ? chapter->getStageByIndex(index) : nullptr;
}

}  // namespace qd
