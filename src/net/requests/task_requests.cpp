// Tasks.
#include "net/send.h"
#include "proto/task_messages.h"

using namespace qd;

void NetHandler::getTasksIsFinished() { send<MessageTaskIsFinished>({.wait = false}); }

// The reply doesn't say of which type its tasks are, so it is told on its way to the account.
void NetHandler::getTaskInfo(uint8_t type) {
    const auto* account = getCurrentGameAccount();
    if (!account) return;
    const auto request = MessageTaskInfo::create(MessageType::request, account->getId());
    request->copySessionFields();
    request->type = type;
    const auto passOn = [type](ServerMessage* reply) {
        constexpr int64_t inThisFrame = -1;
        if (auto* tasks = dynamic_cast<MessageTaskInfo*>(reply)) tasks->type = type;
        GameWorld::getInstance()->enqueueMessage(reply, inThisFrame);
    };
    http.sendMessage(*request, passOn, true);  // a row that is claimed must not stay
}

void NetHandler::getTaskReward(uint32_t taskLineId) {
    send<MessageTaskReward>({}, [&](auto& request) { request.taskLineId = taskLineId; });
}
