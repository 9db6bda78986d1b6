// The stages and tasks of the player.
#include <algorithm>

#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "account/GameAccount.h"
#include "account/GameStage.h"
#include "account/events.h"
#include "account/names.h"
#include "proto/replies.h"
#include "proto/task_messages.h"
#include "world/GameWorld.h"

namespace qd {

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

void GameAccount::updateStageStatus() {
    for (const auto& [id, stage] : *TemplateManager<StageTemplate>::getInstance())
        if (isStageFinished(stage->frontLockStageId)) unlockStage(id);
}

bool GameAccount::isStageFinished(uint32_t tmplId) const {
    const auto* stage = getGameStageByTmplId(tmplId);
    return stage && stage->isFinished();
}

// An elite stage waits for the ordinary one at its side.
bool GameAccount::isStageUnlock(uint32_t tmplId) const {
    if (!getGameStageByTmplId(tmplId)) return false;
    const Place place = getStageInfoByTmplId(tmplId);
    if (!place.isElite) return true;
    if (!isOpenByFunctionName(FunctionName::eliteStage)) return false;
    const auto* chapter = qd::getTemplate<StageChapterTemplate>(place.chapterId);
    if (!chapter || size_t(place.index) >= chapter->generalStageTmplIds.size()) return false;
    return isStageFinished(chapter->generalStageTmplIds[place.index]);
}

// Tasks. Each line shows one, the next when that is done.

void GameAccount::addTask(const TaskTmp& task) {
    const auto* line = qd::getTemplate<TasksLineTemplate>(task.taskLineId);
    if (!line || !qd::getTemplate<TaskTemplate>(task.taskId)) return;
    removeTask(task.taskLineId);
    taskLists[line->type].push_back(task);
}

void GameAccount::removeTask(uint32_t lineId) {
    const auto* line = qd::getTemplate<TasksLineTemplate>(lineId);
    const auto list = line ? taskLists.find(line->type) : taskLists.end();
    if (list == taskLists.end()) return;
    const auto task = std::ranges::find(list->second, lineId, &TaskTmp::taskLineId);
    if (task != list->second.end()) list->second.erase(task);
}

std::vector<TaskTmp> GameAccount::getTaskList(uint8_t type) const {
    const auto found = taskLists.find(type);
    return found == taskLists.end() ? std::vector<TaskTmp>() : found->second;
}

void GameAccount::clearTaskList(uint8_t type) {
    if (const auto found = taskLists.find(type); found != taskLists.end()) found->second.clear();
}

bool GameAccount::isTaskCanOperation(uint8_t type) const {
    const auto found = taskCanOperation.find(type);
    return found != taskCanOperation.end() && found->second;
}

// The list says itself whether anything can be claimed: the poll that asks for that comes later.
static void handle_taskInfo(GameAccount& account, MessageTaskInfo& reply) {
    constexpr uint8_t finished = 1;
    if (reply.updated) {
        account.clearTaskList(reply.type);
        for (const TaskTmp& task : reply.tasks) account.addTask(task);
        account.taskCanOperation[reply.type] = std::ranges::count(reply.tasks, finished, &TaskTmp::status) > 0;
        emit(account, ev::UpdateMainMenu);
    }
    emit(account, ev::GetTaskInfoComplete);
}

static void handle_taskIsFinished(GameAccount& account, MessageTaskIsFinished& reply) {
    account.taskCanOperation = reply.isFinished;
    emit(account, ev::UpdateMainMenu);
}

static void handle_taskReward(GameAccount& account, MessageTaskReward& reply) {
    const int level = account.getLevel();
    const auto energy = int(account.getEnergy());
    account.addExp(reply.reward.exp);
    const LevelUp levelUp{level, energy, int(account.getEnergy())};
    account.takeReward(reply.reward);
    account.removeTask(reply.taskLineId);
    emit(account, ev::GetRewardUnityMessage, reply.reward);
    if (account.getLevel() > level) emit(account, ev::EventAccountLvlupUI, LevelUp(levelUp));
}

void addTaskReplies(Replies& replies) {
    replies.on(handle_taskInfo);
    replies.on(handle_taskIsFinished);
    replies.on(handle_taskReward);
}

}  // namespace qd
