#include "account/errands/AccountErrands.h"

#include <algorithm>

#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "account/GameAccount.h"
#include "account/errands/events.h"
#include "account/shops/AccountShops.h"
#include "account/upgrade.h"
#include "proto/MessageGameInit.h"
#include "proto/errand_messages.h"
#include "proto/replies.h"
#include "world/partner/GamePartner.h"

namespace qd {

void AccountErrands::load(const MessageGameInit& snapshot) {
    initPartnerTaskList();
    for (const PartnerTaskData& data : snapshot.partnerTask) apply(data);
}

void AccountErrands::initPartnerTaskList() {
    if (!partnerTasks.empty()) return;
    GameWorld* world = GameWorld::getInstance();
    for (const auto& [id, chapter] : *TemplateManager<PartnerTaskTemplate>::getInstance()) {
        partnerTasks.push_back(GamePartnerTask::create(world->newId(ObjectKind::PartnerTask), &*chapter));
        world->addGameObject(partnerTasks.back());
    }
    std::ranges::sort(partnerTasks, {}, [](const auto& task) { return task->getTmplId(); });
}

void AccountErrands::onClean() { partnerTasks.clear(); }

GamePartnerTask* AccountErrands::getPartnerTaskByIndex(size_t index) const {
    return index < partnerTasks.size() ? partnerTasks[index].get() : nullptr;
}

GamePartnerTask* AccountErrands::getPartnerTaskByTmplId(uint32_t chapterId) const {
    const auto found = std::ranges::find(partnerTasks, chapterId, [](const auto& task) { return task->getTmplId(); });
    return found == partnerTasks.end() ? nullptr : found->get();
}

GamePartnerTask* AccountErrands::getPartnerTaskByGid(Id id) const {
    const auto found = std::ranges::find(partnerTasks, id, [](const auto& task) { return task->getId(); });
    return found == partnerTasks.end() ? nullptr : found->get();
}

int AccountErrands::getPartnerTaskFinishedNum() const {
    return int(std::ranges::count(partnerTasks, int{errandFinished},
                                  [](const auto& task) { return task->getTaskData().status; }));
}

uint32_t AccountErrands::getPartnerTaskId(uint32_t partnerTmplId) const {
    return partnerTaskIds.contains(partnerTmplId) ? partnerTaskIds.at(partnerTmplId) : 0;
}

GamePartnerTask* AccountErrands::apply(const PartnerTaskData& data) {
    GamePartnerTask* task = getPartnerTaskByTmplId(data.chapterId);
    if (!task) return nullptr;
    task->setTaskData(data);
    for (const uint32_t partner : data.taskPartnerList)
        setPartnerTaskId(partner, data.status == errandOffered ? 0 : data.chapterId);
    return task;
}

// --- Replies ---

void AccountErrands::handle_getPartnerTaskList(MessagePartnerTaskList& reply) {
    for (const PartnerTaskData& data : reply.list) apply(data);
    emit(account, ev::PartnerTaskListUpdate);
}

void AccountErrands::handle_partnerTaskChanged(auto& reply) {
    if (GamePartnerTask* task = apply(reply.task)) emit(account, ev::PartnerTaskUpdated, *task);
}

void AccountErrands::handle_refreshPartnerTask(MessagePartnerTaskRefresh& reply) {
    GamePartnerTask* task = apply(reply.task);
    if (!task) return;
    const auto goodsId = errandRefreshGoods(reply.task.refreshTimes);
    if (goodsId) account.shops().pay(getTemplate<GoodsTemplate>(*goodsId));
    emit(account, ev::PartnerTaskUpdated, *task);
}

void AccountErrands::handle_getPartnerTaskReward(MessagePartnerTaskReward& reply) {
    GamePartnerTask* task = getPartnerTaskByTmplId(reply.chapterId);
    if (!task) return;
    RewardData& reward = reply.reward;
    for (const uint32_t tmplId : task->getTaskData().taskPartnerList) {
        setPartnerTaskId(tmplId, 0);
        GamePartner* partner = account.findGamePartner(tmplId);
        if (!partner) continue;
        partner->addExp(std::max<int64_t>(0, reward.exp));
        if (reward.partnerPowers.contains(tmplId)) partner->setPower(int(reward.partnerPowers.at(tmplId)));
    }
    // Before it is shown: the cards of new partners and weapons need their owners to have them.
    account.takeReward(reward);
    task->rewardData = reward;
    emit(account, ev::PartnerTaskRewarded, *task);
    handle_partnerTaskChanged(reply);
}

static void handle_partnerTaskTimeOver(GameAccount& account, MessageParnterTaskTimeOver& reminder) {
    emit(account, ev::PartnerTaskTimeOver, reminder.chapterId);
}

static void handle_partnerTaskExpried(GameAccount& account, MessageParnterTaskExpried& reminder) {
    emit(account, ev::PartnerTaskExpried, reminder.chapterId);
}

void AccountErrands::addReplies(Replies& replies) {
    replies.on(&AccountErrands::handle_getPartnerTaskList);
    replies.on(&AccountErrands::handle_refreshPartnerTask);
    replies.on(&AccountErrands::handle_partnerTaskChanged<MessagePartnerTaskStart>);
    replies.on(&AccountErrands::handle_getPartnerTaskReward);
    replies.on(&AccountErrands::handle_partnerTaskChanged<MessagePartnerTaskExpriedUpdate>);
    replies.on(&AccountErrands::handle_partnerTaskChanged<MessagePartnerTaskStatus>);
    replies.on(handle_partnerTaskTimeOver);
    replies.on(handle_partnerTaskExpried);
}

}  // namespace qd
