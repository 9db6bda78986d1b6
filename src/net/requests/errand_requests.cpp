// The partners' errands.
#include "net/send.h"
#include "proto/errand_messages.h"

using namespace qd;

void NetHandler::getPartnerTaskList(bool wait) {
    send<MessagePartnerTaskList>({.wait = wait}, [](auto&) {});
}

void NetHandler::refreshPartnerTask(uint32_t chapterId, bool wait) {
    send<MessagePartnerTaskRefresh>({.wait = wait}, [&](auto& m) { m.chapterId = chapterId; });
}

void NetHandler::startPartnerTask(uint32_t chapterId, const std::vector<uint32_t>& partnerList, bool wait) {
    send<MessagePartnerTaskStart>({.wait = wait}, [&](auto& m) {
        m.chapterId = chapterId;
        m.partnerList = partnerList;
    });
}

void NetHandler::getPartnerTaskReward(uint32_t chapterId, bool wait) {
    send<MessagePartnerTaskReward>({.wait = wait}, [&](auto& m) { m.chapterId = chapterId; });
}

void NetHandler::partnerTaskExpriedUpdate(uint32_t chapterId, bool wait) {
    send<MessagePartnerTaskExpriedUpdate>({.wait = wait}, [&](auto& m) { m.chapterId = chapterId; });
}

void NetHandler::checkPartnerTaskStatus(uint32_t chapterId, bool wait) {
    send<MessagePartnerTaskStatus>({.wait = wait}, [&](auto& m) { m.chapterId = chapterId; });
}
